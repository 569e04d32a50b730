import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { ActivatedRoute, type Navigation, Router, RouterOutlet } from '@angular/router';
import { ShopService } from '#core/clients/shop.service';
import { ownSettings } from '#core/permission/permission.guard';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Shop } from '#model/shop';
import { AppSection, PermissionAction } from '#model/worker';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { SideMenuComponent } from '#shared/side-menu/side-menu.component';
import { type ConfigMenuSection, entryOf, menuSection, titleOf, videoHelpButtons } from './config-menu';

/** The frame of all settings: their menu, and beside it the page that is open. A phone shows one of both. */
@Component({
  selector: 'kvx-config',
  imports: [
    IconComponent,
    InfoButtonComponent,
    LabelEditComponent,
    RouterOutlet,
    ScreenComponent,
    SideMenuComponent,
    TranslatePipe,
  ],
  templateUrl: './config.component.html',
  styleUrl: './config.component.scss',
})
export class ConfigComponent {
  private readonly router = inject(Router);
  private readonly storage = inject(LocalStorageService);
  private readonly permissions = inject(PermissionService);
  private readonly shopService = inject(ShopService);

  protected readonly menuSection = this.permissions.has(AppSection.CONFIGURATIONS, PermissionAction.READ)
    ? menuSection
    : menuSection
        .map((section) => ({
          ...section,
          subsection: section.subsection.filter(({ url }) => ownSettings.includes(url)),
        }))
        .filter(({ subsection }) => subsection.length);
  protected readonly videoHelpButtons = videoHelpButtons;

  /** The page that is really shown: a way to another one may be refused. */
  protected readonly activeTab = computed(() => pageOf(this.router.lastSuccessfulNavigation()));
  protected readonly title = computed(() => titleOf(this.activeTab()));
  /** Its entry in the menu. */
  protected readonly menuTab = computed(() => entryOf(this.activeTab()));
  protected readonly section = computed(() => sectionOf(this.activeTab()));
  protected readonly entry = computed(() => this.section()?.subsection.find(({ url }) => url === this.menuTab()));
  private readonly first = sectionOf(inject(ActivatedRoute).snapshot.firstChild?.url[0]?.path ?? '');
  /** The section that is unfolded: that of the open page, however one came there. */
  protected readonly activeConfig = linkedSignal<ConfigMenuSection | undefined, ConfigMenuSection['label'] | undefined>(
    {
      source: this.section,
      computation: (section, former) => section?.label ?? former?.value ?? this.first?.label,
    },
  );
  /** On a phone the menu takes the page's place. */
  protected readonly isMenuShown = signal(false);

  /** Asked again with every page, since one of them changes the name. */
  protected readonly shop = injectRead<Shop | null, { page: string }>({
    params: () => ({ page: this.activeTab() }),
    load: () => this.shopService.getShop(),
    initial: null,
  });

  protected async linkConfigs(url: string): Promise<void> {
    if (url !== this.activeTab()) await this.router.navigate(['/main/configs', url]);
    // Also when the page was not to be left: what holds its user stands there.
    this.isMenuShown.set(false);
  }

  protected async switchCollapse(label: ConfigMenuSection['label']): Promise<void> {
    const section = menuSection.find((candidate) => candidate.label === label);
    if (!section || label === this.activeConfig()) return;
    this.activeConfig.set(label);
    const mustChangePasscode = !!this.storage.getString('tmp_passcode');
    const page = mustChangePasscode ? 'my-profile' : section.subsection[0].url;
    // A refusal; null only says that the page is open already.
    if ((await this.router.navigate(['/main/configs', page])) === false) this.isMenuShown.set(false);
  }
}

/** The piece of the address behind `main/configs`. */
function pageOf(navigation: Navigation | null): string {
  return navigation?.finalUrl?.root.children['primary']?.segments[2]?.path ?? '';
}

function sectionOf(page: string): ConfigMenuSection | undefined {
  return menuSection.find(({ subsection }) => subsection.some(({ url }) => url === entryOf(page)));
}

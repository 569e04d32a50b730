import { Component, inject, signal } from '@angular/core';
import { form, FormField, readonly } from '@angular/forms/signals';
import { IntegrationService } from '#core/clients/integration.service';
import { LocResourceService } from '#core/clients/loc-resource.service';
import { ShopService } from '#core/clients/shop.service';
import { PlatformService } from '#core/device/platform.service';
import { PermissionService } from '#core/permission/permission.service';
import { AppConstants } from '#core/settings/app-constants';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { LocResource } from '#model/location';
import { AppSection } from '#model/worker';
import { FieldComponent } from '#shared/controls/field.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { MessageModalService } from '#shared/message/message-modal.service';
import { type SuggestionSource, TypeaheadDirective } from '#shared/typeahead/typeahead.directive';
import { injectErrorDialog } from '../error-dialog';
import { ProgressBarComponent, type ProgressBarState } from './progress-bar.component';

type Place = Pick<LocResource, 'addressCounty' | 'addressState'>;

const EXTENSION_PAGE = 'https://chromewebstore.google.com/search/Korvex';
/** Below this length only counties of the shop's state are offered. */
const LONG_ENOUGH = 3;
const running: ProgressBarState = { isFinished: false, msg: '', point: 0 };
const nameOf = ({ addressCounty, addressState }: Place) => `${addressCounty}, ${addressState}`;

/** What repair documentation needs: an extension of the browser, and the card of a public library. */
@Component({
  selector: 'kvx-techinfo',
  imports: [
    FieldComponent,
    FormField,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    ProgressBarComponent,
    TranslatePipe,
    TypeaheadDirective,
  ],
  templateUrl: './tech-info.component.html',
  styleUrl: './tech-info.component.scss',
})
export class TechInfoComponent {
  private readonly shopService = inject(ShopService);
  private readonly integrationService = inject(IntegrationService);
  private readonly wsLocresourceService = inject(LocResourceService);
  private readonly permissions = inject(PermissionService);
  private readonly platform = inject(PlatformService);
  private readonly messages = inject(MessageModalService);
  private readonly translate = inject(TranslateService);
  private readonly tell = injectErrorDialog();
  protected readonly task = injectTask(this.tell);

  protected readonly isDevice = this.platform.isDevice();
  protected readonly isExistExtension = !!document.documentElement.getAttribute(AppConstants.extensionText);

  protected readonly editMode = signal(true);
  private readonly typed = signal({ chiltonLibraryCard: '', countyInput: '' });
  protected readonly cardForm = form(this.typed, (path) => {
    readonly(path, () => !this.editMode());
  });
  /** What a check asks for: a county that is only typed isn't chosen yet. */
  private place = { county: '', state: '' };
  /** By name, of all letters typed: answers may come late. */
  private readonly offered = new Map<string, Place>();

  protected readonly chiltonBar = signal(running);
  protected readonly runs = signal(1);
  private checks = 0;

  constructor() {
    void this.task.run(() => this.readShop());
    void this.readCard();
  }

  private async readShop(): Promise<void> {
    const { addressCountry, addressState } = await this.shopService.getShop();
    if (this.place.county || this.place.state) return;
    if (!this.typed().countyInput) this.write({ countyInput: `${addressCountry}, ${addressState}` });
    this.place = { county: addressCountry, state: addressState };
  }

  private async readCard(): Promise<void> {
    const { serviceType, serviceExternal } = AppConstants;
    let isRead = false;
    const card = await this.task.run(async () => {
      const link = await this.integrationService.getIntegrationByShopAndServices(serviceType, serviceExternal);
      isRead = true;
      return link;
    });
    // Somebody was quicker.
    if (this.checks) return;
    if (!isRead) return this.finish('LBL.CONF_TECH_DOC.FINISHED', 'LBL.CONF_TECH_DOC.NOT_FIND_LIB');
    if (card?.status !== 'ACTIVE' || this.typed().chiltonLibraryCard)
      return this.finish('LBL.CONF_TECH_DOC.FINISHED', 'LBL.CONF_TECH_DOC.ADD_CARD');
    this.write({ chiltonLibraryCard: card.username ?? '' });
    await this.checkLibrary();
  }

  private write(texts: Partial<{ chiltonLibraryCard: string; countyInput: string }>): void {
    this.typed.update((typed) => ({ ...typed, ...texts }));
  }

  private finish(status: string, msg: string): void {
    const [statusText, text] = [status, msg].map((key) => this.translate.translateRef(key));
    this.chiltonBar.set({ isFinished: true, msg: text, point: 100, status: statusText });
  }

  protected installExt(): void {
    if (!this.permissions.canCreate(AppSection.CONFIGURATIONS)) return;
    if (this.isDevice) this.messages.error('LBL.REPAIR.WARNING', 'LBL.EXTENSION.AVAILABLE_ON_WEB');
    else this.platform.openOutside(EXTENSION_PAGE);
  }

  protected refreshApp(): void {
    location.reload();
  }

  protected readonly changeInputCounty: SuggestionSource = async (text) => {
    const places = await this.task.run(() => this.wsLocresourceService.getLocations(text, text.length < LONG_ENOUGH));
    places?.forEach((place) => this.offered.set(nameOf(place), place));
    return places?.map(nameOf) ?? [];
  };

  protected onSelect(name: string): void {
    const place = this.offered.get(name);
    if (place) this.place = { county: place.addressCounty, state: place.addressState };
  }

  /** Only the answer to the latest check counts. */
  protected async checkLibrary(): Promise<void> {
    const check = ++this.checks;
    this.chiltonBar.set(running);
    this.runs.update((runs) => runs + 1);
    this.editMode.set(false);
    const { county, state } = this.place;
    const library = await this.wsLocresourceService
      .getByLibraryCardNumber(this.typed().chiltonLibraryCard, county, state)
      .catch(() => undefined);
    if (check !== this.checks) return;
    if (library?.id) {
      this.finish('LBL.CONF_TECH_DOC.CURR_LIB', library.resourseName);
      this.write({ countyInput: nameOf(library) });
      this.place = { county: library.addressCounty, state: library.addressState };
    } else {
      this.finish('LBL.CONF_TECH_DOC.FINISHED', 'LBL.CONF_TECH_DOC.NOT_FIND_LIB');
      this.editMode.set(true);
    }
  }
}

import { Component, computed, ElementRef, inject, input, signal } from '@angular/core';
import { AppConstants } from '#core/settings/app-constants';
import { PlatformService } from '#core/device/platform.service';
import { injectTask } from '#core/task';
import { StepsService } from '#core/tour/steps.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { IconComponent } from '../icon/icon.component';
import type { HelpItem } from './help-item';

/** The guided tours that show what a video does, by the label key of its address. */
const tours: Record<string, readonly string[]> = {
  'URL.VIDEO.HELP.ADD_SEARCH_OWNER': ['tourCreatingCustomerAndVehicleAndRepair'],
  'URL.VIDEO.HELP.AUTO_PARTS': ['tourAddPartInventory', 'tourAddPartToExistRepair'],
  'URL.VIDEO.HELP.LABOR_ESTIMATES': ['tourAddingLaborToExistRepair'],
  'URL.VIDEO.HELP.TECH_DOC': ['tourShowTechdoc'],
};

/** The screen's help: tutorial videos, questions of the web site's FAQ and actions. */
@Component({
  selector: 'kvx-mfb-menu',
  imports: [IconComponent, TranslatePipe],
  templateUrl: './mfb-menu.component.html',
  styleUrl: './mfb-menu.component.scss',
  host: {
    '(document:click)': 'closeFrom($event)',
    '(keydown.escape)': 'leave()',
  },
})
export class MfbMenuComponent {
  readonly helps = input<(HelpItem | null)[]>([]);
  protected readonly menuState = signal<'open' | 'closed' | undefined>(undefined);
  protected readonly entries = computed(() => this.helps().filter((entry) => entry !== null));
  private readonly translate = inject(TranslateService);
  private readonly platform = inject(PlatformService);
  private readonly steps = inject(StepsService);
  private readonly task = injectTask();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  clicked(): void {
    this.menuState.update((state) => (state === 'open' ? 'closed' : 'open'));
  }

  labelHelp(entry: HelpItem): string {
    return this.translate.translateRef(entry.label);
  }

  async handlerHelp({ handler, href }: HelpItem): Promise<void> {
    this.close();
    if (handler) return handler();
    if (!href) return;
    const address = this.translate.translateRef(href);
    if (!address.startsWith('faq')) return this.platform.openOutside(address);
    // Where no video has been made yet, the screen itself shows how it goes.
    const shown = await this.task.run(() => this.steps.initiateHere(tours[href] ?? []));
    if (shown === false) this.platform.openOutside(`${AppConstants.SITE_URL}/${address}`);
  }

  protected leave(): void {
    this.close();
    this.element.querySelector('button')?.focus();
  }

  protected close(): void {
    if (this.menuState()) this.menuState.set('closed');
  }

  protected closeFrom(event: Event): void {
    if (!this.element.contains(event.target as Node)) this.close();
  }
}

import { Component, computed, inject, input, output, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { SafeResourceUrlPipe } from '#shared/controls/safe-resource-url.pipe';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { Entry, Lack } from './entry';

const texts: Record<Lack, string> = {
  needChrome: 'LBL.AUTOPART.NEED_CHROME',
  needExtension: 'LBL.AUTOPART.NEED_EXT',
  needChiltonCard: 'LBL.AUTOPART.NEED_CHILTON_CARD',
};

/** A document that was found: where it comes from, what it says, and what it takes to open it. */
@Component({
  selector: 'kvx-document-entry',
  imports: [
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    PopoverDirective,
    RouterLink,
    SafeResourceUrlPipe,
    TranslatePipe,
  ],
  templateUrl: './entry.component.html',
  styleUrl: './entry.component.scss',
})
export class EntryComponent {
  readonly entry = input.required<Entry>();
  readonly isTsbMode = input(false);
  readonly openData = output();

  private readonly translate = inject(TranslateService);
  protected readonly texts = texts;
  /** For a pointer that rests there. */
  protected readonly lacking = computed(() =>
    ['LBL.AUTOPART.REQ_INSTALL', ...this.entry().lacks.map((lack) => texts[lack])]
      .map((key) => this.translate.translateRef(key))
      .join('\n'),
  );
  protected readonly hidden = signal(true);
  protected readonly badge = computed(() => {
    const { source, sourceExtensionName } = this.entry().data;
    if (this.isTsbMode()) return source === 'CL' ? 'CHILTON' : 'CarMD';
    return sourceExtensionName ?? source;
  });
  protected readonly title = computed(() => this.entry().title + this.entry().bulletinTitle);

  /** Some documents are nowhere but in their preview. */
  protected open(): void {
    const { preview, data } = this.entry();
    if (preview && !data.sourceLink && !data.sourceExtensionData?.length) this.hidden.update((isHidden) => !isHidden);
    else this.openData.emit();
  }
}

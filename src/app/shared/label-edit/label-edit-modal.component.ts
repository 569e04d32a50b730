import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, signal } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import type { Dictionary } from '#model/reference';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ReferenceService } from '#core/translate/reference.service';
import { TranslateService } from '#core/translate/translate.service';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';

/** Gives a label the shop's own text, in the language in use. */
@Component({
  selector: 'kvx-label-edit-modal-component',
  imports: [DialogFrameComponent, FormField],
  templateUrl: './label-edit-modal.component.html',
})
export class LabelEditModalComponent {
  readonly labelData = input.required<{ labelReference: string; labelText: string }>();
  /** The list and the code that the label's key consists of. */
  readonly type = input.required<string>();
  readonly key = input.required<string>();

  protected readonly task = injectTask();
  protected readonly labalEditForm = form(signal({ newLabel: '' }), (path) => required(path.newLabel));

  private readonly references = inject(ReferenceService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly dialog = inject(DialogRef);

  protected async saveLabel(event: Event): Promise<void> {
    event.preventDefault();
    if (!this.labalEditForm().valid() || this.task.loading()) return;
    const label = this.labalEditForm.newLabel().value();
    const isSaved = await this.task.run(async () => {
      await this.store(label);
      return true;
    });
    if (isSaved) this.hide();
  }

  protected hide(): void {
    this.dialog.close();
  }

  private async store(label: string): Promise<void> {
    const [type, code] = [this.type(), this.key()];
    const language = this.storage.getLanguage() ?? 'EN';
    const stored = await this.references.getReferencesByTypeAndShop(type, language, code);
    const entry = stored.find((one) => one.type === type && one.code === code && one.language === language);
    const shopId = this.storage.getShopId();
    if (entry) await this.references.updateShopReferences([{ ...entry, label, shopId }]);
    else await this.references.createShopReferences([{ id: null, type, code, label, language, shopId }]);
    const dictionary = withText(this.storage.getReference(language) ?? {}, `${type}.${code}`.split('.'), label);
    this.storage.setReference(language, dictionary);
    if (language === 'EN') this.translate.translationEN = dictionary;
    this.translate.currentTranslations = dictionary;
  }
}

function withText(dictionary: Dictionary, [part, ...rest]: string[], text: string): Dictionary {
  const inner = dictionary[part];
  const group = typeof inner === 'object' ? inner : {};
  return { ...dictionary, [part]: rest.length ? withText(group, rest, text) : text };
}

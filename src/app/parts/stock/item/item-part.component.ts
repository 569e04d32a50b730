import { Component, computed, inject, signal } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { AutopartService } from '#core/clients/autopart.service';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { FieldComponent } from '#shared/controls/field.component';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { TypeaheadDirective } from '#shared/typeahead/typeahead.directive';
import { PartExtrasComponent } from '../../fields/part-extras.component';
import { type ChosenPart, PartNameComponent } from '../../fields/part-name.component';
import { partAddress } from '../../pages/part-address';
import { InventoryDetailComponent } from './inventory-detail.component';
import { InventoryStore } from './inventory-store';
import { ItemExtras } from './item-extras';

/** Motor oil is found by its viscosity, so that must be one that exists. */
const OIL = '1601';

/** Which part it is, and what else is known about it. */
@Component({
  selector: 'kvx-item-part',
  imports: [
    FieldComponent,
    FormField,
    IconButtonComponent,
    IconComponent,
    InventoryDetailComponent,
    PartExtrasComponent,
    PartNameComponent,
    SteadyTextDirective,
    TranslatePipe,
    TypeaheadDirective,
  ],
  templateUrl: './item-part.component.html',
  styleUrl: './item-part.component.scss',
  host: { class: 'card' },
})
export class ItemPartComponent {
  protected readonly store = inject(InventoryStore);
  protected readonly extras = inject(ItemExtras);
  protected readonly fields = this.store.fields;
  private readonly autopart = inject(AutopartService);
  private readonly router = inject(Router);
  protected readonly getSpecifications = (text: string) =>
    this.autopart.getSpecForTypeahead(this.store.form().category, text);

  protected readonly isMediaShown = signal(false);

  protected readonly isShown = computed(() => this.store.form().category === OIL);
  /** Changes once a text is finished. */
  private readonly finished = signal(0);
  protected readonly isCheck = injectRead({
    params: () => this.isShown() && { count: this.finished(), id: this.store.stored()?.id },
    load: async () => {
      const { category, specification } = this.store.form();
      const known = await this.autopart.getSpecForTypeahead(category, specification);
      return known.slice(0, 10).includes(specification);
    },
    initial: true,
  }).value;

  protected take({ data: { partNumber, description }, manufacturer }: ChosenPart): void {
    this.store.form.update((form) => ({ ...form, partNumber, manufacturer, description: description ?? '' }));
  }

  protected selectCategory(): void {
    this.store.form.update((form) => ({ ...form, specification: '' }));
    this.check();
  }

  protected check(): void {
    this.finished.update((count) => count + 1);
  }

  protected showSpec(): void {
    const { partNumber, manufacturer } = this.extras.spec()!.data;
    void this.router.navigate(['/main/partSpec', ...partAddress(partNumber, manufacturer)]);
  }

  protected closeMedia(): void {
    this.isMediaShown.set(false);
    this.extras.details.reload();
  }
}

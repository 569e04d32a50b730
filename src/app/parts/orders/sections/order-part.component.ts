import { Component, computed, effect, inject, signal, untracked } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Warranty } from '#model/part';
import type { PartSupplier } from '#model/supplier';
import { FieldComponent } from '#shared/controls/field.component';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { MessageModalService } from '#shared/message/message-modal.service';
import { PartExtrasComponent } from '../../fields/part-extras.component';
import { type ChosenPart, PartNameComponent } from '../../fields/part-name.component';
import { OrderStore } from '../order-store';
import { PartDetails } from '../part-details';

/** Which part is ordered, and what is known about it. */
@Component({
  selector: 'kvx-order-part',
  imports: [
    FieldComponent,
    FormField,
    IconButtonComponent,
    PartExtrasComponent,
    PartNameComponent,
    PopoverDirective,
    SteadyTextDirective,
    TranslatePipe,
  ],
  templateUrl: './order-part.component.html',
  styleUrl: './order-part.component.scss',
  host: { class: 'card' },
})
export class OrderPartComponent {
  protected readonly store = inject(OrderStore);
  protected readonly details = inject(PartDetails);
  protected readonly fields = this.store.fields;
  private readonly messages = inject(MessageModalService);
  private readonly dialogs = inject(DialogService);
  private readonly router = inject(Router);

  protected readonly hasSpec = computed(() => !!this.details.spec() || !!this.store.form().extSpecification);
  protected readonly pages = computed(() =>
    this.details.pages().map((url, place) => ({ url, name: `link #${place + 1}` })),
  );
  /** Somebody types there. */
  protected readonly isDescribing = signal(false);
  private readonly known = computed(() => this.details.spec()?.data.description ?? '');
  protected readonly isDescribed = computed(
    () => !!this.known() && this.store.form().description === this.known() && !this.isDescribing(),
  );

  constructor() {
    effect(() => {
      const isNeeded = !this.store.form().description && !this.isDescribing();
      if (this.known() && isNeeded) untracked(() => this.describe(this.known()));
    });
  }

  protected take({ data, extra, manufacturer }: ChosenPart): void {
    this.store.form.update((form) => {
      // Whoever has chosen where to buy wants it from there.
      const isWanted = ({ nameFull }: PartSupplier) => !!nameFull && (!form.supplier || form.supplier === nameFull);
      const seller = extra.suppliersObj?.findLast(isWanted);
      return {
        ...form,
        partNumber: data.partNumber,
        manufacturer,
        description: data.description ?? '',
        supplier: form.supplier || seller?.nameFull || '',
        supplierNumber: seller?.supplierPartNumber || [manufacturer, data.partNumber].filter(Boolean).join('-'),
      };
    });
    this.details.look();
  }

  protected describe(description: string): void {
    this.store.form.update((form) => ({ ...form, description }));
  }

  protected async showSpec(): Promise<void> {
    const { extSpecification, partNumber } = this.store.form();
    if (extSpecification) this.messages.info('LBL.AUTOPART.SPEC', extSpecification);
    else await this.router.navigate(['/main/partSpec', partNumber, this.details.spec()!.data.manufacturer]);
  }

  protected async showWarranty(warranty: Warranty): Promise<void> {
    const isChosen = await this.dialogs.open<unknown, boolean>(
      () => import('../dialogs/warranty-dialog.component').then((module) => module.WarrantyDialogComponent),
      { size: 'modal-lg', inputs: { text: warranty.warrantyText } },
    );
    if (!isChosen) return;
    this.store.form.update((form) => ({ ...form, warrantyManufacturer: warranty.warrantyCode }));
  }
}

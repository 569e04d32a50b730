import { Component, computed, type ElementRef, inject, input, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectAskFirst } from '#shared/leaving/ask-first';
import { PhonePipe } from '#shared/phone/phone.pipe';
import { controlOf, initialsOf, isChannel, isOnline, isOwn, type SupplierRow, titleOf } from './supplier-groups';
import { SupplierListStore } from './supplier-list.store';

let rows = 0;

/** One account, or a supplier that the shop has none with. */
@Component({
  selector: 'kvx-supplier-row',
  imports: [CheckboxSliderComponent, IconComponent, LabelEditComponent, PhonePipe, TranslatePipe],
  templateUrl: './supplier-row.component.html',
  styleUrl: './supplier-row.component.scss',
  host: { role: 'group', '[attr.aria-label]': 'title()' },
})
export class SupplierRowComponent {
  readonly row = input.required<SupplierRow>();
  protected readonly store = inject(SupplierListStore);

  protected readonly title = computed(() => titleOf(this.row()));
  protected readonly initials = computed(() => initialsOf(this.title()));
  protected readonly control = computed(() => controlOf(this.row()));
  protected readonly isOnline = computed(() => isOnline(this.row().partSupplier));
  protected readonly isOwn = computed(() => isOwn(this.row().partSupplier));
  protected readonly channel = computed(() => {
    const { parentId } = this.row().partSupplier;
    if (parentId.includes('NEXPART')) return 'LBL.AUTOPART.VIA_NEXPART';
    return parentId.includes('PARTSTECH') ? 'LBL.AUTOPART.VIA_PARTSTECH' : '';
  });
  /** Where it buys, which can be changed. */
  protected readonly place = computed(() => {
    const { haveStores, partSupplier, shopSupplier } = this.row();
    const isShown = haveStores && shopSupplier?.status === 'on' && (!isChannel(partSupplier) || this.store.isSync());
    return isShown ? shopSupplier.preference || ' ' : '';
  });
  protected readonly isPhone = computed(() => /^[\d\s()+-]{7,}$/.test(this.place()));
  protected readonly address = computed(() => {
    const { shopSupplier } = this.row();
    const { supplierId, locationId } = shopSupplier ?? {};
    return supplierId?.includes('NAPA') && locationId ? this.store.getAddress(locationId) : '';
  });

  // The title of an account that the shop has named itself

  protected readonly editText = signal(false);
  protected readonly typed = signal('');
  private readonly input = viewChild<ElementRef<HTMLInputElement>>('titleInput');

  constructor() {
    const stored = () => this.row().shopSupplier?.preference ?? '';
    injectAskFirst(`supplier-title ${++rows}`, () => this.editText() && this.typed() !== stored());
  }

  protected openText(): void {
    if (!this.store.mayEditTitle()) return;
    this.typed.set(this.row().shopSupplier?.preference ?? '');
    this.editText.set(true);
    setTimeout(() => this.input()?.nativeElement.select());
  }

  protected async saveText(): Promise<void> {
    if (await this.store.saveTitle(this.row(), this.typed().trim())) this.editText.set(false);
  }
}

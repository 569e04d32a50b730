import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { manufacturerKey, webPages } from '#core/clients/part-texts';
import { PartsService } from '#core/clients/parts.service';
import { plainText } from '#core/plain-text';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { PartSpecExtended, Warranty } from '#model/part';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { ImagePopupComponent } from '#shared/image-gallery/image-popup.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { OutsidePages } from '#shared/outside-window/outside-pages.service';
import { PopoverListComponent } from '#shared/parts/popover-list.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { partsVideo } from '../../stock/stock-help';
import { ANY, partAddress } from '../part-address';
import { readCompatibility } from './compatible-vehicles';

interface Fact {
  label: string;
  text?: string | null;
  /** What a button beside it opens. */
  list?: { title: string; texts: string[] };
}

function several(label: string, texts: string[] | null | undefined, title: string, least = 2): Fact {
  return { label, text: texts?.join(', '), list: texts && texts.length >= least ? { title, texts } : undefined };
}

/** What the catalogue says of a part: what it fits, who sells it, and what the shop has of it. */
@Component({
  selector: 'kvx-spec',
  imports: [
    EmptyComponent,
    IconButtonComponent,
    IconComponent,
    ImagePopupComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    PopoverDirective,
    PopoverListComponent,
    RouterLink,
    ScreenComponent,
    TranslatePipe,
  ],
  templateUrl: './spec.component.html',
  styleUrl: './spec.component.scss',
})
export class SpecComponent {
  private readonly parts = inject(PartsService);
  private readonly dialogs = inject(DialogService);
  private readonly router = inject(Router);
  private readonly screen = inject(DestroyRef);
  protected readonly outside = inject(OutsidePages);
  protected readonly videoHelpButtons = partsVideo;

  private readonly address = inject(ActivatedRoute).snapshot.paramMap;
  protected readonly partNumber = this.address.get('partNumber') ?? '';
  private readonly manufacturerId = this.address.get('manufacturer') || ANY;
  /** The search for parts may not be opened by everybody. */
  protected readonly isUnknown = signal(false);

  protected readonly found = injectRead({
    params: () => true,
    load: async (): Promise<PartSpecExtended | null> => {
      // The server decodes these values once more than others.
      const [partNumber, manufacturer] = [this.partNumber, manufacturerKey(this.manufacturerId)].map(
        encodeURIComponent,
      );
      const [part] = (await this.parts.callSpecAnyFieldsExtended({ partNumber, manufacturer, exactMatch: true })) ?? [];
      if (!part) void this.searchInstead();
      return part ?? null;
    },
    initial: null,
  });
  protected readonly part = this.found.value;
  protected readonly maker = computed(() => this.part()?.manufacturerObj?.nameFull ?? '');
  protected readonly suppliers = computed(() => this.part()?.supplierList ?? []);

  protected readonly facts = computed((): Fact[] => {
    const part = this.part();
    if (!part) return [];
    const suppliers = this.suppliers().map(({ nameFull }) => nameFull);
    return [
      { label: 'LBL.AUTOPART.PART_NUMBER', text: part.partNumber },
      { label: 'LBL.AUTOPART.MANUFACTURER', text: this.maker() },
      several('LBL.AUTOPART.CATEGORY', part.category, 'LBL.AUTOPART.LIST_CATEGORY', 1),
      { label: 'LBL.AUTOPART.DESCR', text: part.description },
      several('LBL.AUTOPART.BARCODE', part.barcode, 'LBL.AUTOPART.LIST_BARCODE'),
      several('LBL.AUTOPART.SUPPLIER_NAME', suppliers, 'LBL.AUTOPART.LIST_SUPPLIER'),
      { label: 'LBL.AUTOPART.SPEC', text: withoutTags(part.specification) },
    ];
  });
  protected readonly sizes = computed(() => {
    const part = this.part();
    const unit = part?.dimensUnit ?? '';
    const sizes: [string, unknown, string?][] = [
      ['LBL.AUTOPART.HEIGHT', part?.dimensionHeight, unit],
      ['LBL.AUTOPART.WIDTH', part?.dimensionWidth, unit],
      ['LBL.AUTOPART.LENGTH', part?.dimensionLength, unit],
      ['LBL.AUTOPART.WEIGHT', part?.weight, part?.weightUnit ?? ''],
      ['LBL.AUTOPART.UNIT_OF_MEASURE', part?.uom],
      ['LBL.AUTOPART.QTY_MIN', part?.qtyMin],
      ['LBL.AUTOPART.QTY_PERAPP', part?.qtyPerapp],
    ];
    return sizes.filter(([, value]) => value).map(([label, value, unit = '']) => [label, `${value} ${unit}`]);
  });

  private readonly missing = signal<ReadonlySet<string>>(new Set());
  protected readonly images = computed(() => (this.part()?.linkImage ?? []).filter((img) => !this.missing().has(img)));
  protected readonly chosenImage = signal(0);
  protected readonly isGalleryShown = signal(false);
  protected readonly slides = computed(() => this.images().map((img) => ({ img })));
  protected readonly pages = computed(() => webPages(this.part()?.linkPage, this.suppliers()));
  protected readonly vehicles = computed(() => (this.part()?.compatibility ?? []).map(readCompatibility));

  protected readonly warranties = injectRead({
    params: () => this.part() ?? undefined,
    load: ({ manufacturer, warranty }) =>
      this.parts.getWarranty({ manufacturerId: manufacturer, warranty: warranty ?? [] }),
    initial: [],
    tell: () => {},
  }).value;

  // What the shop has of it; each of them may be refused by itself

  private readonly ofShop = computed(() => {
    const part = this.part();
    return part ? { partNumber: part.partNumber, manufacturer: this.maker() || null } : undefined;
  });
  private readonly inventory = injectRead({
    params: this.ofShop,
    load: (part) =>
      this.parts.getClearInventories(
        { ...part, description: '', exactMatch: true, category: 0 },
        { page: 0, pageSize: 24 },
      ),
    initial: null,
    tell: () => {},
  }).value;
  private readonly orders = injectRead({
    params: this.ofShop,
    load: async (part) => {
      const found = await this.parts.callOrderList({ ...part, exactMatch: true });
      return Array.isArray(found) ? found : [];
    },
    initial: [],
  }).value;
  private readonly repairs = injectRead({
    params: this.ofShop,
    load: (part) => this.parts.callRepairsByPartNumber(part),
    initial: null,
  }).value;
  protected readonly inShop = computed(() => {
    const items = this.inventory() ?? [];
    const { partNumber, manufacturer } = this.ofShop() ?? { partNumber: '', manufacturer: null };
    const stocked = items.reduce((sum, { qtyCurrent }) => sum + qtyCurrent, 0);
    return [
      { path: 'inventoryHistory', icon: 'inventory_2', label: 'INVENTORY', count: items.length, stocked },
      { path: 'orderHistory', icon: 'shopping_cart', label: 'ORDER_HIST', count: this.orders().length },
      { path: 'repairHistory', icon: 'build', label: 'IN_REPAIRS', count: this.repairs()?.length ?? 0 },
    ].map((list) => ({ ...list, link: [`/main/${list.path}`, ...partAddress(partNumber, manufacturer)] }));
  });

  private async searchInstead(): Promise<void> {
    if (this.screen.destroyed) return;
    const isOpen = await this.router.navigate(['/main/partSpecHistory', this.partNumber, this.manufacturerId], {
      replaceUrl: true,
    });
    this.isUnknown.set(!isOpen);
  }

  protected nameOf(supplierId: string | null | undefined): string {
    return this.suppliers().find(({ id }) => id.slice(0, 4) === supplierId)?.nameFull ?? '';
  }

  protected codeOf({ warrantyCode, supplierId }: Warranty): string {
    return supplierId ? warrantyCode.slice(5) : warrantyCode;
  }

  protected leaveOut(image: string): void {
    this.missing.update((images) => new Set(images).add(image));
  }

  protected showCompatibility(): void {
    void this.dialogs.open(() => import('./spec-modal.component').then((module) => module.SpecModalComponent), {
      size: 'modal-lg',
      screen: this.screen,
      inputs: { vehicles: this.vehicles(), part: [this.part()?.partNumber, this.maker()].join(' · ') },
    });
  }
}

/** What stood in the tags, one thing after the other. */
function withoutTags(markup: string | null | undefined): string {
  const texts = (markup ?? '').split(/<[^>]+>/).map((text) => text.trim());
  return plainText(texts.filter(Boolean).join(', '));
}

import { computed, inject, Injectable } from '@angular/core';
import { PartDetailsService } from '#core/clients/part-details.service';
import { manufacturerKey, webPages } from '#core/clients/part-texts';
import { PartsService } from '#core/clients/parts.service';
import { injectRead } from '#core/read';
import type { PartDetail } from '#model/inventory';
import { webAddress } from '#shared/outside-window/web-address';
import { InventoryStore } from './inventory-store';

/** Whoever types an address leaves its beginning out. */
export const pictureAddress = ({ valuePath }: PartDetail): string => webAddress(valuePath) ?? '';

/** What the catalogue knows about the item, and the pictures and pages that the shop keeps of it. */
@Injectable()
export class ItemExtras {
  private readonly parts = inject(PartsService);
  private readonly partDetails = inject(PartDetailsService);
  private readonly store = inject(InventoryStore);

  private readonly part = computed(
    () => {
      const { partNumber = '', manufacturer = '' } = this.store.stored() ?? {};
      return { partNumber, manufacturer: manufacturer ?? '' };
    },
    { equal: (one, other) => one.partNumber === other.partNumber && one.manufacturer === other.manufacturer },
  );
  private readonly found = injectRead({
    params: () => (this.part().partNumber ? this.part() : undefined),
    load: async ({ partNumber, manufacturer }) => {
      const filter = { partNumber, manufacturer: manufacturer || '*', exactMatch: !!manufacturer };
      const parts = await this.parts.getSpecExtended(filter);
      const isSame = ({ data, extra }: (typeof parts)[number]) =>
        data.partNumber === partNumber && extra.manufacturerNameFull === manufacturer;
      return parts.find(isSame) ?? null;
    },
    initial: null,
  });
  readonly spec = this.found.value;
  readonly manufacturerId = computed(() => this.spec()?.data.manufacturer ?? manufacturerKey(this.part().manufacturer));

  private readonly warrantyList = injectRead({
    params: () => this.spec()?.data,
    load: ({ manufacturer, warranty }) =>
      warranty?.length ? this.parts.getWarranty({ manufacturerId: manufacturer, warranty }) : Promise.resolve([]),
    initial: [],
    // The button that shows them stays off.
    tell: () => {},
  });
  readonly warranties = computed(() => (this.spec() ? this.warrantyList.value() : []));

  readonly details = injectRead({
    params: () => this.store.stored()?.id,
    load: (id) => this.partDetails.getPartDetailByInventory(id),
    initial: [],
  });
  readonly pages = computed(() => {
    const spec = this.spec();
    const own = this.details.value().filter(({ field }) => field === 'WEB');
    return [
      ...webPages(spec?.data.linkPage, spec?.extra.suppliersObj ?? []),
      ...own.map(({ valuePath, description }) => ({ url: valuePath, name: description || valuePath })),
    ];
  });
  readonly images = computed(() => {
    const links = (this.spec()?.data.linkImage ?? []).map((link) => link.replace('https:https', 'https'));
    const own = this.details.value().filter(({ field }) => field === 'IMG');
    return [...links, ...own.map(pictureAddress).filter(Boolean)].map((img) => ({ img }));
  });
}

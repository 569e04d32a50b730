import { computed, inject, Injectable, signal, untracked } from '@angular/core';
import { textPairs } from '#core/clients/part-texts';
import { PartsService } from '#core/clients/parts.service';
import { injectRead, type Read } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { ExtendedRecord, PartSpec } from '#model/part';
import { OrderStore } from './order-store';
import { isMissing, type OrderForm } from './rules/order-form';

type Part = Pick<OrderForm, 'partNumber' | 'manufacturer'>;
/** An answer, and the part that it is about. */
interface About<T> {
  part: Part;
  known: T;
}

const isSame = (one: Part | undefined, other: Part) =>
  one?.partNumber === other.partNumber && one.manufacturer === other.manufacturer;

/** With JSON text that holds JSON text, as older orders have it. */
function listOf(text: string): string[] {
  let value: unknown = text;
  try {
    while (typeof value === 'string') value = JSON.parse(value);
  } catch {
    // It is the one address itself.
  }
  return [value ?? []].flat().map(String).filter(Boolean);
}

/** A page begins with the id of the supplier whose it is. */
const addressOf = (page: string) => page.replace(/^\w{4}:(?=https?:)/, '');

/** What the catalogue, the stock and the supplier know about the part of the order. */
@Injectable()
export class PartDetails {
  private readonly parts = inject(PartsService);
  private readonly storage = inject(LocalStorageService);
  private readonly store = inject(OrderStore);
  private readonly form = this.store.record.form.value;

  readonly activeSuppliers = signal(this.storage.getActiveSuppliers() ?? false);
  private readonly looked = signal<Part | undefined>(undefined);

  private readonly found = this.readAbout((part) => this.find(part));
  private readonly items = this.readAbout((part) =>
    this.parts.getInventories({ ...part, description: '', exactMatch: true, category: 0 }),
  );
  readonly spec = computed(() => this.ofCurrent(this.found.value()));
  readonly inventory = computed(() => this.ofCurrent(this.items.value())?.[0]?.data ?? null);

  readonly images = computed(() => {
    const links = this.spec()?.data.linkImage ?? listOf(this.form().extImage);
    return links.flatMap(listOf).map((img) => ({ img, thumb: img }));
  });
  /** Those of the order's supplier; a part that the catalogue doesn't know brings its own. */
  readonly pages = computed(() => {
    const { extWebpage } = this.form();
    const supplierCode = this.store.supplierCode();
    const known = this.spec()?.data.linkPage;
    const own = known?.filter((page) => supplierCode && page.startsWith(`${supplierCode.slice(0, 4)}:`));
    return (own ?? listOf(extWebpage)).map(addressOf);
  });

  private readonly warrantyList = injectRead({
    params: () => this.spec()?.data,
    load: ({ manufacturer, warranty }) =>
      warranty?.length ? this.parts.getWarranty({ manufacturerId: manufacturer, warranty }) : Promise.resolve([]),
    initial: [],
  });
  readonly warranties = computed(() =>
    this.spec() ? this.warrantyList.value().filter(({ manufacturerId }) => manufacturerId) : [],
  );

  private readonly supplierId = computed(() => this.store.supplierCode().split('-')[0]);
  private readonly offer = injectRead({
    params: () => {
      const supplierId = this.supplierId();
      const texts = this.spec()?.data.supplier ?? [];
      const text = supplierId && texts.find((text) => text.startsWith(`id:${supplierId};`));
      return text || undefined;
    },
    load: async (text): Promise<{ text: string; page: string | null } | null> => {
      const { id, PN, MR, epid } = Object.fromEntries(textPairs(text)) as Record<string, string>;
      const linkPage = untracked(this.pages)[0];
      const request = { partNumber: PN, manufacturerId: MR, supplierId: id, epid, linkPage };
      const answer = await this.parts.callSpecAvailability(request);
      return { text, page: ('viewURL' in answer && answer.viewURL?.replaceAll(';', '')) || linkPage || null };
    },
    initial: null,
  });
  /** Where the supplier sells it to everybody. */
  readonly storePage = computed(() => {
    const offer = this.offer.value();
    const isOfSupplier = !!this.spec() && offer?.text.startsWith(`id:${this.supplierId()};`);
    return (isOfSupplier && offer?.page) || this.pages()[0] || null;
  });

  private readAbout<T>(load: (part: Part) => Promise<T>): Read<About<T> | null> {
    return injectRead({
      params: () => this.looked(),
      load: async (part): Promise<About<T> | null> => ({ part, known: await load(part) }),
      initial: null,
    });
  }

  /** Nothing that is about another part than the one that stands there. */
  private ofCurrent<T>(answer: About<T> | null): T | null {
    return isSame(answer?.part, this.form()) ? answer!.known : null;
  }

  /** Asks for what is known about the part as it stands there now. */
  look(): void {
    const { partNumber, manufacturer } = untracked(this.form);
    this.looked.set(isMissing(partNumber) ? undefined : { partNumber, manufacturer });
  }

  /** Another part was typed: nothing known about the former one is said of it. */
  follow(): void {
    const [former, form] = [untracked(this.looked), untracked(this.form)];
    if (isSame(former, form)) return;
    const isKnown = !!form.extImage || form.description === untracked(this.found.value)?.known?.data.description;
    this.form.set({
      ...form,
      description: isKnown ? '' : form.description,
      // It often holds the part's own number.
      supplierNumber: form.supplierNumber.replace(former?.partNumber ?? '', (text) => text && form.partNumber),
      ...{ extSpecification: '', extImage: '', extWebpage: '' },
    });
    this.look();
  }

  async find({ partNumber, manufacturer }: Part): Promise<ExtendedRecord<PartSpec> | null> {
    const maker = isMissing(manufacturer) ? '*' : manufacturer;
    const [part] = await this.parts.getSpecExtended({
      partNumber,
      manufacturer: maker,
      exactMatch: maker !== '*',
      activeSuppliers: this.activeSuppliers(),
    });
    return part ?? null;
  }

  useActiveSuppliers(isOn: boolean): void {
    this.activeSuppliers.set(isOn);
    this.storage.setActiveSuppliers(isOn);
  }
}

import { setTimeout as pause } from 'node:timers/promises';
import type { PartAvailability, PartSpec } from '#model/part';
import type { ShopSupplier } from '#model/supplier';
import { type Offer, offerOf } from '../catalogue/offers.ts';
import { pageOf, supplierText } from '../catalogue/part-spec.ts';
import { type CataloguePart, describe } from '../catalogue/parts.ts';
import { Failure } from '../frame/failure.ts';
import { suppliers } from './suppliers.ts';

const isOnline = (supplierId: string) =>
  suppliers.some(({ id, parentId }) => id === supplierId && parentId === 'ONLINE');

/** What is in the chosen store, and how the rest gets here. */
function conditions(offer: Offer, locationId?: string | null) {
  const nearest = offer.stores.find(({ store }) => store.locationId === locationId);
  const inStore = locationId ? (nearest?.qty ?? 0) : offer.qty;
  const online = isOnline(offer.supplierId);
  return {
    availability: inStore + offer.warehouseQty > 0 ? 'Available' : 'Out of stock',
    unitCost: offer.cost,
    qty: online ? offer.warehouseQty : inStore,
    // Letters for what comes from the store or the warehouse, otherwise a charge.
    shipping: online ? '9' : inStore ? 'A' : 'W',
    shippingInfo: offer.delivery,
  };
}

/** What one supplier answers about each part that it carries, the best match first. */
export function offersBy(
  { supplierId, locationId }: Pick<ShopSupplier, 'supplierId' | 'locationId'>,
  parts: CataloguePart[],
  origin: string,
): PartSpec[] {
  return parts.flatMap((part, place) => {
    const offer = offerOf(supplierId, part);
    if (!offer) return [];
    return {
      partNumber: part.number,
      manufacturer: part.manufacturer,
      description: describe(part),
      specification: part.quality,
      barcode: [part.barcode],
      linkImage: [part.picture],
      linkPage: [`${supplierId.slice(0, 4)}:${origin}${pageOf(supplierId, part)}`],
      supplier: [supplierText(supplierId, part)],
      corePrice: part.core,
      dcQty: offer.warehouseQty,
      provider: supplierId,
      partId: part.barcode,
      rank: parts.length - place,
      ...conditions(offer, locationId),
    };
  });
}

/** What an online store says when it is asked for one part. */
export function availabilityOf(supplierId: string, part: CataloguePart, origin: string): PartAvailability | undefined {
  const offer = offerOf(supplierId, part);
  return offer && { ...conditions(offer), viewURL: origin + pageOf(supplierId, part) };
}

const moods = ['SLOW', 'SILENT', 'FAILING', 'TWICE'] as const;
type Mood = (typeof moods)[number];

/** Suppliers as they sometimes are, by the name of their channel: "NAPA=SLOW,EBAY=FAILING". */
export class SupplierMoods {
  private readonly moods: Map<string, Mood>;

  constructor(text: string) {
    const pairs = text.split(',').map((pair) => pair.trim().split('=') as [string, Mood]);
    this.moods = new Map(pairs.filter(([, mood]) => moods.includes(mood)));
  }

  /** The answer, as the channel gives it today. */
  async of<T>(channel: string, answer: T, twice: (answer: T) => T = (same) => same): Promise<T> {
    switch (this.moods.get(channel)) {
      case 'SLOW':
        await pause(10_000);
        return answer;
      case 'SILENT':
        return new Promise(() => {});
      case 'FAILING':
        throw new Failure(502, 'SUPPLIER.ERROR', 'SIGN_IN_REFUSED', 'Sign-in refused, check the account');
      case 'TWICE':
        return twice(answer);
      default:
        return answer;
    }
  }
}

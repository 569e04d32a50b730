import { roundCents } from '#model/money';
import { Dice } from '../seed/dice.ts';
import type { CataloguePart } from './parts.ts';

/** What one supplier says about a part today. */
export interface Offer {
  supplierId: string;
  /** Dollars for one. */
  cost: number;
  list: number;
  core: number | null;
  /** In the store nearest to the shop, and in the warehouse. */
  qty: number;
  warehouseQty: number;
  delivery: string;
  /** All stores that have it. */
  stores: { store: Store; qty: number }[];
}

export interface Store {
  locationId: string;
  name: string;
  address: string;
  city: string;
  phone: string;
}

/** How dear a supplier is, and how many makers of a hundred it carries. */
const levels = new Map(
  Object.entries({
    NAPA: { level: 1, carries: 100 },
    ADVN_DIR: { level: 0.97, carries: 80 },
    VALLEY_NEXP: { level: 0.92, carries: 60 },
    AZON: { level: 1.04, carries: 80 },
    ORLY: { level: 1.02, carries: 80 },
    WPAC_PRTC: { level: 0.94, carries: 70 },
    EBAY: { level: 0.78, carries: 50 },
    ROCK: { level: 0.74, carries: 80 },
  }),
);

const streets: [address: string, city: string][] = [
  ['2210 Arden Way', 'Sacramento'],
  ['5840 Folsom Boulevard', 'Sacramento'],
  ['901 Sunrise Avenue', 'Roseville'],
  ['8744 Elk Grove Boulevard', 'Elk Grove'],
  ['1530 Harbor Boulevard', 'West Sacramento'],
];
const online = new Set(['EBAY', 'ROCK']);

/** Those near the shop; an online store has none. */
export function storesOf(supplierId: string): Store[] {
  if (!levels.has(supplierId) || online.has(supplierId)) return [];
  const dice = new Dice('stores', supplierId);
  const first = dice.between(0, streets.length - 1);
  return Array.from({ length: 3 }, (_, place) => {
    const [address, city] = streets[(first + place) % streets.length];
    const number = dice.between(100, 999);
    const phone = `1916555${String(dice.between(100, 199)).padStart(4, '0')}`;
    return { locationId: String(number), name: `${city} #${number}`, address, city, phone };
  });
}

/** The same all day; tomorrow another number may be in stock. */
export function offerOf(supplierId: string, part: CataloguePart, day = new Date()): Offer | undefined {
  const { level, carries } = levels.get(supplierId) ?? { level: 1, carries: 0 };
  if (!new Dice('carries', supplierId, part.manufacturerId).chance(carries)) return undefined;
  const dice = new Dice('offer', supplierId, part.number, day.toDateString());
  const stores = storesOf(supplierId).map((store) => ({ store, qty: dice.chance(70) ? dice.between(1, 8) : 0 }));
  const qty = stores[0]?.qty ?? 0;
  return {
    supplierId,
    cost: roundCents(part.cost * level),
    list: roundCents(part.list * level),
    core: part.core,
    qty,
    warehouseQty: dice.between(stores.length ? 0 : 3, 40),
    delivery: online.has(supplierId) ? '3 to 5 days' : qty ? 'Within 2 hours' : 'Tomorrow morning',
    stores: stores.filter(({ qty }) => qty),
  };
}

/** Of every supplier that carries the maker, the cheapest first. */
export const offersFor = (part: CataloguePart, day = new Date()): Offer[] =>
  [...levels.keys()]
    .flatMap((supplierId) => offerOf(supplierId, part, day) ?? [])
    .sort((one, other) => one.cost - other.cost);

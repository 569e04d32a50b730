import type { Shop } from '#model/shop';
import { homeOf } from '../frame/formats.ts';
import type { Store } from '../frame/store.ts';
import { shopTable } from '../tables/shop.ts';
import places from './places.json' with { type: 'json' };

const known = new Map<string, number[]>(Object.entries(places));

type Address = Pick<Shop, 'addressStreet' | 'addressCity' | 'addressState' | 'addressCountry'>;

export const homeAt = (store: Store, shopId: number) => homeOf(store.open(shopTable).get(shopId)!);

/** There is no map here: a whole address lies in the middle of its state or country. */
export function locate(address: Address): Pick<Shop, 'latitude' | 'longtitude'> {
  const { addressStreet, addressCity, addressState, addressCountry } = address;
  const isWhole = !!addressStreet && !!addressCity;
  const place = isWhole ? (known.get(`${addressCountry}.${addressState}`) ?? known.get(addressCountry)) : undefined;
  const [latitude = null, longtitude = null] = place ?? [];
  return { latitude, longtitude };
}

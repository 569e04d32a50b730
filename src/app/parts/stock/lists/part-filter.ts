import { DestroyRef, inject, type Signal, signal, type WritableSignal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { ShopService } from '#core/clients/shop.service';
import { injectRead } from '#core/read';
import { ANY } from '../../pages/part-address';

interface OfPart {
  partNumber?: string | null;
  manufacturer?: string | null;
}

/** What a list of parts is searched by: the part that its address names, else what it was left with. */
export function injectPartFilter<Filter extends OfPart>(options: {
  empty: Filter;
  /** As the list was left by the browser's Back, or else on the last visit. */
  left: () => Filter | null | undefined;
  keep: (filter: Filter) => void;
}): WritableSignal<Filter> {
  const { empty, left, keep } = options;
  const address = inject(ActivatedRoute).snapshot.paramMap;
  const [partNumber, manufacturer] = [address.get('number'), address.get('manufacturer')];
  const named = partNumber === null ? null : { partNumber, manufacturer: manufacturer === ANY ? '' : manufacturer };
  const filter = signal(named ? { ...empty, ...named } : (left() ?? empty));
  inject(DestroyRef).onDestroy(() => keep(filter()));
  return filter;
}

/** Stands under the titles of what belongs to nobody but the shop. */
export function injectShopName(): Signal<string> {
  const shops = inject(ShopService);
  return injectRead({
    params: () => true,
    load: async () => (await shops.getShop()).companyName,
    initial: '',
    // The list is there without it.
    tell: () => {},
  }).value;
}

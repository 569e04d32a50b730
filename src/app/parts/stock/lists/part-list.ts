import { DestroyRef, inject, signal, type WritableSignal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { AutopartService } from '#core/clients/autopart.service';
import { injectPages, type Pages } from '#core/pages';
import type { PageQuery } from '#model/page';
import type { Column } from '#shared/list/column';
import { ANY, known } from '../../pages/part-address';

interface OfPart {
  partNumber?: string | null;
  manufacturer?: string | null;
}

/** What is listed, and what it is searched by. */
export interface PartList<Filter, Row> {
  pages: Pages<Filter, Row>;
  filter: WritableSignal<Filter>;
  rowId: (row: Row) => unknown;
  search: () => void;
  clear: () => void;
}

/** Begins with the part that the address names, else as the list was left. */
export function injectPartList<Filter extends OfPart & object, Row>(options: {
  name: string;
  pageSize: number;
  id: (row: Row) => unknown;
  load: (filter: Filter, page: PageQuery) => Promise<Row[]>;
  empty: Filter;
  /** On the last visit. */
  stored: () => Filter | null | undefined;
  keep: (filter: Filter) => void;
  /** More of it is chosen next. */
  isHalf?: (filter: Filter) => boolean;
}): PartList<Filter, Row> {
  const { empty, stored, keep, isHalf } = options;
  const pages = injectPages<Filter, Row>(options);
  const address = inject(ActivatedRoute).snapshot.paramMap;
  const [partNumber, manufacturer] = [address.get('number'), address.get('manufacturer')];
  const named = partNumber === null ? null : { partNumber, manufacturer: manufacturer === ANY ? '' : manufacturer };
  const filter = signal(named ? { ...empty, ...named } : (pages.left ?? stored() ?? empty));
  inject(DestroyRef).onDestroy(() => keep(filter()));
  void pages.open(filter());
  const search = () => {
    if (!isHalf?.(filter())) void pages.search(filter());
  };
  const clear = () => {
    filter.set(empty);
    search();
  };
  return { pages, filter, rowId: options.id, search, clear };
}

/** Which part a row is about. */
export function injectPartColumns<Filter extends OfPart, Row extends OfPart>() {
  const number: Column<Row, Filter> = {
    name: 'number',
    label: 'LBL.AUTOPART.PART_NUMBER',
    width: '12%',
    // No number breaks at its hyphen.
    least: 104,
    cell: ({ partNumber }) => known(partNumber),
    filter: { name: 'partNumber' },
  };
  const maker: Column<Row, Filter> = {
    name: 'maker',
    label: 'LBL.AUTOPART.MANUFACTURER',
    cell: ({ manufacturer }) => known(manufacturer),
    filter: { name: 'manufacturer', suggest: inject(AutopartService).getManufacturers },
  };
  return { number, maker };
}

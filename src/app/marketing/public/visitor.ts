import { inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';

/** Who a link was made for. */
export interface Visitor {
  workerId: number;
  shopId: number;
  ownerId: number;
  /** Nobody can guess it; without it the link shows the shop alone. */
  key: string;
}

/** As the page's address says. What can't be read there is 0, which is nobody's number. */
export function injectVisitor(): Visitor {
  const query = inject(ActivatedRoute).snapshot.queryParamMap;
  const id = (name: string) => Number(query.get(name)) || 0;
  return { workerId: id('workerId'), shopId: id('shopId'), ownerId: id('ownerId'), key: query.get('key') ?? '' };
}

import { inject, Injectable } from '@angular/core';
import type { ChangedItem, RepairItem } from '#model/repair';
import { type Changes, HttpService } from '../http/http.service';
import type { WriteOptions } from '../http/request-id';
import { StockLists } from './parts-stock-lists';

type NewRepairItem = Partial<RepairItem>;

/** What screens note on the lines they show about a part's order; the server never gets it. */
const orderMarks = ['isOrderSuggested', 'isOrderIncome', 'inspectionStatus', 'order'];

export interface AboutRemoval {
  /** To the customer, who has approved it. */
  isTold?: true;
  /** Nobody has worked the hours that stand on it. */
  isWorked?: false;
}

/** Whose hours are whose where a line gets another technician, or somebody types them. */
export interface AboutHours {
  /** What this one has worked is the new technician's. */
  hoursOf?: number;
  /** Whom the field named when they were typed, whoever has the line since. */
  typedFor?: number;
  /** How many stood there for others then: the line may have been completed since. */
  ofOthers?: number;
}

export const lastOf = (items: readonly RepairItem[]) => Math.max(0, ...items.map(({ id }) => id));

/** The lines of repairs. Their parts are taken from the stock. */
@Injectable({ providedIn: 'root' })
export class RepairItemService {
  private readonly http = inject(HttpService);
  private readonly stock = inject(StockLists);

  getRepairItemById(id: number): Promise<RepairItem> {
    return this.http.get(`/repairItem/${id}`);
  }

  addRepairItem(item: NewRepairItem, write: WriteOptions = {}, about: AboutHours = {}): Promise<RepairItem> {
    return this.stock.changedBy(this.http.post('/repairItem/', item, { ...write, params: { ...about } }));
  }

  /** `known`: the lines that were there. The same ones that a colleague has added since are not added again. */
  addRepairItems(
    items: NewRepairItem[],
    known?: readonly RepairItem[],
    write: WriteOptions = {},
  ): Promise<RepairItem[]> {
    const params = { last: known && lastOf(known) };
    return this.stock.changedBy(this.http.post('/repairItem/items', items, { ...write, params }));
  }

  /** `known`: the lines that were there. What a colleague has ordered since for the same one is not ordered again. */
  updateRepairItem(
    item: Changes<RepairItem>,
    write: WriteOptions,
    known?: readonly RepairItem[],
    about: AboutHours = {},
  ): Promise<RepairItem> {
    const params = { last: known && lastOf(known), ...about };
    return this.stock.changedBy(this.http.put('/repairItem', item, { ...write, params }));
  }

  /** Also takes the order marks off the caller's record. `isPriceTyped`: for its part, whatever was agreed. */
  update(item: Changes<RepairItem>, write: WriteOptions, isPriceTyped = false): Promise<ChangedItem> {
    for (const mark of orderMarks) Reflect.deleteProperty(item, mark);
    const params = { isPriceTyped: isPriceTyped || undefined };
    return this.stock.changedBy(this.http.put('/repairItem/', item, { ...write, params }));
  }

  removeItem(id: number, about: AboutRemoval = {}, write: WriteOptions = {}): Promise<unknown> {
    return this.stock.changedBy(this.http.delete(`/repairItem/${id}`, { ...write, params: { ...about } }));
  }

  /** The lines whose parts are still to be bought, or were sent back, as far as their orders tell. */
  neverBought(repairId: number): Promise<number[]> {
    return this.http.get(`/repair/${repairId}/unbought`);
  }

  /** Whether its part was, unless it has come meanwhile. */
  markBought({ id, repairId }: RepairItem, isBought: boolean): Promise<RepairItem> {
    return this.stock.changedBy(this.http.put(`/repairItem/${id}/bought`, { repairId, isBought }, {}));
  }
}

import { inject, Injectable } from '@angular/core';
import { RepairItemService } from '#core/clients/repair-item.service';
import { gestureBegan } from '#core/gesture';
import { isGone, toApiError } from '#core/http/api-error';
import { changeSeen } from '#core/http/change-seen';
import type { Changes } from '#core/http/http.service';
import { Moment } from '#core/moment';
import type { PartParams } from '#core/storage/records';
import { ToastService } from '#core/toast/toast.service';
import type { ChangedItem, RepairItem } from '#model/repair';
import { ConfirmService } from '../message/confirm.service';
import { searchForFurtherLine } from './part-search';

/** The line of a repair that a part is for, which others work on too. */
@Injectable()
export class AskingLine {
  private readonly items = inject(RepairItemService);
  private readonly confirmation = inject(ConfirmService);
  private readonly toast = inject(ToastService);
  private readonly moment = inject(Moment);

  /**
   * Undefined where a colleague has found a part for it meanwhile, and the user leaves that one there. In place of a
   * line that was deleted, the part gets a new one. `own` is the order that may be in it already, as may be one that the
   * user comes back from.
   */
  async check(params: PartParams, own?: number | null): Promise<PartParams | undefined> {
    const id = params.item?.id;
    if (!id) return params;
    const begun = gestureBegan();
    try {
      const { orderId } = await this.items.getRepairItemById(id);
      const isFree = !orderId || [own, params.item!.orderId].includes(orderId);
      const isTaken =
        isFree ||
        ((await this.moment.pauseSince(begun)) &&
          (await this.confirmation.confirm('LBL.AUTOPART.ATTENTION', 'LBL.AUTOPART.LINE_HAS_PART')));
      return isTaken ? params : undefined;
    } catch (failure) {
      return isGone(toApiError(failure)) ? searchForFurtherLine(params) : params;
    }
  }

  /** It gets its part. A quantity that a colleague has changed since the search began stays, and is told. */
  async fill(
    { item }: PartParams,
    part: Changes<RepairItem>,
    isPriceTyped = false,
    request?: string,
  ): Promise<ChangedItem> {
    const seen = { id: part.id, qty: item?.qty };
    try {
      return await changeSeen(seen, part, (changes, write) =>
        this.items.update(changes, { ...write, id: request }, isPriceTyped),
      );
    } catch (failure) {
      const error = toApiError(failure);
      if (!error.theirs) throw failure;
      this.toast.errorPopupApi(error);
      return this.items.getRepairItemById(part.id);
    }
  }
}

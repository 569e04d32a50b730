import { inject, Injectable } from '@angular/core';
import { PartsService } from '#core/clients/parts.service';
import { toApiError } from '#core/http/api-error';
import { PermissionService } from '#core/permission/permission.service';
import { asMarkup } from '#core/plain-text';
import { injectTask } from '#core/task';
import { TranslateService } from '#core/translate/translate.service';
import { isUnbought, type PartOrder } from '#model/part-order';
import type { RepairItem, RepairItemStatus } from '#model/repair';
import { AppSection, PermissionAction } from '#model/worker';
import { ConfirmService } from '#shared/message/confirm.service';
import { RepairStore } from '#shared/repair/repair-store';
import { orderStatusWith } from './rules/line-status';

/** The order of a part goes along with its line, if the worker may change orders. */
@Injectable()
export class LineOrders {
  private readonly repair = inject(RepairStore);
  private readonly parts = inject(PartsService);
  private readonly permissions = inject(PermissionService);
  private readonly confirmation = inject(ConfirmService);
  private readonly translate = inject(TranslateService);
  private readonly task = injectTask();

  /** Whoever clicks on goes on from what the last click has made of it. */
  private last: Promise<unknown> = Promise.resolve();

  /** Nobody had noted that, and the user has said so. */
  private readonly bought = new Set<number>();

  /**
   * Before its line takes that status. False where the user says that its part was never bought: then line and order stay
   * as they are. `known`: the order as the page knows it.
   */
  async isBought(item: RepairItem, status: RepairItemStatus, known?: PartOrder | null): Promise<boolean> {
    const { orderId, workDescription } = item;
    if (!this.mayChange(item)) return true;
    const order = known ?? (await this.task.run(() => this.parts.callOrderById(orderId!)));
    if (!order || !isUnbought(order) || !orderStatusWith({ status }, order)) return true;
    const text = `${this.translate.translateRef('LBL.REPAIR.NO_PURCHASE')} ${asMarkup(workDescription)}`;
    const isBought = !!(await this.confirmation.decide('LBL.REPAIR.WAS_IT_BOUGHT', text));
    if (isBought) this.bought.add(orderId!);
    return isBought;
  }

  private mayChange({ type, orderId }: RepairItem): boolean {
    const { ORDER_AND_INVENTORY } = AppSection;
    return type === 'P' && !!orderId && this.permissions.has(ORDER_AND_INVENTORY, PermissionAction.UPDATE);
  }

  /** The order where it has changed. */
  follow(item: RepairItem): Promise<PartOrder | undefined> {
    const order = this.last.then(() => this.change(item));
    this.last = order;
    return order;
  }

  private async change(item: RepairItem): Promise<PartOrder | undefined> {
    if (!this.mayChange(item)) return undefined;
    const orderId = item.orderId!;
    // Somebody may have received the part since the page was opened.
    const order = await this.task.run(() => this.parts.callOrderById(orderId));
    const status = order ? orderStatusWith(item, order) : undefined;
    if (!status || (isUnbought(order!) && !this.bought.has(orderId))) return undefined;
    // Over a bad line it may be bought before this arrives.
    let isOther = false;
    const saved = await this.repair.write(async () => {
      try {
        return await this.parts.callOrderSave({ id: orderId, status }, { seen: order! });
      } catch (failure) {
        isOther = !!toApiError(failure).theirs;
        if (!isOther) throw failure;
        return undefined;
      }
    });
    return isOther ? this.change(item) : saved;
  }
}

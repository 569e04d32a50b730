import { DestroyRef, inject, Injectable } from '@angular/core';
import { gestureBegan } from '#core/gesture';
import { Moment } from '#core/moment';
import { TranslateService } from '#core/translate/translate.service';
import type { RepairOrderStatus } from '#model/repair';
import { type Obstacle, obstaclesOf } from '#model/status-moves';
import { DialogService } from '../dialog/dialog.service';
import { ConfirmService } from '../message/confirm.service';
import { MessageModalService } from '../message/message-modal.service';
import { RepairStore } from './repair-store';

/** What stands between a repair and its next status, for every screen that moves it; the screen provides it. */
@Injectable()
export class StatusObstacles {
  private readonly store = inject(RepairStore);
  private readonly dialogs = inject(DialogService);
  private readonly confirmation = inject(ConfirmService);
  private readonly messages = inject(MessageModalService);
  private readonly translate = inject(TranslateService);
  private readonly moment = inject(Moment);
  private readonly screen = inject(DestroyRef);

  /**
   * True once the way is free, false when the repair shall or must stay; undefined when a question was put away. `begun`:
   * when the user asked for it.
   */
  async clear(to: RepairOrderStatus, begun = gestureBegan()): Promise<boolean | undefined> {
    const settled = new Set<Obstacle>();
    for (;;) {
      const obstacle = this.to(to).find((one) => !settled.has(one));
      if (!obstacle) return true;
      // A blank in somebody's text would approve everything.
      if (!(await this.moment.pauseSince(begun)) || this.screen.destroyed) return false;
      const answer = await this.settle(obstacle, to);
      if (!answer) return answer;
      settled.add(obstacle);
      if (obstacle !== 'NOT_APPROVED') continue;
      // The question has named them.
      settled.add('NO_PRICE');
      // What lacks its tax can't be approved, which was told.
      if (this.to(to).includes('NOT_APPROVED')) return false;
    }
  }

  to(to: RepairOrderStatus): Obstacle[] {
    const { status: from, totalAmount } = this.store.repair()!;
    return obstaclesOf({ from, to, items: this.store.items(), totalAmount });
  }

  private async settle(obstacle: Obstacle, to: RepairOrderStatus): Promise<boolean | undefined> {
    switch (obstacle) {
      case 'NO_LINES':
        return this.refuse(this.translate.translateRef('LBL.REPAIR.PLEASE_ADD_ITEM'));
      case 'BELOW_ZERO':
        return this.refuse(this.belowZeroText(to));
      case 'IS_FINISHED':
        return !!(await this.confirmation.confirm('Confirmation', 'LBL.REPAIR.WARNING_FINISHED'));
      case 'NOT_APPROVED':
      case 'NO_PRICE':
        return this.dialogs.open<unknown, boolean>(
          () => import('../lines/dialogs/repair-item-status.component').then((m) => m.RepairItemStatusComponent),
          { inputs: { newStatusName: to, repair: this.store } },
        );
    }
  }

  private refuse(text: string): false {
    this.messages.warning(this.translate.translateRef('LBL.REPAIR.WARNING'), text);
    return false;
  }

  private belowZeroText(to: RepairOrderStatus): string {
    const text = (key: string) => this.translate.translateRef(key);
    const refused = `${text('LBL.REPAIR.YOU_CAN_NOT')} ${text(`REPAIR.STATUS.${to}`)} ${text('LBL.REPAIR.NEGATIVE_AMOUNT')}`;
    const from = text(`REPAIR.STATUS.${this.store.repair()!.status}`);
    return `<p>${refused}.</p><p>${text('LBL.REPAIR.STATUS_IS_RETURN')} <b>${from}</b></p>`;
  }
}

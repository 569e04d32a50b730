import { Component, computed, inject, input, signal } from '@angular/core';
import { now } from '#core/server-time';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { LoyaltyPoints } from '#model/loyalty';
import { DayPipe } from '#shared/controls/day.pipe';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { injectAskFirst } from '#shared/leaving/ask-first';
import { LoyaltyPointsService } from './loyalty-points.service';
import { isNoNumber, PointsFieldDirective, pointsText, shownPoints, typedPoints } from './points-field.directive';

let records = 0;

/** Points that a customer got or spent once. They can be corrected, but what was earned is never made less. */
@Component({
  selector: 'tr[kvx-points-record]',
  imports: [DayPipe, IconButtonComponent, IconComponent, PointsFieldDirective, SteadyTextDirective, TranslatePipe],
  templateUrl: './points-record.component.html',
  styleUrl: './points-record.component.scss',
  host: { '[class.danger]': 'isSpent()', '[class.edited]': 'isEdit()' },
})
export class PointsRecordComponent {
  private readonly remtions = inject(LoyaltyPointsService);
  private readonly toast = inject(ToastService);
  readonly item = input.required<LoyaltyPoints>();
  /** The customer hears of a change, by phone or e-mail. */
  readonly isReached = input(true);
  /** To be called after a change, also once the record is shown no more: no output tells of it then. */
  readonly refreshValue = input.required<() => Promise<void>>();

  protected readonly isSpent = computed(() => this.item().reason === 'REDEEM');
  protected readonly isEdit = signal(false);
  protected readonly editPointValue = signal('');
  protected readonly task = injectTask();

  constructor() {
    const isChanged = () => this.isEdit() && (typedPoints(this.editPointValue()) ?? 0) !== this.item().points;
    injectAskFirst(`loyalty-points-${++records}`, isChanged, this.task);
  }

  protected getText(reason: LoyaltyPoints['reason']): string {
    if (!reason) return 'LBL.LOYALTY_REDEMPTION.ENROLL';
    return reason === 'FACEBOOK_LIKE' ? 'LBL.LOYALTY_REDEMPTION.FB_LIKE' : `LBL.LOYALTY_REDEMPTION.${reason}`;
  }

  protected readonly shownPoints = shownPoints;

  protected edit(): void {
    this.editPointValue.set(pointsText(this.item().points));
    this.isEdit.set(true);
  }

  protected async saveValue(): Promise<void> {
    if (this.task.loading()) return;
    const text = this.editPointValue();
    if (isNoNumber(text)) return this.toast.errorPopup('LBL.CONF_PRICE.NOT_A_NUMBER');
    const typed = typedPoints(text) ?? 0;
    // What was spent stays so, also when it is typed without its sign.
    const points = this.isSpent() && this.item().points < 0 ? -Math.abs(typed) : typed;
    if (this.item().points > points && !this.isSpent())
      return this.toast.errorPopup('LBL.MARKETING.REDEMPTION_DECREASE');
    const isChanged = points !== this.item().points;
    const isSaved = await this.task.run(async () => {
      await this.remtions.updatePoints({ ...this.item(), points, recordTime: now() }, {});
      return true;
    });
    // A refused one isn't any more what is shown here.
    void this.refreshValue()();
    if (isSaved && isChanged && !this.isReached()) {
      this.toast.warningToast('LBL.REPAIR.CUSTOMER_NOTIF', 'LBL.COMMC_COMP.NOT_TOLD');
    }
    // What was typed meanwhile has yet to be saved.
    if (isSaved && this.editPointValue() === text) this.isEdit.set(false);
  }

  protected async deletePoint(): Promise<void> {
    if (this.task.loading()) return;
    await this.task.run(() => this.remtions.deletePoints(this.item().id));
    void this.refreshValue()();
  }
}

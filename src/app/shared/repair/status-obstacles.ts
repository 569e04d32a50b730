import { DestroyRef, inject, Injectable } from '@angular/core';
import { type AboutMove, RepairService } from '#core/clients/repair.service';
import { gestureBegan } from '#core/gesture';
import { Moment } from '#core/moment';
import { pause } from '#core/pause';
import { now } from '#core/server-time';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import type { RepairOrderStatus } from '#model/repair';
import { type Obstacle, obstaclesOf } from '#model/status-moves';
import { DialogService } from '../dialog/dialog.service';
import { ConfirmService } from '../message/confirm.service';
import { MessageModalService } from '../message/message-modal.service';
import { injectHoursMissing } from './questions/hours-missing';
import { injectNeverBought } from './questions/never-bought';
import { injectNotApproved } from './questions/not-approved';
import { injectPriceMissing } from './questions/price-missing';
import type { AskBefore, Question } from './questions/question';
import { RepairStore } from './repair-store';

/** In milliseconds. */
const PATIENCE = 3000;
const DAY = 86_400_000;

const load = () => import('./questions/questions.component').then((module) => module.QuestionsComponent);

/** What stands between a repair and its next status, for every screen that moves it; the screen provides it. */
@Injectable()
export class StatusObstacles {
  private readonly store = inject(RepairStore);
  private readonly dialogs = inject(DialogService);
  private readonly confirmation = inject(ConfirmService);
  private readonly messages = inject(MessageModalService);
  private readonly translate = inject(TranslateService);
  private readonly toast = inject(ToastService);
  private readonly moment = inject(Moment);
  private readonly orders = inject(RepairService);
  private readonly screen = inject(DestroyRef);
  /** In the order in which they stand in the dialog; the last one names its button. */
  private readonly asking: readonly AskBefore[] = [
    injectNeverBought((question) => this.askLate(question)),
    injectPriceMissing(),
    injectHoursMissing(),
    injectNotApproved(),
  ];

  constructor() {
    // It may be needed where there is no line.
    load().catch(() => undefined);
  }

  /**
   * What goes with the move once the way is free, false when the repair shall or must stay; undefined when the questions
   * were put away.
   * `begun`: when the user asked for it.
   */
  async clear(to: RepairOrderStatus, begun = gestureBegan()): Promise<AboutMove | false | undefined> {
    const obstacles = this.to(to);
    // The first ones may wait for the line to the server.
    if (obstacles.includes('NO_LINES') && !this.store.additions)
      return this.refuse('LBL.REPAIR.PLEASE_ADD_ITEM', begun);
    if (obstacles.includes('IS_FINISHED')) return this.askFinished(begun);
    const questions = await this.questionsBefore(to, obstacles);
    const isSettled = !questions.length || (await this.ask(questions, begun));
    if (!isSettled) return isSettled;
    const left = this.to(to);
    // What lacks its tax can't be approved, which was told.
    if (left.includes('NOT_APPROVED')) return false;
    return left.includes('BELOW_ZERO') ? this.refuse(this.belowZeroText(to), begun) : {};
  }

  /** It may have been a mistake, of which nothing is to stay. */
  private async askFinished(begun: number): Promise<AboutMove | false> {
    const { id, timeEnded } = this.store.repair()!;
    // Without a line the server says later whether it could be.
    const isOfToday = () => !timeEnded || now() - timeEnded < DAY;
    const late = pause(PATIENCE).then(isOfToday);
    const mayUndo = await Promise.race([this.orders.isUndoable(id).catch(isOfToday), late]);
    if (!(await this.isGoodMoment(begun))) return false;
    const question = ['Confirmation', 'LBL.REPAIR.WARNING_FINISHED'] as const;
    const takeUp = 'LBL.MISTAKES.ADD_OR_CORRECT';
    if (!mayUndo) return !!(await this.confirmation.confirm(...question, takeUp)) && {};
    const words = { yes: 'LBL.MISTAKES.WAS_NOT_FINISHED', no: takeUp };
    const answer = await this.confirmation.choose(...question, words);
    return answer !== null && (answer ? { wasFinished: false } : {});
  }

  to(to: RepairOrderStatus): Obstacle[] {
    const { status: from, totalAmount } = this.store.repair()!;
    return obstaclesOf({ from, to, items: this.store.items(), totalAmount });
  }

  private async isGoodMoment(begun: number): Promise<boolean> {
    return (await this.moment.pauseSince(begun)) && !this.screen.destroyed;
  }

  /** Nobody waits for a question that the server doesn't answer, or refuses. */
  private async questionsBefore(to: RepairOrderStatus, obstacles: Obstacle[]): Promise<Question[]> {
    const late = pause(PATIENCE).then(() => undefined);
    const asked = await Promise.all(
      this.asking.map((ask) => Promise.race([ask(to, obstacles), late]).catch(() => undefined)),
    );
    return asked.filter((question) => !!question);
  }

  private async askLate(question: Question): Promise<boolean | undefined> {
    return (await this.moment.pause()) && !this.screen.destroyed && this.open([question]);
  }

  private open(questions: Question[]): Promise<boolean | undefined> {
    return this.dialogs.open<unknown, boolean>(load, { inputs: { questions } });
  }

  private async ask(questions: Question[], begun: number): Promise<boolean | undefined> {
    // A blank in somebody's text would approve everything.
    if (!(await this.isGoodMoment(begun))) {
      // Its user is elsewhere by now, and takes it for done.
      this.toast.warningToast(
        `${this.text('LBL.REPAIR.RO')} #${this.store.repair()!.invoice}`,
        'LBL.REPAIR.STILL_OPEN',
      );
      return false;
    }
    return this.open(questions);
  }

  private async refuse(text: string, begun: number): Promise<false> {
    if (await this.isGoodMoment(begun)) this.messages.warning(this.text('LBL.REPAIR.WARNING'), text);
    return false;
  }

  private text(key: string): string {
    return this.translate.translateRef(key);
  }

  private belowZeroText(to: RepairOrderStatus): string {
    const refused = `${this.text('LBL.REPAIR.YOU_CAN_NOT')} ${this.text(`REPAIR.STATUS.${to}`)} ${this.text('LBL.REPAIR.NEGATIVE_AMOUNT')}`;
    const from = this.text(`REPAIR.STATUS.${this.store.repair()!.status}`);
    return `<p>${refused}.</p><p>${this.text('LBL.REPAIR.STATUS_IS_RETURN')} <b>${from}</b></p>`;
  }
}

import { inject } from '@angular/core';
import { Delivery } from '#core/http/delivery';
import { leaveField } from '#core/leave-field';
import { Moment } from '#core/moment';
import { asMarkup } from '#core/plain-text';
import { TranslateService } from '#core/translate/translate.service';
import { lineAmount } from '#model/amounts';
import { isFinished } from '#model/repair-status';
import { RepairStore } from '#shared/repair/repair-store';
import { ConfirmService } from '../message/confirm.service';
import { InspectionChoice } from './inspection-choice';
import { NewLineStore } from './new-line-store';
import { fieldsOf } from './rules/line-form';
import { discountSign, formatAmount } from './rules/line-numbers';

/** Asks what becomes of a line that was typed and not added. True once that is done, false when its user stays. */
export function injectTypedLine(): (begun: number) => Promise<boolean | undefined> {
  const [repair, newLine, inspections] = [inject(RepairStore), inject(NewLineStore), inject(InspectionChoice)];
  const [confirmation, translate, delivery] = [inject(ConfirmService), inject(TranslateService), inject(Delivery)];
  const moment = inject(Moment, { optional: true });

  confirmation.prepare();

  const question = () => {
    const form = newLine.form();
    const line = { type: newLine.type(), workPrice: null, workHours: null, qty: null, ...fieldsOf(form) };
    const amount = lineAmount(line);
    const price = amount ? `, ${discountSign(line)}${repair.currency()}${formatAmount(amount)}` : '';
    const text = asMarkup(form.workDescription.trim() || form.notes.trim()) + price;
    return translate.translateRef('LBL.LINES.ADD_TYPED').replace('{{line}}', () => text);
  };

  const add = async () => {
    if (newLine.type() === 'LD' && !newLine.inspectionId() && !(await inspections.fillNewLine())) return false;
    const { status } = newLine.form();
    // It is billed with the others, as its user has just said.
    if (isFinished({ status: repair.target() })) newLine.change({ status: 'AP' });
    // Else the row would keep the text under the cursor, to be added twice.
    leaveField();
    if (!newLine.addRepairItem()) {
      // Once it is mended, it may be added for another step, and its customer hasn't approved it.
      newLine.change({ status });
      return false;
    }
    await Promise.race([repair.saveChanges(), delivery.whenHeldUp()]);
    return !newLine.sent().some(({ isFailed }) => isFailed);
  };

  return async (begun) => {
    // Another command may have brought it in meanwhile.
    if (!newLine.isTyped()) return newLine.sent().some(({ isFailed }) => isFailed) ? undefined : true;
    if (moment && !(await moment.pauseSince(begun))) return false;
    const isAdded = await confirmation.choose('LBL.REPAIR.ADD_REPAIR_ITEM', question(), {
      yes: 'LBL.LINES.ADD',
      no: 'LBL.LINES.LEAVE_OUT',
      stay: 'LBL.SHARED.STAY',
    });
    if (isAdded) return add();
    if (isAdded === false) newLine.leaveOut();
    return isAdded === false;
  };
}

import { TestBed } from '@angular/core/testing';
import { RepairItemService } from '#core/clients/repair-item.service';
import { Moment } from '#core/moment';
import { ConfirmService } from '../message/confirm.service';
import { AskingLine } from './asking-line.service';

const params = { repairId: 3, item: { id: 5, orderId: 6 } };
const gone = { status: 'ERROR', type: 'SYSTEM.ERROR', code: 'NOT_FOUND', message: '' };

it.each([
  ['that still waits', async () => ({ orderId: null }), false, 5],
  ['that has this order already', async () => ({ orderId: 7 }), false, 5],
  ['with the part that it is to replace', async () => ({ orderId: 6 }), false, 5],
  ["with a colleague's part, which is to stay", async () => ({ orderId: 8 }), false, 'none'],
  ["with a colleague's part, which is to go", async () => ({ orderId: 8 }), true, 5],
  ['that was deleted', () => Promise.reject(gone), false, undefined],
])('puts a part on the line %s', async (_, getRepairItemById, answer, expected) => {
  TestBed.configureTestingModule({
    providers: [
      ...[AskingLine, Moment],
      { provide: RepairItemService, useValue: { getRepairItemById } },
      { provide: ConfirmService, useValue: { confirm: async () => answer } },
    ],
  });
  const checked = await TestBed.inject(AskingLine).check(params, 7);
  expect(checked ? checked.item?.id : 'none').toBe(expected);
});

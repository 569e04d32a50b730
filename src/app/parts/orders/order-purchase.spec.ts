import { TestBed } from '@angular/core/testing';
import { PartsService } from '#core/clients/parts.service';
import { Moment } from '#core/moment';
import { PermissionService } from '#core/permission/permission.service';
import { TypedTexts } from '#core/storage/typed-texts';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import type { OrderToBuy, PartOrder } from '#model/part-order';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { DialogService } from '#shared/dialog/dialog.service';
import { ConfirmService } from '#shared/message/confirm.service';
import { MessageModalService } from '#shared/message/message-modal.service';
import { AskingLine } from '#shared/parts/asking-line.service';
import type { PurchaseStep } from './dialogs/purchase-modal.component';
import { OrderGroup } from './order-group';
import { OrderPricing } from './order-pricing';
import { OrderPurchase } from './order-purchase';
import { OrderStore } from './order-store';
import { OrderUses } from './order-uses';
import { PartDetails } from './part-details';

const order = (id: number, code?: string, more: Partial<PartOrder> = {}) =>
  ({
    ...{ id, status: 'suggested', supplier: 'NAPA', supplierCode: 'NAPA-1', partNumber: `P${id}`, manufacturer: 'M' },
    ...{ qty: 1, priceUnit: 10, extStatus: code ? JSON.stringify({ code, description: `${code} ${id}` }) : null },
    ...more,
  }) as PartOrder;

const parts = {
  callOrderSave: vi.fn(async (changes: Partial<PartOrder>) => changes),
  callOrderList: vi.fn(async () => [
    ...[order(1), order(2)],
    order(3, undefined, { customers: [{ name: 'Quinn', hasApproved: true }] }),
    // Its customer may still say no.
    order(4, undefined, { customers: [{ name: 'Ash', hasApproved: false }] }),
    // The car has left without it.
    order(5, undefined, { customers: [{ name: 'Lee', hasApproved: true, isFinished: true }] }),
  ]),
  callRepairById: vi.fn(async () => []),
  // What it said before has been confirmed.
  prepareOrder: vi.fn(async (sent: OrderToBuy): Promise<PartOrder> => ({ ...sent, extStatus: null })),
  purchaseNapa: vi.fn<PartsService['purchaseNapa']>(),
  callShopSupplier: vi.fn(async () => [{ id: 7, supplierId: 'VALLEY_NEXP', status: 'on' }]),
  getNexPart: vi.fn(async () => undefined),
};
const steps: PurchaseStep[] = [];
const dialogs = { open: vi.fn() };
const messages = { info: vi.fn(), warning: vi.fn() };
const confirm = vi.fn(async () => true);

beforeEach(async () => {
  vi.clearAllMocks();
  sessionStorage.clear();
  steps.length = 0;
  dialogs.open.mockImplementation(async (_, { inputs }) => steps.push(inputs.dataPurchase as PurchaseStep) > 0);
  TestBed.configureTestingModule({
    providers: [
      ...[
        AskingLine,
        Moment,
        MoneyDisplayPipe,
        OrderPricing,
        OrderStore,
        PartDetails,
        OrderUses,
        OrderGroup,
        OrderPurchase,
      ],
      { provide: PartsService, useValue: parts },
      { provide: DialogService, useValue: dialogs },
      { provide: MessageModalService, useValue: messages },
      { provide: ConfirmService, useValue: { confirm } },
      { provide: PermissionService, useValue: { canUpdate: () => true } },
    ],
  });
  await TestBed.inject(OrderStore).record.show(order(1));
  const group = TestBed.inject(OrderGroup);
  await vi.waitUntil(() => group.rows().length === 4);
});

const idsOf = (call: number) => parts.purchaseNapa.mock.calls[call][0].map(({ id }) => id);

it('asks about each change, tells each refusal, and then buys what is left', async () => {
  parts.purchaseNapa
    .mockResolvedValueOnce([order(1, 'UPDATE'), order(2, 'UPDATE'), order(3, 'CANCEL')])
    .mockImplementationOnce(async ([own]) => [{ ...own, ...order(1, 'OK', { status: 'paid' }) }]);
  vi.spyOn(TestBed.inject(TranslateService), 'translateRef').mockReturnValue('{{count}} … {{total}}');
  const purchase = TestBed.inject(OrderPurchase);
  const [isBought, second] = await Promise.all([purchase.buy(), purchase.buy()]);
  expect([isBought, second]).toEqual([true, false]);
  // Of all three, though the button stands on the page of one.
  expect(confirm).toHaveBeenCalledExactlyOnceWith(expect.anything(), '3 … $30.00', expect.anything());
  expect(steps.map(({ text, labelBtn }) => [text, labelBtn])).toEqual([
    ['UPDATE 1', 'Next'],
    ['UPDATE 2', null],
  ]);
  expect([idsOf(0), idsOf(1)]).toEqual([
    [1, 2, 3],
    [1, 2, 3],
  ]);
  const agreed = [parts.prepareOrder.mock.calls[1][0], parts.purchaseNapa.mock.calls[1][0][1]];
  expect(agreed.map((sent) => sent.agreed)).toEqual([order(1, 'UPDATE').extStatus, order(2, 'UPDATE').extStatus]);
  expect(messages.info.mock.calls.map(([, text]) => text as string)).toEqual([
    'CANCEL 3',
    'LBL.AUTOPART.PURCHASE_WAS_OK',
  ]);
  expect(TestBed.inject(OrderStore).form().status).toBe('paid');
});

it('buys the others that were changed, though this order is bought already', async () => {
  parts.purchaseNapa
    .mockResolvedValueOnce([order(1, 'OK', { status: 'paid', transactionGroup: '1' }), order(2, 'UPDATE')])
    .mockResolvedValueOnce([order(1, 'OK', { status: 'paid' }), order(2, 'OK', { status: 'paid' })]);
  const group = TestBed.inject(OrderGroup);
  group.include(group.rows()[2], true);
  expect(await TestBed.inject(OrderPurchase).buy()).toBe(true);
  expect(steps.map(({ text }) => text)).toEqual(['UPDATE 2']);
  expect(idsOf(1)).toEqual([1, 2, 3, 4]);
  expect(messages.info).toHaveBeenCalledOnce();
});

it('buys the others as they were left on their own pages, though nobody has saved them there', async () => {
  const leave = (qty: string) =>
    TestBed.inject(TypedTexts).keep('order 2', { draft: { id: 2, typed: { qty }, over: order(2) } });
  const tell = vi.spyOn(TestBed.inject(ToastService), 'errorPopupApi');
  leave('4x');
  expect(await TestBed.inject(OrderPurchase).buy()).toBe(false);
  expect(tell.mock.lastCall![0]!.lost!.screen).toContain('P2');
  leave('4');
  parts.purchaseNapa.mockResolvedValue([order(1, 'OK', { status: 'paid' })]);
  expect(await TestBed.inject(OrderPurchase).buy()).toBe(true);
  expect(parts.callOrderSave).toHaveBeenCalledWith(expect.objectContaining({ id: 2, qty: 4 }), expect.anything());
  expect(parts.purchaseNapa.mock.calls[0][0].map(({ id, qty }) => [id, qty])).toEqual([
    [1, 1],
    [2, 4],
    [3, 1],
  ]);
});

it('stops where the sum or a change is declined, and buys nothing that lacks a price or a quantity', async () => {
  parts.purchaseNapa.mockResolvedValue([order(1, 'UPDATE'), order(2, 'UPDATE')]);
  dialogs.open.mockResolvedValueOnce(false);
  confirm.mockResolvedValueOnce(false);
  const purchase = TestBed.inject(OrderPurchase);
  expect(await purchase.buy()).toBe(false);
  expect(parts.purchaseNapa).not.toHaveBeenCalled();
  expect(await purchase.buy()).toBe(false);
  expect([dialogs.open, parts.purchaseNapa].map((call) => call.mock.calls.length)).toEqual([1, 1]);
  expect(purchase.lastWord()).toBe('UPDATE 1');

  const { form, fields } = TestBed.inject(OrderStore);
  form.update((former) => ({ ...former, priceUnit: '', qty: '0' }));
  expect(await purchase.buy()).toBe(false);
  expect(messages.warning).toHaveBeenCalledOnce();
  expect(fields.qty().errors()[0].message).toBe('LBL.AUTOPART.WRONG_QUANTITY');
  expect(parts.purchaseNapa).toHaveBeenCalledOnce();
  // Nor is an emptied one saved, as that of a free part.
  const writes = parts.callOrderSave.mock.calls.length;
  form.update((former) => ({ ...former, qty: '' }));
  expect(await TestBed.inject(OrderStore).save()).toBeUndefined();
  expect(parts.callOrderSave.mock.calls.slice(writes).map(([sent]) => 'qty' in sent)).not.toContain(true);
});

it('buys the number that stands there, whatever the supplier has offered', async () => {
  const extTransaction = JSON.stringify({ provider: 'NAPA', partId: '77', partNumber: 'OFFERED' });
  await TestBed.inject(OrderStore).record.show(order(1, undefined, { extTransaction }));
  parts.purchaseNapa.mockResolvedValue([order(1, 'OK', { status: 'paid' })]);
  expect(await TestBed.inject(OrderPurchase).buy()).toBe(true);
  const [{ partNumber, extTransaction: sent }] = parts.purchaseNapa.mock.lastCall![0];
  expect([partNumber, JSON.parse(sent!)]).toEqual(['P1', { provider: 'NAPA', partId: null, partNumber: 'P1' }]);
});

it('shows first what a colleague has changed, and buys that the next time', async () => {
  const theirs = { ...order(1, undefined, { qty: 4 }), extStatus: null };
  parts.prepareOrder.mockResolvedValueOnce(theirs).mockResolvedValueOnce(theirs);
  parts.purchaseNapa.mockResolvedValue([order(1, 'OK', { status: 'paid', qty: 4 })]);
  const purchase = TestBed.inject(OrderPurchase);
  expect([await purchase.buy(), TestBed.inject(OrderStore).form().qty]).toEqual([false, '4']);
  expect(parts.purchaseNapa).not.toHaveBeenCalled();
  expect(await purchase.buy()).toBe(true);
});

it.each([
  ['VALLEY_NEXP', true],
  ['OTHER_NEXP', false],
])('opens the catalog of %s for a shop with an account there', async (supplierCode, isOpened) => {
  const { record } = TestBed.inject(OrderStore);
  await record.show(order(1, undefined, { supplier: 'By its name', supplierCode }));
  expect(await TestBed.inject(OrderPurchase).openCatalog()).toBe(isOpened);
  const asked = { shopSupplierCode: 'VALLEY_NEXP', shopSupplierId: 7, description: 'Part Number: P1', orderId: 1 };
  expect(parts.getNexPart.mock.calls).toEqual(isOpened ? [[asked]] : []);
});

import { inject, Injectable } from '@angular/core';
import { type OrderToSave, PartsService } from '#core/clients/parts.service';
import { RepairService } from '#core/clients/repair.service';
import { PermissionService } from '#core/permission/permission.service';
import { now } from '#core/server-time';
import type { PartParams, SelectInventoryPart } from '#core/storage/records';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { roundCents } from '#model/money';
import { isCanceled, isUnbought, type PartOrder } from '#model/part-order';
import { AppSection } from '#model/worker';
import { injectPartSearch } from '#shared/parts/found-search';
import { isForRepair, searchAgainForOrder } from '#shared/parts/part-search';
import { OrderPricing } from './order-pricing';
import { OrderStore } from './order-store';
import { PartDetails } from './part-details';
import { fieldsOf, formOf, newOrder, type OrderForm } from './rules/order-form';
import { afterEdit, amountsOf, count, priced } from './rules/order-prices';
import { fromLine, fromOffer, fromStock, type TakenPart, transactionOf } from './rules/taken-part';

const HOUR = 3_600_000;

/** Brings the order that the address names onto the screen, or a new one, with what another screen has chosen for it. */
@Injectable()
export class OrderOpening {
  private readonly parts = inject(PartsService);
  private readonly repairs = inject(RepairService);
  private readonly storage = inject(LocalStorageService);
  private readonly store = inject(OrderStore);
  private readonly pricing = inject(OrderPricing);
  private readonly details = inject(PartDetails);
  private readonly permissions = inject(PermissionService);
  private readonly toast = inject(ToastService);
  private readonly task = injectTask();

  /** Chosen elsewhere for a new order; when it can't be opened, another try still has them. */
  private stocked = this.storage.getSelectInventoryPart();
  private scanned = this.storage.getSelectBarcodePart();

  constructor() {
    injectPartSearch();
  }

  /**
   * False when it couldn't be loaded, null when it is gone. An order that there is already, under another address, is
   * answered by its id.
   */
  async open(id: number | null): Promise<boolean | number | null> {
    const params = this.storage.getPartParams();
    const isChosen = (!!params?.selectPart || !!params?.isByHand) && isForRepair(params);
    // A choice for a line is for its own order alone, whatever else is opened meanwhile.
    const line = isChosen && (!id || id === params.orderId) ? params : null;
    const begun = this.store.begin(id, line);
    if (begun) {
      // The line may have been searched for anew since.
      if (line) this.storage.setPartParams({ ...line, orderId: begun });
      return begun;
    }
    const opened = await this.task.run(async () => {
      if (id && !this.permissions.canRead(AppSection.ORDER_AND_INVENTORY)) return false;
      // The search of a former repair may still lie there: its customer has nothing to do with any other order.
      // An order can be read without them.
      const suppliers = this.parts.callSupplierAll().catch(() => []);
      const stored = id ? this.parts.callOrderById(id) : null;
      const [found, order] = await Promise.all([suppliers, stored, this.pricing.load(line?.ownerId)]);
      this.store.suppliers.set(found);
      if (order) return this.openStored(order, params);
      if (id) this.store.forget(id);
      return id ? null : this.openNew(params);
    });
    if (opened === true) this.details.look();
    return opened === undefined ? false : opened;
  }

  private async openStored(order: PartOrder, params: PartParams | null): Promise<boolean> {
    await this.store.record.show(order);
    await this.usePrices(order);
    this.store.resume();
    const chosen = this.storage.getOrderSelectPart();
    if (!chosen || !params?.selectPart || params.orderId !== order.id) return true;
    const { qty, ...part } = await this.takeOffer(params, chosen.vehicleVin);
    this.storage.removeOrderSelectPart();
    this.storage.setPartParams(searchAgainForOrder(params));
    if (!isUnbought(order)) {
      // A colleague has bought it elsewhere during the search.
      this.toast.warningToast('', 'RECORD.ERROR.CHANGED_MEANWHILE');
      return true;
    }
    // As many as were wanted, unless the supplier sells no fewer.
    const wanted = Math.max(Number(qty ?? 1), order.qty ?? 0);
    await this.take({ ...part, ...(qty && { qty: String(wanted) }) });
    await this.store.save();
    return true;
  }

  private async usePrices({ pricecalcId, supplierCode }: Pick<PartOrder, 'pricecalcId' | 'supplierCode'>) {
    // Its own may be deleted by now.
    await this.pricing.use(this.pricing.named(pricecalcId)?.id ?? this.pricing.usualFor(supplierCode));
  }

  private async openNew(params: PartParams | null): Promise<boolean | number> {
    // A repair has its own car.
    const vin = isForRepair(params) ? null : this.storage.getOrderSelectPart()?.vehicleVin;
    const { stocked, scanned } = this;
    this.storage.removeSelectInventoryPart();
    this.storage.removeSelectBarcodePart();
    const copied = stocked?.reorderId && (await this.parts.callOrderById(stocked.reorderId));
    if (copied) return (await this.copy(await this.asTyped(copied, stocked))) ?? false;
    const [numbers, taken] = await Promise.all([
      this.numbers(),
      stocked || scanned
        ? fromStock((stocked ?? scanned)!)
        : params?.selectPart
          ? this.takeOffer(params, vin)
          : this.store.params()?.isByHand
            ? fromLine(params!)
            : undefined,
    ]);
    if (stocked || scanned) this.store.params.set(null);
    const pricecalcId = this.pricing.usualFor(null);
    await this.pricing.use(pricecalcId);
    await this.store.record.show(null);
    this.store.record.form.load({ ...newOrder, ...numbers, pricecalcId });
    if (taken) await this.take(taken);
    this.stocked = this.scanned = null;
    // Nobody else is to get this part.
    if (taken && params?.selectPart && !isForRepair(params)) {
      this.storage.removeOrderSelectPart();
      this.storage.setPartParams(searchAgainForOrder(params));
    }
    this.store.resume(!!taken && !this.store.params());
    return true;
  }

  /** As many, and at the price, as was typed beside the stock; whole containers of what is sold by them. */
  private async asTyped(last: PartOrder, { qty, priceCost, priceList }: SelectInventoryPart): Promise<PartOrder> {
    const order = this.pricing.forEverybody(last);
    await this.usePrices(order);
    const former = formOf(order);
    const size = order.type === 'C' ? Number(former.containerSize) : 1;
    const containers = Math.ceil((qty || count(former.qty)) / size);
    const typed = {
      ...former,
      ...(order.type === 'C'
        ? { qty: String(containers * size), qtyContainer: String(containers) }
        : { qty: String(qty || former.qty) }),
      ...(priceCost &&
        priceCost !== order.priceCost && {
          priceUnit: String(priceCost),
          containerPrice: String(roundCents(priceCost * size)),
        }),
    };
    const form = afterEdit(former, typed, this.store.sellPrice);
    return { ...order, ...fieldsOf(form), priceCost: amountsOf(form).cost, ...(priceList !== null && { priceList }) };
  }

  /** Ordered once more; gives the id of the new order. The lines that waited for a canceled one wait for it. */
  async copy(order: PartOrder): Promise<number | undefined> {
    const insteadOf = isCanceled(order) ? order.id : null;
    const numbers = await this.numbers();
    const priced = insteadOf ? order : this.pricing.forEverybody(order);
    const copy = { ...priced, ...numbers, transactionDate: numbers.transactionDate!, id: null, timeDone: null };
    const proposed: OrderToSave['proposed'] = ['poNumber', 'trackingNumber'];
    return (await this.parts.callOrderSave({ ...copy, status: 'suggested', insteadOf, proposed }, {}))?.id ?? undefined;
  }

  /** The next ones of the shop, and when a part is usually there. */
  async numbers(): Promise<Pick<OrderForm, 'poNumber' | 'trackingNumber' | 'transactionDate' | 'timeExpected'>> {
    const [[order], [tracking], steps] = await Promise.all([
      this.parts.callConfigByAppArea('LAST_ORDER_NUMBER').then((found) => found ?? []),
      this.parts.callConfigByAppArea('LAST_TRACKING_NUMBER').then((found) => found ?? []),
      this.repairs.getWorkflowConfig(),
    ]);
    const hours = steps.find(({ stepName }) => stepName === 'PART_DELIVERY')?.timeExpected;
    const transactionDate = now();
    return {
      poNumber: this.parts.getNextId(order?.paramValue),
      trackingNumber: this.parts.getNextId(tracking?.paramValue),
      transactionDate,
      timeExpected: hours ? transactionDate + hours * HOUR : null,
    };
  }

  /** At the price that the results have shown, unless the customer has agreed to another. */
  private async take(part: TakenPart): Promise<void> {
    const { supplier = '', supplierCode = '', extTransaction = '' } = part;
    this.store.offered = { supplier, supplierCode, extTransaction };
    const { value } = this.store.record.form;
    const pricecalcId = this.pricing.usualFor(supplierCode, this.pricing.customers()?.id ?? value().pricecalcId);
    await this.pricing.use(pricecalcId);
    const priceList = part.priceList ?? this.store.agreedPrice();
    value.update((form) => ({
      ...priced({ ...form, ...part, pricecalcId }, this.store.sellPrice),
      ...(priceList && { priceList: String(priceList) }),
    }));
  }

  /** What the catalogue doesn't know about it is kept with the order. */
  private async takeOffer(params: PartParams, vin?: string | null): Promise<TakenPart> {
    const { selectPart, spec } = params;
    const isNapa = !!selectPart!.supplierId?.includes('NAPA');
    const stores = isNapa ? await this.parts.callNearestShops('NAPA').catch(() => []) : [];
    const part = { ...fromOffer(selectPart!, stores), extTransaction: transactionOf(params, vin) };
    const known = await this.details.find({ partNumber: part.partNumber!, manufacturer: part.manufacturer! });
    const own = spec && {
      extSpecification: spec.spec ?? '',
      extImage: JSON.stringify(spec.linkImage ?? []),
      extWebpage: JSON.stringify(spec.linkPage ?? []),
    };
    if (known) return { ...part, description: known.data.description || part.description };
    // What only the channel knows, it also knows how to ship.
    const isShipped = [selectPart!.provider, selectPart!.supplierChannel].includes('PARTSTECH');
    const shipped = isShipped && (await this.parts.shippingPt(fieldsOf({ ...newOrder, ...part }) as PartOrder));
    return { ...part, ...own, ...(shipped && { priceShipping: String(shipped.priceShipping ?? 0) }) };
  }
}

import { computed, inject, Injectable, signal } from '@angular/core';
import { Router } from '@angular/router';
import { PartsService } from '#core/clients/parts.service';
import { RepairItemService } from '#core/clients/repair-item.service';
import { RepairService } from '#core/clients/repair.service';
import { newRequestId } from '#core/http/request-id';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TypedTexts } from '#core/storage/typed-texts';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { isUnbought } from '#model/part-order';
import type { ChangedItem, Repair, RepairItem } from '#model/repair';
import { STOCK_VEHICLE_ID } from '#model/vehicle';
import { AskingLine } from '#shared/parts/asking-line.service';
import { searchAgainForRepair, searchForOtherPart } from '#shared/parts/part-search';
import { partAddress } from '../pages/part-address';
import { OrderStore } from './order-store';
import { repairLine } from './rules/repair-line';

/** What left the stock without a repair is kept as one without a car. */
export const onCars = (repairs: Repair[] | null) => (repairs ?? []).filter((one) => one.vehicleId !== STOCK_VEHICLE_ID);

/** The repairs that the order went into, and its way into the line that asked for it. */
@Injectable()
export class OrderUses {
  private readonly parts = inject(PartsService);
  private readonly repairs = inject(RepairService);
  private readonly items = inject(RepairItemService);
  private readonly store = inject(OrderStore);
  private readonly storage = inject(LocalStorageService);
  private readonly texts = inject(TypedTexts);
  private readonly asking = inject(AskingLine);
  private readonly router = inject(Router);
  private readonly toast = inject(ToastService);
  private readonly task = injectTask();

  readonly loading = this.task.loading;
  private readonly using = injectRead({
    params: () => this.store.stored()?.id,
    load: (id) => this.parts.callRepairById(id),
    initial: null,
  });
  readonly found = computed(() => onCars(this.using.value()));
  /** As far as is known. */
  readonly isUnused = computed(() => !!this.using.value() && !this.found().length);

  /** So many more the line wants than its supplier has, also after a reload. */
  get missing(): number {
    return this.texts.read<number>(this.missingKey) ?? 0;
  }
  set missing(count: number) {
    this.texts.keep(this.missingKey, count || null);
  }
  private get missingKey(): string {
    return `missing of order ${this.store.stored()?.id}`;
  }
  /** From then on the line follows its order by itself. */
  readonly isInLine = signal(false);

  /** The one repair, or all that took such a part. */
  open(): Promise<boolean> {
    const [{ id }, ...others] = this.found();
    const { partNumber, manufacturer } = this.store.form();
    const path = others.length
      ? ['/main/repairHistory', ...partAddress(partNumber, manufacturer)]
      : ['/main/repair', id];
    return this.router.navigate(path);
  }

  /** False where the line has got another part meanwhile, which is to stay there. */
  async isWanted(): Promise<boolean> {
    const params = this.store.params();
    if (!params || this.isInLine()) return true;
    const checked = await this.asking.check(params, this.store.stored()?.id);
    if (checked) this.store.params.set(checked);
    return !!checked;
  }

  /** Where the boxes hold fewer than are `wanted`, the rest gets a line of its own as soon as there is this one. */
  private async add(line: Partial<RepairItem>, wanted: number, request: string): Promise<ChangedItem> {
    const isShort = this.store.form().type === 'C' && wanted > Number(line.qty);
    if (!isShort) return this.items.addRepairItem(line, { id: request });
    const added = await this.items.addRepairItem({ ...line, orderId: null, qty: wanted }, { id: request });
    const { orderId, workPrice, qty } = line;
    return this.items.update({ id: added.id, orderId, workPrice, qty }, { seen: added });
  }

  /** The line that asked for the part gets it once, also when this is tried again after a reload. */
  async putIntoLine(isSearchedOn = false): Promise<boolean> {
    const params = this.store.params()!;
    const order = this.store.stored()!;
    const key = `line of order ${order.id}`;
    const request = this.texts.read<string>(key) ?? newRequestId();
    this.texts.keep(key, request);
    const written = await this.task.run(async () => {
      const line = repairLine(params, order);
      const answer: ChangedItem = await (line.id
        ? this.asking.fill(params, { ...line, id: line.id }, !!order.isPriceTyped, request)
        : this.add(line, params.item?.qty ?? 0, request));
      // For what was approved, or comes in boxes, the server sees to that.
      const isShort = this.missing && answer.status === 'SG' && order.type !== 'C';
      const { id, qty } = answer;
      const whole = isShort ? await this.items.update({ id, qty: qty! + this.missing }, { seen: answer }) : answer;
      await this.repairs.recalculateRepair(params.repairId!);
      return whole;
    });
    if (!written) return false;
    this.texts.keep(key, null);
    this.missing = 0;
    this.store.settle();
    // Whoever goes back for another part doesn't want this one; what was bought stays.
    const isReplaced = !isSearchedOn && isUnbought(order);
    const { rest } = written;
    const next = rest?.line ?? (isReplaced && written);
    this.storage.setPartParams(next ? searchForOtherPart(params, next) : searchAgainForRepair(params));
    if (rest) this.toast.infoPopup('LBL.PURCHASE.REST_WAITS', `#${rest.orderNumber}`);
    else if (params.item?.id && written.qty !== (params.item.qty ?? 1))
      this.toast.infoPopup('LBL.PURCHASE.LINE_QUANTITY', String(written.qty));
    this.isInLine.set(true);
    return true;
  }
}

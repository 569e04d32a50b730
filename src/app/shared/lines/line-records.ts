import { inject, Injectable, type Signal, signal, type WritableSignal } from '@angular/core';
import { InspectionService } from '#core/clients/inspection.service';
import { PartsService } from '#core/clients/parts.service';
import { RepairService } from '#core/clients/repair.service';
import { toApiError } from '#core/http/api-error';
import { ToastService } from '#core/toast/toast.service';
import type { DiagnosticType } from '#model/diagnostic';
import type { PartOrder } from '#model/part-order';
import type { RepairItem } from '#model/repair';
import { RepairStore } from '#shared/repair/repair-store';
import { LineOrders } from './line-orders';

/** What stands behind a line, as far as it is known. */
export interface LineRecord {
  order?: PartOrder | null;
  isInspectionFinished?: boolean;
  diagnosticType?: DiagnosticType | null;
}

const nothing = signal<LineRecord>({});

/** The orders, inspections and readings of the lines on the screen. */
@Injectable()
export class LineRecords {
  private readonly repair = inject(RepairStore);
  private readonly orders = inject(RepairService);
  private readonly parts = inject(PartsService);
  private readonly inspections = inject(InspectionService);
  private readonly lineOrders = inject(LineOrders);
  private readonly toast = inject(ToastService);
  private readonly known = new Map<string, WritableSignal<LineRecord>>();
  /** One after the other: the page has more urgent things to ask for. */
  private last: Promise<unknown> = Promise.resolve();
  private isFailureTold = false;

  of(item: RepairItem): Signal<LineRecord> {
    const hasRecord = item.type === 'P' ? item.orderId : item.type === 'LD' || item.type === 'OD';
    if (!hasRecord || this.repair.isReadOnly()) return nothing;
    const key = `${item.id}/${item.orderId ?? ''}`;
    let record = this.known.get(key);
    if (!record) {
      record = signal<LineRecord>({});
      this.known.set(key, record);
      this.last = this.last.then(() => this.read(item, record!));
    }
    return record;
  }

  private async read(item: RepairItem, record: WritableSignal<LineRecord>): Promise<void> {
    try {
      record.set(await this.load(item));
    } catch (failure) {
      if (!this.isFailureTold) this.toast.errorPopupApi(toApiError(failure));
      this.isFailureTold = true;
    }
  }

  private async load({ id, type, orderId }: RepairItem): Promise<LineRecord> {
    if (type === 'P') return { order: await this.parts.callOrderById(orderId!) };
    if (type === 'LD') return { isInspectionFinished: await this.inspections.checkInspectionFinished(id) };
    return { diagnosticType: (await this.orders.findDiagnosticByRepairItem(id))?.type };
  }

  /** The order of a part goes along with its line. */
  async follow(item: RepairItem): Promise<void> {
    const order = await this.lineOrders.follow(item);
    if (order) this.known.get(`${item.id}/${item.orderId}`)?.set({ order });
  }
}

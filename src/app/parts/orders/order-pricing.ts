import { computed, inject, Injectable, signal } from '@angular/core';
import { listPrice } from '#core/clients/list-price';
import { OwnerService } from '#core/clients/owner.service';
import { PriceCalcMatrixService } from '#core/clients/price-calc-matrix.service';
import { PriceCalcService } from '#core/clients/price-calc.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { type PriceCalc, type PriceCalcMatrix, usualCalc } from '#model/price-calc';

/** The shop's ways from a part's cost to its price, and that of the customer whom the part is for. */
@Injectable()
export class OrderPricing {
  private readonly calcs = inject(PriceCalcService);
  private readonly matrices = inject(PriceCalcMatrixService);
  private readonly owners = inject(OwnerService);
  private readonly storage = inject(LocalStorageService);
  private readonly task = injectTask();

  private readonly all = signal<PriceCalc[]>([]);
  readonly choices = computed(() =>
    this.all()
      .filter(({ relatedTo }) => relatedTo !== 'C')
      .sort((one, other) => one.id - other.id),
  );
  /** Of the order's own calculation. */
  readonly ranges = signal<PriceCalcMatrix[]>([]);
  private readonly customerRanges = signal<PriceCalcMatrix[] | null>(null);
  private latest = 0;

  /** Without them everything is sold at cost. */
  async load(ownerId: number | null | undefined): Promise<void> {
    const shopId = this.storage.getShopId();
    const [calcs, connection] = await Promise.all([
      this.task.run(() => this.calcs.priceCalcsByShopId(shopId)),
      ownerId ? this.owners.getConnectionCheck(ownerId).catch(() => undefined) : undefined,
    ]);
    this.all.set(calcs ?? []);
    const own = this.all().find(({ id, relatedTo }) => relatedTo === 'C' && id === connection?.pricecalcId);
    this.customerRanges.set(own ? ((await this.rangesOf(own.id)) ?? null) : null);
  }

  usualFor(supplierCode: string | null | undefined): number | null {
    return usualCalc(this.all(), supplierCode)?.id ?? null;
  }

  /** False when its ranges can't be had, or another one was chosen meanwhile. */
  async use(id: number | null): Promise<boolean> {
    const number = ++this.latest;
    const ranges = id ? await this.rangesOf(id) : [];
    if (!ranges || number !== this.latest) return false;
    this.ranges.set(ranges);
    return true;
  }

  /** Null for a customer without prices of their own. */
  customerPrice(cost: number): number | null {
    const ranges = this.customerRanges();
    return ranges && listPrice(ranges, cost);
  }

  private rangesOf(id: number): Promise<PriceCalcMatrix[] | undefined> {
    return this.task.run(() => this.matrices.priceCalcsMatrixByPriceCalc(id));
  }
}

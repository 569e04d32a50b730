import { Component, computed, inject, input, output, signal } from '@angular/core';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { readNumber } from '#model/numbers';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { ResultPart, SupplierOffer } from './offers';
import { PartPictureComponent } from './part-picture.component';
import { ALL } from './results-store';

export interface ChosenPart {
  part: ResultPart;
  /** Null for a part in stock. */
  supplier: SupplierOffer | null;
}

/** One way to get the part. */
interface Line {
  offer: SupplierOffer | null;
  isLoaded: boolean;
  isAvailable: boolean;
  priceCost: number | null;
  priceList: number | null;
  qtyCurrent: number;
  qtyMin: number;
  /** More than that can't be taken. */
  most: number;
}

/** A part, and a row for each way to get it. */
@Component({
  selector: 'tbody[kvx-result-line]',
  imports: [
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    MoneyDisplayPipe,
    PartPictureComponent,
    PopoverDirective,
    SteadyTextDirective,
    TranslatePipe,
  ],
  templateUrl: './result-line.component.html',
  styleUrl: './result-line.component.scss',
})
export class ResultLineComponent {
  readonly part = input.required<ResultPart>();
  readonly selectedLocationId = input(ALL);
  readonly isStock = input(false);
  readonly isQuota = input(false);
  /** The stock can also be looked through for no repair. */
  readonly canBeChosen = input(true);
  /** Something is being written: one choice at a time. */
  readonly isBusy = input(false);
  readonly selectPart = output<ChosenPart>();

  protected readonly currency = inject(LocalStorageService).getCurrency() ?? '$';
  /** Suppliers sell in dollars. A code keeps its distance from the figures. */
  protected readonly sign = computed(() => (this.isStock() ? this.currency.replace(/\w$/, '$&\u00a0') : '$'));
  protected readonly isNapa = computed(() => this.selectedLocationId().includes('NAPA'));
  /** Texts typed, by the row. */
  private readonly typed = signal<Record<number, string>>({});

  protected readonly lines = computed((): Line[] => (this.isStock() ? [this.stockLine()] : this.offerLines()));

  private stockLine(): Line {
    const { orders, qtyCurrent, qtyMin } = this.part();
    const { priceCost = null, priceList = null } = orders?.[0] ?? {};
    const most = orders?.length ? (qtyCurrent ?? 0) : 0;
    const figures = { priceCost, priceList, qtyCurrent: qtyCurrent ?? 0, qtyMin, most };
    return { offer: null, isLoaded: !!orders, isAvailable: true, ...figures };
  }

  private offerLines(): Line[] {
    const id = this.selectedLocationId();
    return this.part()
      .shopSuppliers.filter(({ locationId }) => id === ALL || locationId === id)
      .map((offer) => {
        const { loaded, isAvailability, priceCost, priceList, qtyCurrent, qtyMin } = offer;
        const hasPrice = isAvailability && priceCost;
        return {
          offer,
          isLoaded: !!loaded,
          isAvailable: isAvailability,
          priceCost: hasPrice ? priceCost : null,
          priceList: hasPrice ? priceList : null,
          qtyCurrent,
          qtyMin,
          most: Infinity,
        };
      });
  }

  /** Numbers and makers that nobody knows are made up. */
  protected known(name: string | null): string {
    return name?.includes('UNKNOWN') ? '' : (name ?? '');
  }

  protected textOf(line: Line, row: number): string {
    return this.typed()[row] ?? String(line.qtyMin);
  }

  protected quantityOf(line: Line, row: number): number {
    return readNumber(this.textOf(line, row)) ?? 0;
  }

  protected type(row: number, text: string): void {
    this.typed.update((typed) => ({ ...typed, [row]: text }));
  }

  protected canBeTaken(line: Line, row: number): boolean {
    const quantity = this.quantityOf(line, row);
    return line.isLoaded && line.isAvailable && quantity > 0 && quantity <= line.most;
  }

  protected choose(line: Line, row: number): void {
    const qtyMin = this.quantityOf(line, row);
    const { offer } = line;
    this.selectPart.emit({ part: { ...this.part(), qtyMin }, supplier: offer && { ...offer, qtyMin } });
  }

  /** A charge in money; letters tell where it comes from. */
  protected chargeOf({ shipping }: SupplierOffer): number | null {
    return parseFloat(String(shipping)) || null;
  }
}

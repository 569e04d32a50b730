/*
 * Runs a search over the stock and the suppliers and opens what the user picks. Each search gets a
 * SearchRun of its own in a signal, so replacing it takes the former results out of view. For a
 * repair the vehicle is fetched by id; for an order it comes from storage and can be changed in a
 * dialog, which starts a new search. A choice is written to storage before the results page is
 * opened, except for suppliers with their own catalog, where a filled basket leads straight to the
 * order.
 */
import { Component, computed, DestroyRef, effect, inject, signal, untracked, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import { PartsService } from '#core/clients/parts.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { Moment } from '#core/moment';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { PartParams, VehicleForParts } from '#core/storage/records';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { vehicleName } from '#model/names';
import type { ShopSupplier } from '#model/supplier';
import type { Vehicle } from '#model/vehicle';
import { EmptyComponent } from '#shared/controls/empty.component';
import { injectLeadTo } from '#shared/controls/lead-to';
import { ShowMoreComponent } from '#shared/controls/show-more.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { isForRepair, orderedByHand } from '#shared/parts/part-search';
import { injectHeading } from '../heading';
import { withoutSecrets } from '../sources';
import { ChannelListComponent } from './channel-list.component';
import { ChannelSummaryComponent } from './channel-summary.component';
import { NexpartOrders } from './nexpart-orders.service';
import { SearchComponent } from './search.component';
import { type SearchChannel, SearchRun } from './search-run';
import { StockRowComponent } from './stock-row.component';

/** So many suppliers are listed before the rest is asked for. */
const MAX_SUPPLIERS = 20;

/** Searches the shop's stock and all its suppliers at once, and leads to what one of them has. */
@Component({
  selector: 'kvx-lookup',
  imports: [
    ChannelListComponent,
    ChannelSummaryComponent,
    EmptyComponent,
    SearchComponent,
    ShowMoreComponent,
    StockRowComponent,
  ],
  providers: [Moment],
  templateUrl: './lookup.component.html',
  styles: `
    kvx-channel-list {
      border-bottom: 1px solid var(--line);
    }
  `,
  host: { '(keydown)': 'typeOn($event)', '(pointerdown)': 'moment.pass()' },
})
export class LookupComponent {
  private readonly parts = inject(PartsService);
  private readonly vehicles = inject(VehicleService);
  private readonly storage = inject(LocalStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly nexpart = inject(NexpartOrders);
  private readonly router = inject(Router);
  private readonly toast = inject(ToastService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly task = injectTask();
  protected readonly moment = inject(Moment);
  private readonly leadTo = injectLeadTo();
  private readonly words = viewChild.required(SearchComponent);

  /** Without a search that was handed over, one for a new order can be made. */
  protected readonly partRepairItem: PartParams = this.storage.getPartParams() ?? { isFromOrder: true };
  protected readonly repairMode = isForRepair(this.partRepairItem);
  private readonly vehicle = signal<Partial<Vehicle> | null>(null);
  protected readonly vehicleName = computed(() => vehicleName(this.vehicle()));
  readonly heading = injectHeading(this.partRepairItem, this.vehicle);
  /**
   * Fields are set up from top to bottom, and newRun() reads the parts client, the search and the
   * vehicle signal, so this has to stay below them. This first run is never started; the
   * constructor replaces it.
   */
  protected readonly run = signal(this.newRun(''));
  protected readonly maxSuppliers = signal(MAX_SUPPLIERS);
  /**
   * Called later to learn whether the moment still holds. Each search takes a new one, so keys
   * pressed during an earlier search don't count against it.
   */
  private isWaiting = this.moment.hold();

  constructor() {
    this.storage.setNexPartSynced(false);
    if (this.repairMode) {
      void this.getVehicle();
    } else {
      this.vehicle.set(storedVehicle(this.storage.getVehicleForParts()));
      this.parts.clearSearchCache();
    }
    // The keyword goes first because selectBtn() blanks the description when the stock lists
    // everything, while the keyword keeps the words that were typed. An empty keyword counts as
    // given, since "??" passes over null and undefined only.
    const { keyword, searchByDescription } = this.partRepairItem;
    this.search(keyword ?? searchByDescription ?? '');
    effect(() => {
      // Follows the current run and its first find. What leadOn() reads is untracked, or a change
      // there would set this off again.
      if (this.run().isFirstFound()) untracked(() => this.leadOn());
    });
  }

  /** Its id is enough for a search: nobody waits for it, and nobody hears when it fails. */
  private async getVehicle(): Promise<void> {
    const { vehicleId } = this.partRepairItem;
    if (vehicleId) this.vehicle.set(await this.vehicles.getVehicleById(vehicleId).catch(() => null));
  }

  private newRun(description: string): SearchRun {
    const { vehicleId, repairId, item, orderId } = this.partRepairItem;
    const purpose = { vehicleId, repairId, repairItemId: item?.id, orderId };
    // Hands over the vehicle signal itself, not its value, as getVehicle() may fill it after the
    // run was made.
    return new SearchRun(this.parts, { description, ...purpose, vehicle: this.vehicle });
  }

  protected search(keyword: string): void {
    const run = this.newRun(keyword);
    // The run is on show before it starts, so its progress can be seen from the beginning.
    this.run.set(run);
    this.isWaiting = this.moment.hold();
    this.storage.setNexPartSynced(false);
    void this.task.run(() => run.start());
  }

  /** Unless somebody types other words meanwhile, or has gone elsewhere. */
  private leadOn(): void {
    // Finds a focused element outside the search field. With the focus in that field, or nowhere,
    // it is null and the user may be led on.
    const isElsewhere = document.querySelector(':focus:not(kvx-search *)');
    if (this.isWaiting() && !isElsewhere) void this.leadTo(['tour-part-selection-select-part']);
  }

  /** Whoever began to type just as the parts were found still means the words. */
  protected typeOn({ target, key, ctrlKey, altKey, metaKey }: KeyboardEvent): void {
    // To move within the words is to change them soon.
    if (key !== 'Enter') this.moment.pass();
    // Named keys such as "Tab" or "ArrowLeft" are longer than one character. Space is left out
    // because it presses a focused button, and keys held with Ctrl, Alt or Meta are shortcuts.
    const isLetter = key.length === 1 && key !== ' ' && !ctrlKey && !altKey && !metaKey;
    if (isLetter && !(target as Element).matches('input')) this.words().typeOn();
  }

  protected showAll(): void {
    this.maxSuppliers.set(Infinity);
  }

  // What was chosen

  protected selectBtn(source: string, more: Pick<PartParams, 'supplierId' | 'supplierIds'> = {}): void {
    const keyword = this.run().question.description;
    // The stock may list all its parts when the words match none. The results then have to be
    // opened without a description, or they would come up empty.
    const isAll = source === 'INVENTORY' && this.run().srcInventory.outcome().isAll;
    // The order counts: supplierId is cleared first, so that none is left over from an earlier
    // choice, and "more" comes last so that it can set a new one.
    this.storage.setPartParams({
      ...this.partRepairItem,
      source,
      searchByDescription: isAll ? '' : keyword,
      keyword,
      vehicle: this.vehicle() as Vehicle | null,
      supplierId: undefined,
      ...more,
    });
    void this.router.navigate(['/main/partRepairItem']);
  }

  protected orderByHand(): void {
    this.storage.setPartParams(orderedByHand(this.partRepairItem, this.run().question.description));
  }

  protected selectSupplier({ channel, outcome }: SearchChannel): void {
    const { source, extra } = channel;
    const { response } = outcome();
    // One account or a list of them both end up as a flat list.
    const accounts = [extra.shopSupplier].flat();
    // A response carries the address of the supplier's own catalog and is tested first, whatever
    // the source is.
    if (response) void this.handleWhiSelect(response.url, accounts[0]);
    else if (source === 'NAPA') this.selectBtn(source, { supplierIds: accounts.map(withoutSecrets) });
    else this.selectBtn(source, { supplierId: extra.partSupplier.id });
  }

  private async handleWhiSelect(address: string, account: ShopSupplier): Promise<void> {
    const { repairId, orderId } = this.partRepairItem;
    // The user may leave this page while the catalog is open. The service is provided in root and
    // so outlives this component, which is why its state is looked at again afterwards.
    const order = await this.nexpart.fill(address, account, { repairId, orderId });
    // The basket stayed empty or didn't come over; fill() has already told the user about a
    // failure.
    if (!order) return;
    // Whoever works on something else by now stays there.
    if (this.destroyRef.destroyed) this.toast.successPopup('LBL.AUTOPART.ORDER_CREATED');
    else await this.router.navigate(['/main/order', order.id], { replaceUrl: this.repairMode });
  }

  // The car of an order

  protected async openVehicleFilter(): Promise<void> {
    const found = await this.dialogs.open<unknown, Vehicle | null>(
      () => import('./vehicle-vin.component').then((module) => module.VehicleVinComponent),
      { inputs: { vin: this.vehicle()?.vin ?? '' } },
    );
    // undefined means that nothing was chosen and all stays as it is. null is an answer too: it
    // goes on as {} and blanks the vehicle.
    if (found === undefined) return;
    const { vin = '', modelMake = '', modelName = '', modelYear = null } = found ?? {};
    this.vehicle.set({ vin, modelMake, modelName, modelYear });
    // Storage uses other field names; storedVehicle() turns them back when the page is next opened
    // for an order.
    this.storage.setVehicleForParts({
      vin,
      vehicleModelMake: modelMake,
      vehicleModelName: modelName,
      vehicleModelYear: modelYear,
    });
    this.search('');
  }
}

function storedVehicle(stored: string | null): Partial<Vehicle> | null {
  // Covers an empty string as well, on which JSON.parse would throw.
  if (!stored) return null;
  const { vin, vehicleModelMake, vehicleModelName, vehicleModelYear } = JSON.parse(stored) as VehicleForParts;
  return {
    vin,
    modelMake: vehicleModelMake ?? '',
    modelName: vehicleModelName ?? '',
    modelYear: vehicleModelYear,
  };
}

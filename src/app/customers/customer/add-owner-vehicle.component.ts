import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, DestroyRef, inject, signal, viewChild } from '@angular/core';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { OwnerService } from '#core/clients/owner.service';
import { toApiError } from '#core/http/api-error';
import { Delivery } from '#core/http/delivery';
import { Moment } from '#core/moment';
import { asMarkup } from '#core/plain-text';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import { personName, vehicleName } from '#model/names';
import { PLACEHOLDER_OWNER_ID, realPhone, type Removable } from '#model/owner';
import type { Vehicle } from '#model/vehicle';
import { EmptyComponent } from '#shared/controls/empty.component';
import { injectLeadTo } from '#shared/controls/lead-to';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { WayHere } from '#shared/leaving/back-to.directive';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { ConfirmService } from '#shared/message/confirm.service';
import { MessageModalService } from '#shared/message/message-modal.service';
import { ScreenComponent } from '#shared/screen/screen.component';
import { customersHelp } from '#shared/screen/customers-help';
import { ConfigurationChooser } from '../vehicle/configuration-chooser.service';
import { CustomerFormComponent } from './customer-form/customer-form.component';
import { isNobody } from './customer-rules';
import { CustomerStore } from './customer-store';
import type { DeleteDialogComponent } from './delete-dialog/delete-dialog.component';
import type { NewCustomer } from './hand-over';
import { NewRepair } from './new-repair.service';
import { ShopChoices } from './shop-choices';
import { VehicleFormComponent } from '../vehicle/vehicle-form/vehicle-form.component';
import { VehicleListComponent } from '../vehicle/vehicle-list/vehicle-list.component';
import { VehicleLookupComponent } from '../vehicle/vehicle-lookup/vehicle-lookup.component';
import { VehicleSearch } from '../vehicle/vehicle-search';
import { VehicleStore } from '../vehicle/vehicle-store';

/**
 * One customer with the vehicles. The address says whose: 0 a new customer, 1 nobody yet for the vehicle
 * of a quote, any other number a stored one.
 */
@Component({
  selector: 'kvx-add-owner-vehicle',
  imports: [
    CdkMenu,
    CdkMenuItem,
    CdkMenuTrigger,
    CustomerFormComponent,
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    RouterLink,
    ScreenComponent,
    VehicleFormComponent,
    VehicleListComponent,
    VehicleLookupComponent,
  ],
  providers: [ConfigurationChooser, CustomerStore, Moment, NewRepair, ShopChoices, VehicleSearch, VehicleStore],
  templateUrl: './add-owner-vehicle.component.html',
  styleUrl: './add-owner-vehicle.component.scss',
})
export class AddOwnerVehicleComponent {
  private readonly moment = inject(Moment);
  private readonly choices = inject(ShopChoices);
  protected readonly customers = inject(CustomerStore);
  protected readonly vehicles = inject(VehicleStore);
  private readonly search = inject(VehicleSearch);
  private readonly newRepair = inject(NewRepair);
  private readonly ownerService = inject(OwnerService);
  private readonly storage = inject(LocalStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly message = inject(MessageModalService);
  private readonly confirm = inject(ConfirmService);
  private readonly toast = inject(ToastService);
  private readonly translate = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly way = inject(WayHere);
  private readonly route = inject(ActivatedRoute).snapshot;
  private readonly task = injectTask();
  private readonly delivery = inject(Delivery);

  private readonly id = Number(this.route.paramMap.get('ownerId')) || 0;
  protected readonly isNew = this.id === 0;
  protected readonly isQuotaNavBar = this.id === PLACEHOLDER_OWNER_ID;
  protected readonly videoHelpButtons = customersHelp;
  /** Left by the screen before; each serves one visit. */
  private readonly quote = this.storage.getVehicleSearchData();
  protected readonly unknown = this.storage.get('unknownVehicle');
  /** The customer was created a moment ago. */
  protected readonly created = this.router.currentNavigation()?.extras.info as NewCustomer | undefined;

  /** What the address names is there; nothing can be saved or deleted before. */
  protected readonly hasLoaded = signal(false);
  protected readonly hasFailed = signal(false);
  /** A save may wait for the line for minutes, in which one works on. */
  protected readonly isBusy = computed(
    () =>
      !(this.hasLoaded() && this.delivery.isAway()) &&
      [this.task, this.customers, this.vehicles, this.search, this.newRepair].some(({ loading }) => loading()),
  );
  protected readonly vehicle = computed(() => this.vehicles.current().stored());
  protected readonly subtitle = computed(() => [vehicleName(this.vehicle()), personName(this.customers.stored())]);
  private readonly leadTo = injectLeadTo();
  private isWorking = false;
  private readonly form = viewChild.required(CustomerFormComponent);
  private readonly lookup = viewChild(VehicleLookupComponent);
  private readonly unsaved = injectUnsaved('customer', {
    isChanged: () => this.customers.isChanged() || this.vehicles.isChanged(),
    save: () => this.saveTyped(),
    isStuck: () => this.customers.record.isStuck() || this.vehicles.isStuck(),
    draft: () => ({ ...this.customers.draft(), vehicles: this.vehicles.draft() }),
    resume: (draft) => {
      this.customers.resume(draft);
      this.vehicles.resume(draft.vehicles);
    },
  });

  constructor() {
    inject(DestroyRef).onDestroy(() => {
      this.storage.remove('vehicleSearchData');
      this.storage.remove('unknownVehicle');
    });
    void this.start();
  }

  /** A second click while the first one works never creates anything twice. */
  private async once(work: () => Promise<unknown>): Promise<void> {
    if (this.isWorking) return;
    this.isWorking = true;
    this.moment.pass();
    try {
      await work();
    } finally {
      this.isWorking = false;
    }
  }

  protected async start(): Promise<void> {
    this.hasFailed.set(false);
    if (this.isNew) return this.startNew();
    const hasLoaded = this.isQuotaNavBar ? await this.startQuote() : await this.startStored();
    if (hasLoaded) this.unsaved.resume();
    this.hasLoaded.set(hasLoaded);
    this.hasFailed.set(!hasLoaded);
  }

  private async startNew(): Promise<void> {
    await this.task.run(() => this.choices.load());
    await this.startCustomer();
    this.unsaved.resume();
    this.hasLoaded.set(true);
    const { ownerPhone, vehicleVin } = this.unknown ?? {};
    const isWaiting = this.moment.hold();
    if (ownerPhone && (await this.customers.getByPhone(`+${this.customers.customer.value().ownerPhone}`))) return;
    if (vehicleVin && isWaiting()) await this.searchByVin(vehicleVin);
  }

  private async startQuote(): Promise<boolean> {
    if (!this.quote) {
      await this.router.navigate(['/main/ownerVehicles'], { replaceUrl: true });
      return false;
    }
    const [hasVehicle] = await Promise.all([
      this.vehicles.loadForQuote(this.quote),
      this.task.run(() => this.choices.load()),
    ]);
    await this.startCustomer();
    return hasVehicle;
  }

  private async startCustomer(): Promise<void> {
    const phone = Number(this.route.queryParamMap.get('phone'));
    const typed = phone ? String(phone) : (this.unknown?.ownerPhone ?? '');
    // Without a line it is read by its length alone.
    const numbers = typed ? await import('#model/phone-numbers').catch(() => undefined) : undefined;
    this.customers.startNew(numbers ? `+${numbers.wholePhone(typed, this.customers.country)}` : typed);
  }

  private async startStored(): Promise<boolean> {
    const [hasCustomer, hasVehicles] = await Promise.all([
      this.task.run(() => this.choices.load()).then(() => this.customers.load(this.id)),
      this.vehicles.load(this.id),
    ]);
    if (!hasCustomer || !hasVehicles) return false;
    this.selectFirst();
    if (this.created?.vehicle) await this.vehicles.offer(this.created.vehicle);
    return true;
  }

  /** The vehicle that the screen before has named, by its id or its place. */
  private selectFirst(): void {
    const index = Number(this.route.paramMap.get('index')) || 0;
    const wanted = Number(this.route.queryParamMap.get('vehicleSearchId')) || this.storage.getCurrentVehicleId();
    this.storage.removeCurrentVehicleId();
    const tab = this.vehicles.find(wanted) ?? this.vehicles.cars()[index];
    if (tab) this.vehicles.select(tab);
  }

  // Look-ups of the bar: a vehicle without an owner gets the customer on the screen

  protected async searchByVin(vin: string): Promise<void> {
    const vehicle = await this.search.searchByVinFnc(vin);
    if (vehicle) await this.once(() => this.createWith(vehicle));
  }

  protected async searchByPlate({ state, plate }: { state: string; plate: string }): Promise<void> {
    const vehicle = await this.search.searchByLPFnc(state, plate);
    if (vehicle) await this.once(() => this.createWith(vehicle));
  }

  /** The customer's own screen follows, also when the vehicle could not be given. */
  private async createWith(vehicle?: Partial<Vehicle>): Promise<void> {
    const owner = await this.customers.save();
    if (!owner || (vehicle?.id && (await this.vehicles.moveTo(owner.id, vehicle.id)))) return;
    await this.vehicles.openCustomer(owner.id, undefined, { vehicle: vehicle?.id ? undefined : vehicle });
  }

  // The bar at the bottom

  protected async save(): Promise<void> {
    const isUnknown = this.isNew || this.isQuotaNavBar;
    if (isUnknown && isNobody(this.customers.customer.value())) return this.form().askForSomebody();
    if (this.isNew) return this.once(() => this.createWith(this.lookup()?.typed()));
    if (this.isQuotaNavBar) return this.once(() => this.saveQuote());
    const from = document.activeElement;
    const saving = this.customers.save();
    const isWaiting = this.moment.hold();
    if (!(await saving) || !(await this.vehicles.saveAll(isWaiting))) return;
    await this.customers.tellSaved(isWaiting);
    if (this.created && isWaiting()) await this.leadTo(['owners-tour-create-repair'], from);
  }

  /** Enter in a field saves, unless it looks something up or chooses from a list. It creates nobody out of nothing. */
  protected saveFrom(event: Event): void {
    const isPlain = (event.target as HTMLElement).matches('input:not(.search > input, kvx-vehicle-input input)');
    if (isPlain && (this.customers.stored() || !isNobody(this.customers.customer.value()))) void this.save();
  }

  /**
   * Before another screen opens. A new customer, and the vehicle of a quote, are saved by their own buttons alone: one
   * who is on the way to the server gets there.
   */
  private async saveTyped(): Promise<boolean> {
    const isStored = !!this.customers.stored();
    if (isStored ? this.isQuotaNavBar : !this.customers.record.isSent()) return false;
    this.moment.rest();
    if (!isStored) return !!(await this.customers.save());
    const isSaved = await this.customers.saveChanges();
    return (await this.vehicles.keepAll()) && isSaved;
  }

  /** The vehicle gets its customer, and the client goes back to where the quote was left. */
  private async saveQuote(): Promise<void> {
    const { repairId, isMaintenance, becomesOrder } = this.quote!;
    const tab = this.vehicles.current();
    if (!this.vehicles.isComplete(tab)) return;
    const owner = await this.customers.save();
    const found = owner && (await this.vehicles.findSame(owner.id, tab));
    if (!found) return;
    const isSame = !!found.same && (await this.isSame(found.same));
    // Closed without an answer: nobody knows where the quote belongs.
    if (isSame === null) return;
    const joined = isSame ? found.same!.id : undefined;
    const isSaved = joined ? await this.vehicles.join(joined, tab) : await this.vehicles.giveTo(owner.id, tab);
    if (!isSaved || this.moment.isLeft) return;
    const vehicleId = joined ?? this.quote!.vehicleId;
    this.storage.remove('vehicleSearchData');
    this.storage.remove('quotaValue');
    if (isMaintenance) {
      await this.router.navigate(['/main/maintenance'], { queryParams: { vehicleId, repairId } });
    } else {
      const queryParams = { customer: becomesOrder ? 'orders' : 'asks' };
      await this.router.navigate(['/main/repair', repairId], { queryParams });
    }
  }

  private async isSame(vehicle: Vehicle): Promise<boolean | null> {
    if (!(await this.moment.pause())) return null;
    const car = [vehicleName(vehicle), vehicle.licensePlate].filter(Boolean).join(', ');
    const question = this.translate
      .translateRef('LBL.OWNER_VEHICLE.SAME_VEHICLE')
      .replace('{car}', () => asMarkup(car));
    return this.confirm.decide('LBL.OWNER_VEHICLE.THE_VEHICLE', question);
  }

  protected addQuote(): Promise<void> {
    const { id } = this.vehicle()!;
    return this.once(async () => (await this.unsaved.mayLeave()) && this.newRepair.addQuote(id));
  }

  protected addRepair(): Promise<void> {
    const { id } = this.vehicle()!;
    return this.once(
      async () => (await this.unsaved.mayLeave()) && this.newRepair.addRepair(id, this.choices.copyRejected()),
    );
  }

  protected async goToRepairs(): Promise<void> {
    if (!(await this.unsaved.mayLeave())) return;
    const { nameLast, phone } = this.customers.stored()!;
    const vehicle = this.vehicle()!;
    this.storage.save('repairsSearchData', {
      dataFilter: {
        startedTimeFrom: 0,
        startedTimeTo: 0,
        ownerNameLast: nameLast,
        ownerPhone: realPhone(phone),
        vehicleModelMake: vehicle.modelMake,
        vehicleModelName: vehicle.modelName,
        vehicleModelYear: String(vehicle.modelYear ?? ''),
        vehicleLicensePlate: vehicle.licensePlate,
        invoice: '',
        repairWorker: 'D',
        repairStatus: '!F',
      },
      hideFilters: false,
    });
    await this.router.navigate(['/main/repair-list']);
  }

  protected delete(): Promise<void> {
    return this.once(async () => {
      const vehicle = this.vehicle();
      const finished = await this.checkRemovable(vehicle?.id);
      if (!finished) return;
      let deleting: Promise<boolean> | undefined;
      await this.dialogs.open<DeleteDialogComponent>(
        () => import('./delete-dialog/delete-dialog.component').then((module) => module.DeleteDialogComponent),
        {
          size: vehicle ? 'modal-lg' : undefined,
          inputs: {
            onlyOwner: !vehicle,
            finished,
            deleteOwner: () => (deleting = this.deleteOwner()),
            deleteVehicle: () => this.vehicles.delete(vehicle!),
          },
        },
      );
      // Closing the dialog stops no deletion.
      if (await deleting) await this.leaveDeleted();
    });
  }

  private checkRemovable(vehicleId?: number): Promise<Removable | undefined> {
    return this.task.run(async () => {
      try {
        return await this.ownerService.checkOwnerForDelete(this.id, vehicleId);
      } catch (failure) {
        const error = toApiError(failure);
        // The sign-in has ended, which is told already.
        if (error.status === 'NONE') return undefined;
        this.message.warning('Warning', this.toast.errorText(error) || 'LBL.OWNER_VEHICLE.NOT_DELETED');
        return undefined;
      }
    });
  }

  private async deleteOwner(): Promise<boolean> {
    const isDeleted = await this.task.run(async () => {
      await this.ownerService.deleteOwner(this.id);
      return true;
    });
    return !!isDeleted;
  }

  private async leaveDeleted(): Promise<void> {
    const phone = this.customers.phone();
    if (!this.moment.isLeft) await this.way.returnTo('/main/ownerVehicles');
    const text = this.translate.translateRef('LBL.OWNER_VEHICLE.DELETED');
    this.message.info('Info', text.replace('{phone}', realPhone(phone)));
  }
}

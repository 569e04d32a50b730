/*
 * Decides what becomes of a vehicle found by VIN or plate: it opens another customer, joins the
 * one on the screen, corrects or completes a form, or is handed back to the caller. Searches from
 * a vehicle's form go through find(), which asks the server in the tab's own turn and passes the
 * result to take(). Those from the bar go through ask() and return a vehicle without an owner.
 * Both note before the request that the user waits, and drop an answer that comes after the user
 * has moved on. followVin() starts from a changed VIN instead and ends in correct(), as take()
 * may, too.
 */
import { inject, Injectable } from '@angular/core';
import { VehicleService } from '#core/clients/vehicle.service';
import { Moment } from '#core/moment';
import { asMarkup } from '#core/plain-text';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import { vehicleName } from '#model/names';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { Vehicle } from '#model/vehicle';
import { ConfirmService } from '#shared/message/confirm.service';
import { completed, fits, isFound, isSameModel, ownerIdOf, type VehicleFormValue } from './vehicle-rules';
import { VehicleStore } from './vehicle-store';
import type { VehicleTab } from './vehicle-tab';

/** Looks vehicles up by VIN or plate. One that has an owner leads to that customer. */
@Injectable()
export class VehicleSearch {
  private readonly vehicleService = inject(VehicleService);
  private readonly store = inject(VehicleStore);
  private readonly moment = inject(Moment);
  private readonly toast = inject(ToastService);
  private readonly confirmation = inject(ConfirmService);
  private readonly translate = inject(TranslateService);
  private readonly task = injectTask();
  /** Elsewhere a plate is one of the whole country. */
  private readonly isOfState = ['US', 'CA', null].includes(inject(LocalStorageService).getCountry());

  readonly loading = this.task.loading;

  // From a vehicle's form: what is found joins the customer on the screen. They tell whether there was something.

  async getByVin(tab: VehicleTab): Promise<boolean> {
    const { vin } = tab.form.value();
    // An empty VIN counts as not found, and one with other characters than capitals and digits,
    // such as "1HG-5", as invalid. For "1HG5" the result is false and the search goes on; the
    // length isn't checked here.
    const fault = !vin ? 'LBL.OWNER_VEHICLE.VIN_NOT_FOUND' : /[^A-Z0-9]/.test(vin) && 'VEHICLE.ERROR.INVALID_VIN';
    if (fault) this.store.warn(fault);
    return !fault && this.find(tab, { vin }, () => this.vehicleService.getVehicleByVin(vin));
  }

  async searchByLicensePlate(tab: VehicleTab): Promise<boolean> {
    const { licensePlate, licenseState } = tab.form.value();
    // A given state needs more than one letter. A missing one will do just where plates belong to
    // the whole country. Otherwise the search ends without a warning.
    const isPlace = licenseState ? licenseState.length > 1 : !this.isOfState;
    if (!licensePlate || !isPlace) return false;
    return this.find(tab, { licensePlate, licenseState }, () => this.findByPlate(licensePlate, licenseState));
  }

  private async find(
    tab: VehicleTab,
    asked: Partial<VehicleFormValue>,
    search: () => Promise<Vehicle[]>,
  ): Promise<boolean> {
    // Taken before the request, so that it covers the whole time the user has to wait.
    const isWaiting = this.moment.hold();
    const hasFound = await this.task.run(async () => {
      // The look-up takes its turn among the saves of this tab, so none of them can send the typed
      // VIN or plate before it is known whose it is. take() comes after the turn, because it may
      // save the same tab itself.
      const vehicles = await tab.inTurn(async () => {
        const vehicles = await search();
        // Before the next save has its turn.
        if (isFound(vehicles) && this.isOther(tab, vehicles[0])) tab.forgetSearch(asked);
        return vehicles;
      });
      // By now a foreign VIN or plate has left the form, even for a user who has moved on. An
      // empty list ends the search without a warning; the one below is for an answer that has
      // entries but no vehicle.
      if (!vehicles.length || !isWaiting()) return false;
      if (isFound(vehicles)) await this.take(tab, vehicles[0], !!asked.vin, isWaiting);
      else this.store.warn('LBL.OWNER_VEHICLE.VEHICLE_NOT_FOUND');
      return isFound(vehicles);
    });
    return !!hasFound;
  }

  private isQuote(): boolean {
    return this.store.ownerId() === PLACEHOLDER_OWNER_ID;
  }

  private isElsewhere(vehicle: Vehicle): boolean {
    // A vehicle without an owner is nowhere else. While the store has no customer yet, its owner
    // id is 0 or the placeholder, so a vehicle with a real owner counts as elsewhere.
    const ownerId = ownerIdOf(vehicle);
    return !!ownerId && ownerId !== this.store.ownerId();
  }

  /** Not the stored vehicle from whose form it was looked up. One of the same model has had its VIN corrected. */
  private isOther(tab: VehicleTab, vehicle: Vehicle): boolean {
    const stored = tab.stored();
    // In a quote the typed VIN stays in the form, whatever was found.
    if (this.isQuote()) return false;
    if (!stored) return this.isElsewhere(vehicle);
    const form = tab.form.value();
    // A stored vehicle is told by its id alone: 8 found from the form of 5 is another one, even if
    // make and model agree.
    if (vehicle.id) return vehicle.id !== stored.id;
    // The VIN matters after a search by plate: a form that has one VIN and an answer with a
    // different one are two vehicles. An empty VIN in the form says nothing against the match.
    return (!!form.vin && form.vin !== vehicle.vin) || !fits(form, vehicle, ['modelMake', 'modelName']);
  }

  /** The VIN of a stored vehicle was typed over and left: what follows from it changes, too. */
  async followVin(tab: VehicleTab): Promise<void> {
    // A function, because it is asked twice: at once, and again when the turn comes, since an
    // earlier save may have stored the new VIN by then.
    const isTypedOver = () => !!tab.stored() && !this.isQuote() && tab.form.value().vin !== tab.stored()!.vin;
    const { vin } = tab.form.value();
    if (!isTypedOver() || !/^[A-Z0-9]{17}$/.test(vin)) return;
    const vehicle = await tab.inTurn(async () => {
      // Nobody asked for this look-up, so a failure counts as nothing found and isn't reported.
      const found = isTypedOver() ? await this.vehicleService.getVehicleByVin(vin).catch(() => []) : [];
      // That another vehicle has it is told when it is saved.
      if (!isFound(found) || found[0].id) return undefined;
      if (this.isOther(tab, found[0])) tab.forgetSearch({ vin });
      return found[0];
    });
    if (vehicle) await this.correct(tab, vehicle);
  }

  /** By the VIN of another make or model somebody may have looked for another vehicle. */
  private async correct(tab: VehicleTab, vehicle: Vehicle): Promise<void> {
    // Takes a vehicle without an id. It gets the form's VIN for this comparison, so that just make
    // and model decide. A Honda Civic found for a Honda Civic is corrected at once; a Toyota Camry
    // leads to the question below.
    if (!this.isOther(tab, { ...vehicle, vin: tab.form.value().vin })) return this.store.correct(tab, vehicle);
    if (!(await this.moment.pause())) return;
    const name = asMarkup(vehicleName(vehicle));
    // The name is given by a function because replace() would read signs such as "$&" in a plain
    // string as patterns.
    const question = this.translate.translateRef('LBL.MISTAKES.VIN_OF_OTHER').replace('{{vehicle}}', () => name);
    const isSame = await this.confirmation.choose('LBL.OWNER_VEHICLE.VIN', question, {
      yes: 'LBL.MISTAKES.CORRECT_VEHICLE',
      no: 'LBL.MISTAKES.OTHER_VEHICLE',
    });
    // Without a yes or no neither branch runs, and the vehicle stays as it is.
    if (isSame) await this.store.correct(tab, vehicle, true);
    else if (isSame === false) await this.store.offer(vehicle);
  }

  private async take(tab: VehicleTab, vehicle: Vehicle, isByVin: boolean, isWaiting: () => boolean): Promise<void> {
    const { id } = vehicle;
    const ownerId = ownerIdOf(vehicle);
    // The form's own vehicle was found, so there is nothing to change.
    if (id && id === tab.stored()?.id) return;
    if (ownerId && this.isElsewhere(vehicle)) {
      // The id goes along after a search by VIN, but not after one by plate. The message appears
      // only if the navigation went through.
      if (await this.store.openCustomer(ownerId, isByVin ? id : undefined)) {
        this.toast.infoPopup(vehicleName(vehicle), 'LBL.OWNER_VEHICLE.OTHER_OWNER');
      }
    } else if (this.isQuote()) {
      // Fills gaps in the form without saving. What was added stays a change until the quote's
      // vehicle gets its customer.
      if (isSameModel(tab.form.value(), vehicle)) tab.form.value.update((form) => completed(form, vehicle));
      else this.store.warn('VEHICLE.ERROR.OTHER_MODEL');
    } else if (id) {
      // A vehicle without an owner must be given to this customer first: fetch() looks for it
      // among the customer's vehicles and wouldn't find it otherwise.
      if (!ownerId) await this.vehicleService.updateVehicle({ id, ownerId: this.store.ownerId() }, {});
      const found = await this.store.fetch(id);
      if (!found || !isWaiting()) return;
      // The vehicle has a tab of its own now, so the form for a new one is emptied and doesn't
      // keep a second copy to be saved.
      if (!tab.stored()) await tab.show(null);
      this.store.select(found);
    } else if (tab.stored() && isByVin) await this.correct(tab, vehicle);
    else if (this.isOther(tab, vehicle)) await this.store.offer(vehicle);
    else await this.store.fillIn(tab, vehicle);
  }

  // From the bar of an empty screen: gives the vehicle found if it has no owner

  async searchByVinFnc(vin: string): Promise<Vehicle | undefined> {
    if (vin.length < 17) {
      this.store.warn('LBL.OWNER_VEHICLE.VIN_NOT_FOUND');
      return undefined;
    }
    const vehicles = await this.ask(() => this.vehicleService.getVehicleByVin(vin));
    // Undefined stands for a user who has moved on or a request without a result; neither gets a
    // warning.
    if (!vehicles?.length) return undefined;
    if (!isFound(vehicles)) this.store.warn('LBL.OWNER_VEHICLE.VEHICLE_NOT_FOUND');
    return isFound(vehicles) ? this.withoutOwner(vehicles[0], vehicles[0].id) : undefined;
  }

  async searchByLPFnc(state: string, plate: string): Promise<Vehicle | undefined> {
    // A missing plate or state ends the search quietly, while a state of one letter gets a warning
    // in every country.
    if (!plate || (!state && this.isOfState)) return undefined;
    if (state.length === 1) {
      this.store.warn('VIN_BY_PLATE.ERROR.NOT_FOUND');
      return undefined;
    }
    const vehicles = await this.ask(() => this.findByPlate(plate, state));
    if (vehicles && !isFound(vehicles)) this.store.warn('LBL.OWNER_VEHICLE.PLATE_NOT_FOUND');
    return vehicles && isFound(vehicles) ? this.withoutOwner(vehicles[0]) : undefined;
  }

  /** Nothing for a user who has gone on. */
  private async ask(search: () => Promise<Vehicle[]>): Promise<Vehicle[] | undefined> {
    const isWaiting = this.moment.hold();
    const vehicles = await this.task.run(search);
    return isWaiting() ? vehicles : undefined;
  }

  private findByPlate(plate: string, state: string): Promise<Vehicle[]> {
    return this.vehicleService.getVehiclesByLicensePlate(plate.replace(' ', ''), state);
  }

  private async withoutOwner(vehicle: Vehicle, vehicleSearchId?: number): Promise<Vehicle | undefined> {
    const ownerId = ownerIdOf(vehicle);
    // Undefined tells the caller that there is nothing to take over, as the vehicle is shown with
    // its owner instead.
    if (!ownerId) return vehicle;
    await this.store.openCustomer(ownerId, vehicleSearchId);
    return undefined;
  }
}

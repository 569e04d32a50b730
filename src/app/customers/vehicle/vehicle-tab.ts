import { unchangedIn } from '#core/edited';
import { Saving, type Ways } from '#core/saving';
import type { ApiError } from '#model/api-error';
import type { Vehicle } from '#model/vehicle';
import { emptyVehicle, isUntouched, vehicleOf, type VehicleFormValue } from './vehicle-rules';

/** One vehicle of the screen, with what was typed into its form. */
export class VehicleTab extends Saving<Vehicle, VehicleFormValue> {
  /** The screen was opened without it. */
  readonly isNew = !this.stored();
  /** The name by which its engine and transmission were looked up. */
  lookedUp?: VehicleFormValue;

  constructor(ways: Ways<Vehicle, VehicleFormValue>, vehicle?: Vehicle) {
    super(ways, emptyVehicle, vehicle);
  }

  /** Typed and not on the server; a mileage alone makes no new vehicle. */
  isUnsaved(): boolean {
    return this.stored() ? this.form.isChanged() : !isUntouched(this.form.value());
  }

  /** Only the name lacks something: the others wait for it. */
  override reasonOf(field: keyof VehicleFormValue): ApiError | undefined {
    const reason = super.reasonOf(field);
    return reason?.code === 'REQUIRED_FIELDS' && !field.startsWith('model') ? undefined : reason;
  }

  /** What was typed to find another vehicle was not meant for this one; what has been typed over it since stays. */
  forgetSearch(asked: Partial<VehicleFormValue>): void {
    const stored = this.stored();
    const shown = stored ? vehicleOf(stored) : emptyVehicle;
    const fields = Object.keys(unchangedIn(this.form.value(), asked)) as (keyof VehicleFormValue)[];
    const former = Object.fromEntries(fields.map((field) => [field, shown[field]]));
    this.form.value.update((form) => ({ ...form, ...former }));
  }
}

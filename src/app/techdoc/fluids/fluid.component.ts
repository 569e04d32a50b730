/*
 * Loads the fluid groups of one car for the template. The car is named by the vehicleId in the
 * address or, without one, by the year, make, model and trim that the subject has looked up.
 * requestData() builds the request from either, and the read turns the answer into groups.
 */
import { Component, inject } from '@angular/core';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { SpecificationService } from '#core/clients/specification.service';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { FluidGroup, SpecificationVehicle } from '#model/vehicle-specification';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { VehicleBandComponent } from '#shared/vehicle-band/vehicle-band.component';
import { BackToRepairComponent } from '../back-to-repair.component';
import { techDocHelp } from '../help';
import { plainUnit, withPlainUnits } from '../plain-units';
import { injectSubject } from '../subject';

/** Which fluids a car takes, and how much of each. */
@Component({
  selector: 'kvx-fluid',
  imports: [
    BackToRepairComponent,
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    RouterLink,
    ScreenComponent,
    TranslatePipe,
    VehicleBandComponent,
  ],
  templateUrl: './fluid.component.html',
  styleUrls: ['../page.scss', './fluid.component.scss'],
})
export class FluidComponent {
  private readonly client = inject(SpecificationService);
  /**
   * A missing parameter gives Number(null), which is 0, and text gives NaN; both become null here.
   * So '42' gives 42, while '0' or 'abc' leads to the looked-up car.
   */
  protected readonly vehicleId = Number(inject(ActivatedRoute).snapshot.queryParamMap.get('vehicleId')) || null;
  protected readonly subject = injectSubject(this.vehicleId);
  protected readonly videoHelpButtons = techDocHelp;
  protected readonly plain = withPlainUnits;
  protected readonly unit = plainUnit;

  protected readonly specifications = injectRead<FluidGroup[], SpecificationVehicle | undefined>({
    params: () => this.requestData(),
    // The filtering has to be awaited first, since the groups are made from its result and not
    // from the request.
    load: async (request) =>
      this.client.transformSpecToFluidsSpec(await this.client.filterSpecificationByFluids(request)),
    initial: [],
  });

  /**
   * The id goes before the looked-up car, which is not even read when there is one.
   */
  private requestData(): SpecificationVehicle | undefined {
    const { vehicleId } = this;
    if (vehicleId) {
      // The other fields are null because the id alone names the car.
      return { vehicleId, vehicleYear: null, vehicleMake: null, vehicleModel: null, vehicleTrim: null };
    }
    const { lookedUp } = this.subject;
    // A lookedUp of null would pass through && as null; the ?? turns it into undefined, the one
    // empty value that the request type allows.
    return (
      (lookedUp && {
        vehicleYear: lookedUp.modelYear,
        vehicleMake: lookedUp.modelMake,
        vehicleModel: lookedUp.modelName,
        vehicleTrim: lookedUp.modelTrim,
      }) ??
      undefined
    );
  }
}

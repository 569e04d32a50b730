import { inject, Injectable } from '@angular/core';
import type {
  FluidGroup,
  SpecificationFilter,
  SpecificationGroup,
  SpecificationVehicle,
  VehicleBySpec,
  VehicleBySpecRequest,
  VehicleSpecification,
} from '#model/vehicle-specification';
import { HttpService } from '../http/http.service';
import { TranslateService } from '../translate/translate.service';
import { describeConfiguration, describeDifference, toFluidGroups } from './specification-texts';

/** What a vehicle model is built of, one or more configurations a system. */
@Injectable({ providedIn: 'root' })
export class SpecificationService {
  private readonly http = inject(HttpService);
  private readonly translate = inject(TranslateService);
  private readonly text = (key: string) => this.translate.translateRef(key);

  /** The server decodes make, model and trim of this request once more. */
  filterSpecification(filter: SpecificationFilter): Promise<SpecificationGroup[]> {
    const { vehicleId, vehicleYear, vehicleMake, vehicleModel, vehicleTrim, system, crossGroup } = filter;
    return this.http.ask('/specification/filter', {
      vehicleId,
      vehicleYear,
      vehicleMake: encodeURIComponent(vehicleMake ?? ''),
      vehicleModel: encodeURIComponent(vehicleModel ?? ''),
      vehicleTrim: encodeURIComponent(vehicleTrim ?? ''),
      system,
      crossGroup,
    });
  }

  filterSpecificationByFluids(filter: SpecificationVehicle): Promise<SpecificationGroup[]> {
    const { vehicleId, vehicleYear, vehicleMake, vehicleModel, vehicleTrim } = filter;
    return this.http.ask('/specification/fluids', {
      vehicleId,
      vehicleYear,
      vehicleMake,
      vehicleModel,
      vehicleTrim,
    });
  }

  /** The vehicle fields that a configuration implies. */
  getVehicleBySpec(request: VehicleBySpecRequest): Promise<VehicleBySpec> {
    return this.http.ask('/vehicle/fromSpecification', request);
  }

  getDescription(configuration?: VehicleSpecification | null): string {
    return describeConfiguration(configuration, this.text);
  }

  diffOfConf(configuration: VehicleSpecification, group: SpecificationGroup): string {
    return describeDifference(configuration, group, this.text);
  }

  transformSpecToFluidsSpec(groups: SpecificationGroup[]): FluidGroup[] {
    return toFluidGroups(groups, this.text);
  }
}

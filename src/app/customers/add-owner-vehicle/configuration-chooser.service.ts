import { effect, inject, Injectable, Injector } from '@angular/core';
import { SpecificationService } from '#core/clients/specification.service';
import { VehicleConfigService } from '#core/clients/vehicle-config.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { AppConstants } from '#core/config/app-constants';
import type { SpecificationGroup, VehicleSpecification } from '#model/vehicle-specification';
import { DialogService } from '#shared/dialog/dialog.service';
import type { VehicleTab } from './vehicle-tab';

/** Finds out the engine and the transmission of a vehicle that was just added. */
@Injectable()
export class ConfigurationChooser {
  private readonly specificationService = inject(SpecificationService);
  private readonly configService = inject(VehicleConfigService);
  private readonly vehicleService = inject(VehicleService);
  private readonly dialogs = inject(DialogService);
  private readonly injector = inject(Injector);

  /** The vehicle is saved, whatever fails here. */
  async offer(tab: VehicleTab): Promise<void> {
    const { transmissionSpeeds, transmissionType, driveType } = tab.stored()!;
    if (!AppConstants.isSpecification || (transmissionSpeeds && transmissionType && driveType)) return;
    try {
      const groups = await this.load(tab);
      for (const [only] of groups.filter((group) => group.length === 1)) await this.store(tab, only);
      for (const group of groups.filter((group) => group.length > 1)) await this.choose(tab, group);
    } catch (failure) {
      console.error(failure);
    }
  }

  private load(tab: VehicleTab): Promise<SpecificationGroup[]> {
    const { modelYear, modelMake, modelName, modelTrim } = tab.stored()!;
    return this.specificationService.filterSpecification({
      vehicleYear: modelYear ?? '',
      vehicleMake: modelMake,
      vehicleModel: modelName,
      vehicleTrim: modelTrim,
      system: ['EG', 'TN'],
      crossGroup: '',
    });
  }

  private async choose(tab: VehicleTab, group: SpecificationGroup): Promise<void> {
    const { ConfigurationDialogComponent } = await import('./configuration-dialog/configuration-dialog.component');
    await this.untilSaved(tab);
    // Holds for a user who skips the choice.
    this.store(tab, group[0]).catch((failure: unknown) => console.error(failure));
    await this.dialogs.open(() => Promise.resolve(ConfigurationDialogComponent), {
      inputs: { group, select: (configuration: VehicleSpecification) => this.store(tab, configuration) },
      size: 'modal-lg',
      disableClose: true,
    });
  }

  /** A dialog in the middle of a number would swallow the rest of it. */
  private untilSaved(tab: VehicleTab): Promise<void> {
    return new Promise((resolve) => {
      const watch = effect(
        () => {
          if (tab.form.isChanged()) return;
          watch.destroy();
          resolve();
        },
        { injector: this.injector },
      );
    });
  }

  /** The server fills in what the configuration says about the vehicle. */
  private store(tab: VehicleTab, { system, configuration }: VehicleSpecification): Promise<void> {
    return tab.inTurn(async () => {
      const { id } = tab.stored()!;
      await this.configService.createConfig({ vehicleId: id, system, configuration });
      tab.accept({ ...tab.stored(), ...(await this.vehicleService.getVehicleById(id)) });
    });
  }
}

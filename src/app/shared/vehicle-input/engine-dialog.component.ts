import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, model } from '@angular/core';
import { VehicleService } from '#core/clients/vehicle.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { EngineInput, VehicleInputModel } from '#model/vehicle';
import { IconComponent } from '../icon/icon.component';
import { TypeaheadDirective } from '../typeahead/typeahead.directive';

/** The engine of a vehicle by its configuration, cylinders and size. The result is true when it was applied. */
@Component({
  selector: 'kvx-engine-dialog',
  imports: [IconComponent, TypeaheadDirective, TranslatePipe],
  templateUrl: './engine-dialog.component.html',
  styleUrl: './engine-dialog.component.scss',
})
export class EngineDialogComponent {
  readonly vehicle = input.required<VehicleInputModel>();
  /** As typed so far. */
  readonly engine = model<EngineInput>({});
  private readonly vehicleService = inject(VehicleService);
  private readonly dialog = inject<DialogRef<boolean>>(DialogRef);

  protected readonly fields = [
    {
      name: 'configuration',
      label: 'Configuration',
      suggest: () => this.vehicleService.getEngineConfiguration(this.known()),
    },
    { name: 'cylinders', label: 'Cylinders', suggest: () => this.vehicleService.getEngineCylinders(this.known()) },
    { name: 'size', label: 'Size', suggest: () => this.vehicleService.getEngineSize(this.known()) },
  ] as const;

  showWithoutBackdrop(): void {
    this.dialog.overlayRef.backdropElement?.classList.remove('kvx-backdrop');
  }

  protected change(name: keyof EngineInput, value: string): void {
    this.engine.update((engine) => ({ ...engine, [name]: value }));
  }

  protected apply(event: Event): void {
    event.preventDefault();
    this.dialog.close(true);
  }

  private known(): VehicleInputModel {
    return { ...this.vehicle(), engineObject: this.engine() };
  }
}

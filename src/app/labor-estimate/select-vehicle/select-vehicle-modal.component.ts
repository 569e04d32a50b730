import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { type EstimateVehicle, LaborService } from '#core/clients/labor.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { SimilarVehicle } from '#model/labor';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { TypeaheadDirective } from '#shared/typeahead/typeahead.directive';

export interface OfferedVehicle extends SimilarVehicle {
  /** The customer's own. */
  isOrig?: boolean;
}

type Field = 'year' | 'model' | 'trim';

/** Asks whose times to take: the car's own, those of a similar one, or of one that is found by its name. */
@Component({
  selector: 'kvx-select-vehicle-modal',
  imports: [
    DialogFrameComponent,
    IconButtonComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    TranslatePipe,
    TypeaheadDirective,
  ],
  templateUrl: './select-vehicle-modal.component.html',
  styleUrl: './select-vehicle-modal.component.scss',
})
export class SelectVehicleModalComponent {
  /** Never empty. */
  readonly preVehicles = input.required<OfferedVehicle[]>();
  readonly currentVehicle = input<SimilarVehicle | null>();
  /** Whose times are wanted. */
  readonly vehicle = input<EstimateVehicle>();
  protected readonly dialog = inject<DialogRef<OfferedVehicle>>(DialogRef);
  private readonly labor = inject(LaborService);
  private readonly vehicles = inject(VehicleService);
  private readonly task = injectTask();
  protected readonly isLoading = this.task.loading;

  private readonly added = signal<OfferedVehicle[]>([]);
  protected readonly rows = computed(() => [...this.preVehicles(), ...this.added()]);
  protected readonly selectedId = linkedSignal(() => this.currentVehicle()?.id ?? this.preVehicles()[0].id);

  protected readonly searchFilter = linkedSignal(() => {
    const [{ year, make }] = this.preVehicles();
    return { year: String(year ?? ''), make, model: '', trim: '' };
  });
  protected readonly foundVehicles = signal<SimilarVehicle[]>([]);

  private get typed() {
    const { year, make, model, trim } = this.searchFilter();
    return { modelYear: year, modelMake: make, modelName: model, modelTrim: trim };
  }
  protected readonly years = () => this.vehicles.getYears({ ...this.typed, modelTrim: '' }, true);
  protected readonly models = () => this.vehicles.getModelNames({ ...this.typed, modelTrim: '' }, true);
  protected readonly trims = () => this.vehicles.getModelTrims(this.typed, true);

  protected type(field: Field, text: string): void {
    this.searchFilter.update((filter) => ({ ...filter, [field]: text }));
  }

  protected async newVehiclesFind(): Promise<void> {
    const found = await this.task.run(() =>
      this.labor.getVehiclesWithLabors(this.searchFilter(), this.vehicle() ?? {}),
    );
    if (found?.length) this.foundVehicles.set(found);
  }

  /** The first of them is most likely the one that was looked for. */
  protected addVehicle(): void {
    const known = new Set(this.rows().map(({ id }) => id));
    const found = this.foundVehicles();
    this.added.update((added) => [...added, ...found.filter(({ id }) => !known.has(id))]);
    this.selectedId.set(found[0].id);
  }

  protected select(id = this.selectedId()): void {
    this.dialog.close(this.rows().find((vehicle) => vehicle.id === id));
  }
}

import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Removable } from '#model/owner';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** Deletes the customer, or only one vehicle, once every kind of record that goes with it is ticked. */
@Component({
  selector: 'kvx-delete-dialog',
  imports: [DialogFrameComponent, LabelEditComponent, TranslatePipe],
  templateUrl: './delete-dialog.component.html',
  styleUrl: './delete-dialog.component.scss',
})
export class DeleteDialogComponent {
  readonly onlyOwner = input(false);
  readonly finished = input<Removable>();
  /** Each tells whether it succeeded; only then the dialog closes. */
  readonly deleteOwner = input.required<() => Promise<boolean>>();
  readonly deleteVehicle = input.required<() => Promise<boolean>>();
  private readonly dialog = inject(DialogRef);

  private readonly owner = {
    sure: 'LBL.DELETE_CUSTOMER.SURE',
    proceed: 'LBL.DELETE_CUSTOMER.PROCEED',
    button: 'LBL.OWNER_VEHICLE.DELETE_OWNER',
    checks: ['Customer', 'Appointments', 'Vehicles', 'Repairs', 'Schedules'],
    finished: computed(() => this.finished()?.owner),
    ticked: signal<string[]>([]),
    work: this.deleteOwner,
  };
  private readonly vehicle = {
    sure: 'LBL.DELETE_VEHICLE.SURE',
    proceed: 'LBL.DELETE_VEHICLE.PROCEED',
    button: 'LBL.OWNER_VEHICLE.DELETE_VEHICLE',
    checks: ['Vehicle', 'Repairs', 'Schedules'],
    finished: computed(() => this.finished()?.vehicle),
    ticked: signal<string[]>([]),
    work: this.deleteVehicle,
  };
  protected readonly parts = computed(() => (this.onlyOwner() ? [this.owner] : [this.owner, this.vehicle]));
  protected readonly isDeleting = signal(false);

  protected tick({ ticked }: typeof this.owner, name: string, isOn: boolean): void {
    ticked.update((names) => (isOn ? [...names, name] : names.filter((other) => other !== name)));
  }

  protected async delete({ work }: typeof this.owner): Promise<void> {
    this.isDeleting.set(true);
    const isDeleted = await work()();
    this.isDeleting.set(false);
    if (isDeleted) this.dialog.close();
  }

  protected decline(): void {
    this.dialog.close();
  }
}

import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import type { Column } from '#shared/list/column';
import { ListComponent } from '#shared/list/list.component';
import { type CompatibleVehicle, filterVehicles, type VehicleField, vehicleFields } from './compatible-vehicles';

type Search = Record<VehicleField, string>;

const emptySearch = Object.fromEntries(vehicleFields.map((field) => [field, ''])) as Search;

const column = (
  name: VehicleField,
  label: string,
  width: string,
  keypad?: 'numeric',
): Column<CompatibleVehicle, Search> => ({
  name,
  label: `LBL.COMPATIBILITY_DIALOG.${label}`,
  width,
  cell: (vehicle) => (name === 'trim' && vehicle.trim === 'All' ? '-' : vehicle[name]),
  opens: name === 'make',
  filter: { name, keypad },
});

/** The vehicles that a part fits, found by typing. A click shows a row in full. */
@Component({
  selector: 'kvx-spec-modal',
  imports: [DialogFrameComponent, ListComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.COMPATIBILITY_DIALOG.TITLE" icon="directions_car" iconClass="info">
      <span dialogTools class="mute">{{ part() }}</span>
      <kvx-list
        [columns]="columns"
        [phone]="phoneRow"
        [pages]="pages"
        [rows]="filteredVehicles()"
        [rowClass]="rowClass"
        [(filter)]="search"
        (clear)="search.set(emptySearch)"
        (open)="flip($event)"
      />
      <span dialogFooter class="count grow mute">
        {{ filteredVehicles().length }} {{ 'LBL.AUTOPART.OF' | translate }} {{ vehicles().length }}
        {{ 'LBL.AUTOPART.VEHICLES' | translate }}
      </span>
      <button type="button" dialogFooter class="filled" (click)="dialog.close()">
        {{ 'LBL.MAIN.CLOSE_BTN' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styleUrl: './spec-modal.component.scss',
})
export class SpecModalComponent {
  readonly vehicles = input.required<CompatibleVehicle[]>();
  /** Its number and maker. */
  readonly part = input('');
  protected readonly dialog = inject(DialogRef);

  protected readonly columns = [
    column('make', 'MAKE', '14%'),
    column('model', 'MODEL', '18%'),
    column('year', 'YEAR', '12%', 'numeric'),
    column('trim', 'TRIM', '11%'),
    column('engine_size', 'SIZE', '10%', 'numeric'),
    column('engine_type', 'TYPE', '9%'),
    column('optional', 'OPTIONAL', '18%'),
    { name: 'rest' },
  ];
  protected readonly phoneRow = `
    "make model year"
    "trim engine_size engine_type"
    "optional optional optional" / auto 1fr auto`;
  /** All of them are there. */
  protected readonly pages = {
    ...{ searching: signal(false), continuing: signal(false), failed: signal(false), hasMore: signal(false) },
    ...{ shown: signal(true), left: undefined, more: async () => {} },
  };
  protected readonly emptySearch = emptySearch;
  protected readonly search = signal(emptySearch);
  protected readonly filteredVehicles = computed(() => filterVehicles(this.vehicles(), this.search()));

  private readonly unfolded = signal<ReadonlySet<CompatibleVehicle>>(new Set());
  protected readonly rowClass = (vehicle: CompatibleVehicle) => (this.unfolded().has(vehicle) ? 'unfolded' : '');

  protected flip(vehicle: CompatibleVehicle): void {
    this.unfolded.update((rows) => {
      const others = [...rows].filter((row) => row !== vehicle);
      return new Set(rows.has(vehicle) ? others : [...others, vehicle]);
    });
  }
}

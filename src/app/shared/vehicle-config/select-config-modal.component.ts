import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { RefVehicle } from '#model/vehicle';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';

const labels = [
  'LBL.SELECT_VEHICLE_DIALOG.TRIM',
  'LBL.SELECT_VEHICLE_DIALOG.SUBMODEL',
  'LBL.SELECT_VEHICLE_DIALOG.DOORS',
  'LBL.SELECT_VEHICLE_DIALOG.DRIVE',
  'LBL.SELECT_VEHICLE_DIALOG.ENGINE',
  'LBL.SELECT_VEHICLE_DIALOG.TRANSMISSION',
];
const transmissions: Record<string, string> = {
  A: 'LBL.DOCUMENT.TRANSMISSION_A',
  C: 'LBL.DOCUMENT.TRANSMISSION_C',
  M: 'LBL.DOCUMENT.TRANSMISSION_M',
};

/** Asks which configuration of a model the car is, and answers with it. */
@Component({
  selector: 'kvx-select-config-modal',
  imports: [DialogFrameComponent, LabelEditComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame icon="list" title="LBL.SELECT_VEHICLE_DIALOG.TITLE">
      <table class="list">
        <thead>
          <tr>
            <th></th>
            @for (column of columns(); track column.label) {
              <th><kvx-label-edit [ref]="column.label" /></th>
            }
          </tr>
        </thead>
        <tbody>
          @for (row of rows(); track row.car.id) {
            @let isSelected = row.car === selectedVehicle();
            <tr [class.selected]="isSelected" (click)="selectedVehicle.set(row.car)">
              <td>
                <input
                  type="radio"
                  name="configuration"
                  [attr.aria-label]="row.texts.join(' ')"
                  [checked]="isSelected"
                  (change)="selectedVehicle.set(row.car)"
                />
              </td>
              @for (column of columns(); track column.label) {
                <td [attr.data-label]="column.label | translate">{{ row.shown[column.place] }}</td>
              }
            </tr>
          }
        </tbody>
      </table>
      <button type="button" dialogFooter class="filled" (click)="dialog.close(selectedVehicle())">
        <kvx-label-edit ref="LBL.MAIN.SELECT_BTN" />
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    tr {
      cursor: pointer;
    }
    .selected {
      background: var(--ok-c);
    }
    td {
      font-weight: 550;
    }
    @media (max-width: 700px) {
      tr {
        min-height: 44px;
        padding-left: 44px;
      }
      td:has(input) {
        position: absolute;
        top: 12px;
        left: 12px;
      }
    }
  `,
})
export class SelectConfigModalComponent {
  readonly dataConfig = input.required<RefVehicle[]>();
  protected readonly dialog = inject<DialogRef<RefVehicle>>(DialogRef);
  private readonly translate = inject(TranslateService);
  protected readonly selectedVehicle = linkedSignal(() => this.dataConfig()[0]);

  /** Each row after the first one shows only what sets it apart from that. */
  protected readonly rows = computed(() => {
    const rows = this.dataConfig().map((car) => ({ car, texts: this.textsOf(car) }));
    const [first] = rows;
    return rows.map((row) => ({
      ...row,
      shown: row.texts.map((text, place) => (row !== first && text === first.texts[place] ? '' : text)),
    }));
  });

  protected readonly columns = computed(() =>
    labels
      .map((label, place) => ({ label, place }))
      .filter(({ place }) => this.rows().some(({ texts }) => texts[place])),
  );

  /** A diesel may be as large as the gasoline engine beside it. */
  private engineOf(car: RefVehicle): string {
    const text = engineText(car);
    const isTelling = this.dataConfig().every(
      (other) => other.engineCode === car.engineCode || engineText(other) !== text,
    );
    return isTelling ? text : [text, car.engineType, car.engineCode].join(' ');
  }

  private textsOf(car: RefVehicle): string[] {
    const type = transmissions[car.transmissionType] ?? car.transmissionType;
    return [
      car.modelTrim,
      car.submodel,
      String(car.numberDoors ?? ''),
      car.driveType,
      this.engineOf(car),
      [car.transmissionSpeeds, type && this.translate.translateRef(type)].filter(Boolean).join(' '),
    ];
  }
}

const engineText = ({ engineConfiguration, engineCylinders, engineSize }: RefVehicle) =>
  [`${engineConfiguration ?? ''}${engineCylinders ?? ''}`, engineSize && `${engineSize}L`].filter(Boolean).join(' ');

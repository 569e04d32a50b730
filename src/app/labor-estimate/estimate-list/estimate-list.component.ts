/*
 * Shows the rows of one operation and passes what is chosen on to the shared EstimateStore, which
 * keeps the selection. A row can be toggled for a later order, or selected and sent to the repair
 * in one step.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { laborVehicleFields } from '#model/labor';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { EstimateStore } from '../estimate-store';
import { type EstimateRow, hoursText, vehicleLabels } from '../rules/rows';
import { EstimateTextsComponent } from './estimate-texts.component';

/** The times of an operation with their parts: ticked for later, or added at once. */
@Component({
  selector: 'kvx-estimate-list',
  imports: [EstimateTextsComponent, LabelEditComponent, MoneyDisplayPipe, PopoverDirective, TranslatePipe],
  templateUrl: './estimate-list.component.html',
  styleUrl: './estimate-list.component.scss',
})
export class EstimateListComponent {
  readonly rows = input.required<EstimateRow[]>();
  protected readonly store = inject(EstimateStore);
  private readonly translate = inject(TranslateService);
  protected readonly hoursText = hoursText;

  /**
   * Fields that are empty on the vehicle are left out, so two filled ones give "label: value,
   * label: value" and none gives an empty string.
   */
  protected configurationOf({ vehicle }: EstimateRow): string {
    return laborVehicleFields
      .filter((field) => vehicle[field])
      .map((field) => `${this.translate.translateRef(vehicleLabels[field])}: ${vehicle[field]}`)
      .join(', ');
  }

  protected toggle(row: EstimateRow): void {
    if (this.store.isSelected(row)) this.store.remove(row);
    else this.store.select(row);
  }

  protected addAndReturn(row: EstimateRow): void {
    // The row must be selected first, since the store builds the lines from its selection.
    // Selecting a row twice adds it once, and a call while the store is still adding does nothing.
    this.store.select(row);
    void this.store.addOperationsToRepair();
  }
}

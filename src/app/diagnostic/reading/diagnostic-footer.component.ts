import { Component, computed, inject, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { Documents } from '#core/device/documents';
import { Moment } from '#core/moment';
import { DiagnosticService } from '#core/obd/diagnostic.service';
import { injectTask } from '#core/task';
import { Unsaved } from '#core/unsaved';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { BackToDirective } from '#shared/leaving/back-to.directive';
import { injectWayBack } from '#shared/leaving/way-back';
import { ReadingStore } from './reading-store';
import { injectRemoveReading } from './remove-reading';

/** What can be done with a reading. */
@Component({
  selector: 'kvx-diagnostic-footer',
  imports: [BackToDirective, IconComponent, LabelEditComponent, RouterLink],
  providers: [Moment],
  template: `
    @if (!store.isNew()) {
      <button type="button" class="text" (click)="openPdf()">
        <kvx-icon name="picture_as_pdf" /><kvx-label-edit ref="LBL.DIAGNOSTIC.PDF" />
      </button>
    }
    <a class="button text" [kvxBackTo]="['/main/repair', store.repairId]">
      <kvx-icon name="arrow_back" /><kvx-label-edit ref="LBL.DIAGNOSTIC.TO_REPAIR" />
    </a>
    <a class="button text" [routerLink]="['/main/diagnostic/history-list', store.vehicleId]">
      <kvx-icon name="history" /><kvx-label-edit ref="LBL.DIAGNOSTIC.HISTORY" />
    </a>
    <button type="button" class="text" [disabled]="isBusy()" (click)="retake.emit()">
      <kvx-icon name="refresh" /><kvx-label-edit [ref]="retakeLabel()" />
    </button>
    @if (!store.isNew()) {
      <button type="button" data-aimed class="text danger" [disabled]="isBusy()" (click)="deleteRepairItem()">
        <kvx-icon name="delete" /><kvx-label-edit ref="LBL.MAIN.DEL_BTN" />
      </button>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class DiagnosticFooterComponent {
  readonly kind = input<'snapshot' | 'smogcheck'>('snapshot');
  readonly retakeLabel = input('LBL.DIAGNOSTIC.RETAKE_DATA');
  readonly retake = output();
  protected readonly store = inject(ReadingStore);
  private readonly diagnostics = inject(DiagnosticService);
  private readonly removeReading = injectRemoveReading();
  private readonly documents = inject(Documents);
  private readonly unsaved = inject(Unsaved);
  private readonly goBack = injectWayBack();
  private readonly task = injectTask();
  protected readonly isBusy = computed(
    () => this.task.loading() || this.store.isBusy() || this.diagnostics.isReading(),
  );

  protected openPdf(): void {
    const address = this.diagnostics.getPrintLink(this.store.repairItemId(), this.kind());
    void this.documents.show(address, this.unsaved.bringIn(true));
  }

  protected async deleteRepairItem(): Promise<void> {
    if (this.isBusy()) return;
    if (await this.task.run(() => this.removeReading(this.store.repairItemId()))) this.goBack();
  }
}

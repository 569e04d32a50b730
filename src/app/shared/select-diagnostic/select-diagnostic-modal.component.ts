import { DialogRef } from '@angular/cdk/dialog';
import { Component, effect, type ElementRef, inject, input, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import { ShopService } from '#core/clients/shop.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { DiagnosticType } from '#model/diagnostic';
import type { ObdPriceTemplate, VehicleInspection } from '#model/inspection';
import { LoadingSpinnerComponent } from '../controls/loading-spinner.component';
import { MoneyDisplayPipe } from '../controls/money-display.pipe';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';
import { IconComponent } from '../icon/icon.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import { diagnosticPaths } from './diagnostic-paths';

/** What a line of inspection is to be. Answers the chosen template; a reading opens its own screen. */
@Component({
  selector: 'kvx-select-diagnostic-modal',
  imports: [
    DialogFrameComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    MoneyDisplayPipe,
    TranslatePipe,
  ],
  templateUrl: './select-diagnostic-modal.component.html',
  styleUrl: './select-diagnostic-modal.component.scss',
})
export class SelectDiagnosticModalComponent {
  readonly repairId = input.required<number>();
  /** Without a car there is nothing to read. */
  readonly vehicleId = input<number>();
  protected readonly dialog = inject<DialogRef<VehicleInspection>>(DialogRef);
  private readonly router = inject(Router);
  private readonly shops = inject(ShopService);
  private readonly shopId = inject(LocalStorageService).getShopId();

  protected readonly inspections = injectRead({
    params: () => ({}),
    // One without an id is a record of nothing.
    load: async () => (await this.shops.getInspectionTemplates(this.shopId, true)).filter(({ id }) => id),
    initial: [],
  });
  protected readonly readings = injectRead({
    params: () => this.vehicleId() || undefined,
    load: async () =>
      (await this.shops.getInspectionTemplates(this.shopId)).map((template) => ({
        ...template,
        kind: kindOf(template),
      })),
    initial: [],
  });

  private readonly choice = viewChild<ElementRef<HTMLElement>>('choice');

  constructor() {
    // The dialog opens before there is anything to choose.
    effect(() => this.choice()?.nativeElement.focus());
  }

  protected navigateToPage(kind: DiagnosticType): Promise<void> {
    return this.leaveFor([`/main/diagnostic/${diagnosticPaths[kind]}`, this.repairId(), this.vehicleId(), 0]);
  }

  protected openSettings(screen: string): Promise<void> {
    return this.leaveFor(['/main/configs', screen]);
  }

  /** Whoever has asked keeps what was typed for the way back until the dialog ends. */
  private async leaveFor(address: unknown[]): Promise<void> {
    await this.router.navigate(address);
    this.dialog.close();
  }
}

const kindOf = ({ title }: ObdPriceTemplate) => title.split('.')[1] as DiagnosticType;

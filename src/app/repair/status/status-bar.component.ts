import { CdkMenu, CdkMenuItem, CdkMenuItemRadio, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { isQuote } from '#model/repair-status';
import { isReached } from '#model/status-moves';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { RepairStore } from '#shared/repair/repair-store';
import { PaymentComponent } from '../payment/payment.component';
import { RepairStatuses } from './repair-statuses';

/** Where the repair stands, and how much of it is paid. A quote only has the way to become a repair order. */
@Component({
  selector: 'kvx-status-bar',
  imports: [
    CdkMenu,
    CdkMenuItem,
    CdkMenuItemRadio,
    CdkMenuTrigger,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    PaymentComponent,
    TranslatePipe,
  ],
  templateUrl: './status-bar.component.html',
  styleUrl: './status-bar.component.scss',
  host: { class: 'card above-footer' },
})
export class StatusBarComponent {
  protected readonly store = inject(RepairStore);
  protected readonly statuses = inject(RepairStatuses);
  private readonly dialogs = inject(DialogService);
  protected readonly current = computed(() => this.store.repair()!.status);
  protected readonly isQuote = computed(() => isQuote(this.store.repair()));
  /** Finishing takes several answers of the server, which may be slow. */
  protected readonly coming = computed(() => {
    const target = this.statuses.target();
    return target === this.current() ? undefined : target;
  });
  protected readonly steps = computed(() =>
    this.statuses.offered().map((code) => ({
      code,
      isReached: isReached(code, this.current()),
      isActive: code === this.current(),
      isComing: code === this.coming(),
    })),
  );

  /** The last one is a key away from the first. */
  protected goAlong(event: KeyboardEvent): void {
    const button = event.currentTarget as HTMLElement;
    const buttons = [...button.parentElement!.children] as HTMLElement[];
    const place = buttons.indexOf(button);
    const places: Record<string, number> = {
      Home: 0,
      End: -1,
      ArrowLeft: Math.max(place - 1, 0),
      ArrowRight: place + 1,
    };
    // With another key they are the browser's, as on the way back.
    if (!(event.key in places) || event.altKey || event.ctrlKey || event.metaKey) return;
    event.preventDefault();
    buttons.at(places[event.key])?.focus();
  }

  protected openLegend(): void {
    void this.dialogs.open(() => import('#shared/message/legend.component').then((module) => module.LegendComponent), {
      size: 'modal-lg',
    });
  }
}

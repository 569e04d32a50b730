import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { Router } from '@angular/router';
import { injectLeftBehind } from '#core/left-behind';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { isFinished } from '#model/repair-status';
import { isStuck } from '#model/shop';
import { AppSection } from '#model/worker';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { WorkflowListComponent } from '../board/workflow-list.component';
import { vehiclesInShopHelp } from '../help';
import { OpenOrders } from './open-orders';
import { QuotesRepairComponent } from './quotes-repair.component';

const tabs = [
  { name: 'quotes', title: 'LBL.REPAIR.QUOTAS' },
  { name: 'orders', title: 'LBL.RACES.REPAIR_ORDERS' },
  { name: 'workflow', title: 'LBL.RACES.WORKFLOWS' },
] as const;
type Tab = (typeof tabs)[number]['name'];

/** The vehicles in the shop: repair orders, the workflow board, and quotes. */
@Component({
  selector: 'kvx-repair-list',
  imports: [IconComponent, LabelEditComponent, QuotesRepairComponent, ScreenComponent, WorkflowListComponent],
  templateUrl: './repair-list.component.html',
  styleUrl: './repair-list.component.scss',
  providers: [OpenOrders],
})
export class RepairListComponent {
  private readonly openOrders = inject(OpenOrders);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);

  protected readonly videoHelpButtons = vehiclesInShopHelp;
  private readonly left = injectLeftBehind('vehicles in shop', (): Tab => this.tab());
  protected readonly tab = signal<Tab>(
    this.left ?? (this.storage.getString('workflow') === 'true' ? 'workflow' : 'orders'),
  );
  protected readonly tabs = tabs;
  protected readonly openQuoteForm = signal(false);
  protected readonly pending = injectRead({
    params: () => true,
    // What is listed with them for its customer's message isn't open.
    load: async () => (await this.openOrders.read()).filter(({ status }) => !isFinished({ status })),
    initial: [],
  });
  /** Without one the list would be empty, as if nothing were open. */
  protected readonly hasStuck = computed(() => this.pending.value().some((repair) => isStuck(repair, Date.now())));
  private readonly table = viewChild(QuotesRepairComponent);

  constructor() {
    this.storage.remove('workflow');
  }

  protected clickTabsHeader(tab: Tab): void {
    this.openQuoteForm.set(false);
    this.tab.set(tab);
  }

  protected openQuotaForm(): void {
    if (!this.permissions.canCreate(AppSection.QUOTAS_AND_REPAIRS)) return;
    this.tab.set('quotes');
    this.openQuoteForm.set(true);
  }

  protected showStuckRepairs(): void {
    this.table()?.showStuckRepairs();
  }

  protected ownerVehicles(): void {
    if (this.tab() === 'workflow') this.storage.saveString('workflow', 'true');
    void this.router.navigate(['/main/ownerVehicles']);
  }

  protected configsWorkflow(): void {
    this.storage.saveString('workflow', 'true');
    void this.router.navigate(['/main/configs/workflow']);
  }
}

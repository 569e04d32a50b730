import { Component, inject, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { ShowMoreComponent } from '#shared/controls/show-more.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectAskFirst } from '#shared/leaving/ask-first';
import { LIMITS, type SupplierGroup, type SupplierRow, TOP_CONST } from './supplier-groups';
import { SupplierListStore } from './supplier-list.store';
import { SupplierRowComponent } from './supplier-row.component';

/** Everybody whom the shop can buy parts from, and whom it does. */
@Component({
  selector: 'kvx-supplier-list',
  imports: [
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    ShowMoreComponent,
    SupplierRowComponent,
    TranslatePipe,
  ],
  providers: [SupplierListStore],
  templateUrl: './supplier-list.component.html',
  styleUrl: './supplier-list.component.scss',
})
export class SupplierListComponent {
  protected readonly store = inject(SupplierListStore);
  private readonly dialogs = inject(DialogService);

  /** The groups that show all their rows, and those that show none. */
  private readonly whole = linkedSignal<ReadonlySet<string>>(() => (this.store.loaded.value(), new Set()));
  private readonly folded = linkedSignal<ReadonlySet<string>>(() => (this.store.loaded.value(), new Set()));
  protected readonly newTitle = signal('');

  constructor() {
    injectAskFirst('new-supplier', () => !!this.newTitle().trim());
  }

  protected isTop({ id }: SupplierGroup): boolean {
    return id.includes(TOP_CONST);
  }

  protected isWhole(group: SupplierGroup): boolean {
    return this.isTop(group) || this.whole().has(group.id) || (group.suppliers?.length ?? 0) <= LIMITS;
  }

  protected rowsOf(group: SupplierGroup): SupplierRow[] {
    const rows = group.suppliers ?? [];
    return this.isWhole(group) ? rows : rows.slice(0, LIMITS);
  }

  protected isCollapsed({ id }: SupplierGroup): boolean {
    return this.folded().has(id);
  }

  protected showMore({ id }: SupplierGroup): void {
    this.whole.update((ids) => new Set([...ids, id]));
  }

  protected collapsePanel({ id }: SupplierGroup): void {
    this.folded.update((ids) => new Set(ids.has(id) ? [...ids].filter((other) => other !== id) : [...ids, id]));
  }

  protected keyOf({ partSupplier, shopSupplier }: SupplierRow): string {
    return `${partSupplier.id} ${shopSupplier ? (shopSupplier.id ?? 'none') : 'new'}`;
  }

  protected async addNewNexpart(): Promise<void> {
    if (!this.store.mayCreate()) return;
    const title = this.newTitle().trim();
    this.newTitle.set('');
    await this.store.addNewNexpart(title);
  }

  protected async addPartsTechSupplier(): Promise<void> {
    const name = await this.dialogs.open<unknown, string>(
      () => import('./supplier-request.component').then((module) => module.SupplierRequestComponent),
      { size: 'modal-sm' },
    );
    if (name) await this.store.addPtSupplierRequest(name);
  }
}

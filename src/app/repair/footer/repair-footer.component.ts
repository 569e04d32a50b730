import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, DestroyRef, inject, Injector, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { OwnerService } from '#core/clients/owner.service';
import { RepairService } from '#core/clients/repair.service';
import { WorkerService } from '#core/clients/worker.service';
import { Documents } from '#core/device/documents';
import { toApiError } from '#core/http/api-error';
import { PermissionService } from '#core/permission/permission.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import { Unsaved } from '#core/unsaved';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import { isQuote, kindOfStatus } from '#model/repair-status';
import { AppSection } from '#model/worker';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { BackToDirective, WayHere } from '#shared/leaving/back-to.directive';
import { LineStore } from '#shared/lines/line-store';
import { NewLineStore } from '#shared/lines/new-line-store';
import { type AboutDeletion, Deletion } from '#shared/repair/deletion';
import { RepairStore } from '#shared/repair/repair-store';

/** The repair's documents, its way through the shop, the settings it depends on, and its end. */
@Component({
  selector: 'kvx-repair-footer',
  imports: [
    BackToDirective,
    CdkMenu,
    CdkMenuItem,
    CdkMenuTrigger,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    RouterLink,
  ],
  templateUrl: './repair-footer.component.html',
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class RepairFooterComponent {
  readonly repairId = input.required<number>();
  readonly isCarfax = input(false);
  private readonly store = inject(RepairStore);
  private readonly owners = inject(OwnerService);
  private readonly workers = inject(WorkerService);
  private readonly repairs = inject(RepairService);
  private readonly documents = inject(Documents);
  private readonly permissions = inject(PermissionService);
  private readonly toast = inject(ToastService);
  private readonly translate = inject(TranslateService);
  private readonly money = inject(MoneyDisplayPipe);
  private readonly unsaved = inject(Unsaved);
  private readonly deletion = inject(Deletion);
  private readonly lines = inject(LineStore);
  private readonly injector = inject(Injector);
  private readonly way = inject(WayHere);
  private readonly task = injectTask();
  private readonly screen = inject(DestroyRef);
  protected readonly loading = this.task.loading;
  /** On their way: over a slow line a second press is the same letter. */
  private readonly mailed = new Set<'o' | 'w'>();
  /** The typed line that a paper went without, by its user's word: the next one asks only once it says something else. */
  private leftOut?: object;

  protected readonly isQuote = computed(() => isQuote(this.store.repair()));
  protected readonly hasCustomer = computed(() => this.store.owner()?.id !== PLACEHOLDER_OWNER_ID);
  /** What only opens comes first: a hasty press sends nothing. */
  protected readonly papers = computed(() => {
    const mails = [
      { label: 'LBL.REPAIR.TO_CUSTOMER', icon: 'mail', run: () => this.emailInvoice('o') },
      { label: 'LBL.REPAIR.TO_ME', icon: 'mail', run: () => this.emailInvoice('w') },
    ] as const;
    const invoice = this.isQuote() ? 'LBL.REPAIR.OPEN_QUOTE' : 'LBL.REPAIR.OPEN_INVOICE';
    const opened = [
      { label: invoice, icon: 'description', run: () => this.printInvoice() },
      { label: 'LBL.REPAIR.OPEN_JOB_CARD', icon: 'description', run: () => this.openJobCard() },
    ] as const;
    return [...opened, ...mails];
  });
  protected readonly isRemovable = computed(() => {
    const status = this.store.repair()?.status;
    return !!status && kindOfStatus(status).isRemovable;
  });

  protected async emailInvoice(kind: 'o' | 'w'): Promise<void> {
    if (this.mailed.has(kind)) return;
    const client = kind === 'o' ? this.owners : this.workers;
    this.mailed.add(kind);
    const total = this.store.repair()?.totalAmount;
    const isSent = await this.task.run(async () => {
      if (!(await this.withoutLeftOut(() => this.unsaved.bringIn()))) return false;
      await client.sendInvoice(this.repairId(), total).catch((failure: unknown) => {
        // What somebody else has changed shows before the next try.
        if (toApiError(failure).code === 'OTHER_TOTAL') void this.store.recalculate();
        throw failure;
      });
      return true;
    });
    this.mailed.delete(kind);
    if (isSent) this.toast.successPopup('LBL.REPAIR.EMAIL_SENT');
  }

  protected printInvoice(): Promise<void> {
    return this.openDocument(this.workers.exportInvoice(this.repairId()));
  }

  protected openJobCard(): Promise<void> {
    return this.openDocument(this.workers.jobCard(this.repairId()));
  }

  private async openDocument(address: string): Promise<void> {
    await this.withoutLeftOut(async () => {
      const isAsked = this.unsaved.mayAsk();
      const saved = this.task.run(async () => (await this.unsaved.bringIn(true)) && this.store.saveChanges());
      await this.documents.show(address, saved, isAsked);
      return saved;
    });
  }

  /** `bringIn` tells whether the paper goes its way. */
  private async withoutLeftOut<T>(bringIn: () => Promise<T>): Promise<T> {
    // It finds what was typed before by the number of the repair.
    const newLine = this.store.repair() && this.injector.get(NewLineStore);
    if (!newLine?.isTyped()) return bringIn();
    const form = newLine.form();
    if (form === this.leftOut) return newLine.handOver(bringIn, false);
    const isIn = await bringIn();
    if (isIn && newLine.form() === form) this.leftOut = form;
    return isIn;
  }

  protected async openConfirmDelete(): Promise<void> {
    if (!this.permissions.canDelete(AppSection.QUOTAS_AND_REPAIRS)) return;
    // Somebody may have taken money meanwhile.
    await this.store.catchUp();
    const paid = Number(this.store.repair()!.amountPaid);
    const question = paid
      ? this.translate
          .translateRef('LBL.REPAIR.DELETE_PAID')
          .replace('{{amount}}', () => this.money.transform(paid, this.store.currency()))
      : this.isQuote()
        ? 'LBL.REPAIR.DELETE_QUOTE'
        : 'LBL.REPAIR.DELETE_REPAIR';
    const left = new Set(this.store.items().flatMap((item) => this.lines.orderLeft(item)?.poNumber ?? []));
    const mayCome = this.translate.translateRef('LBL.PURCHASE.MAY_BE_BOUGHT');
    const orders = Array.from(left, (number) => `#${number}: ${mayCome}`);
    const { id, odometer, odometerOut } = this.store.repair()!;
    const about = await this.deletion.ask({
      title: 'Confirmation',
      lines: this.store.items(),
      workers: this.store.workers(),
      texts: [question, ...orders],
      isAboutCar: !!odometer || !!odometerOut || !!this.store.concerns.all()?.some(({ repairId }) => repairId === id),
    });
    if (about) await this.deleteRepair(about);
  }

  private async deleteRepair(about: AboutDeletion): Promise<void> {
    const isDeleted = await this.task.run(async () => {
      await this.repairs.removeRepair(this.repairId(), about);
      return true;
    });
    if (!isDeleted) return;
    this.toast.successPopup('LBL.REPAIR.REPAIR_DELETED');
    if (!this.screen.destroyed) await this.way.returnTo('/main/repair-list');
  }
}

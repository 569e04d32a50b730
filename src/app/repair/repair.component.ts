import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { PaymentService } from '#core/clients/payment.service';
import { gestureBegan } from '#core/gesture';
import { leaveField } from '#core/leave-field';
import { Moment } from '#core/moment';
import { injectChatNews } from '#core/notifications/chat-news';
import { injectPlace } from '#core/place';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { personName, vehicleName } from '#model/names';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import { isQuote } from '#model/repair-status';
import { ChatComponent } from '#shared/chat/chat.component';
import { DayPipe } from '#shared/controls/day.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { ItemListComponent } from '#shared/lines/item-list.component';
import { lineProviders } from '#shared/lines/line-providers';
import { ChosenDirective } from '#shared/repair/chosen.directive';
import { type RepairDraft, RepairStore } from '#shared/repair/repair-store';
import { StatusObstacles } from '#shared/repair/status-obstacles';
import { isRepairWorkers, WhoseHours } from '#shared/repair/whose-hours';
import { ScreenComponent } from '#shared/screen/screen.component';
import { ConcernListComponent } from './concerns/concern-list.component';
import { RepairFooterComponent } from './footer/repair-footer.component';
import { CustomerHandOver } from './header/customer-hand-over';
import { DescriptionComponent } from './header/description.component';
import { InvoiceNumberComponent } from './invoice-number.component';
import { RepairNotesComponent } from './notes/repair-notes.component';
import { CardPayments } from './payment/card-payments';
import { SplitPayments } from './payment/split-payments';
import { videoHelpButtons } from './repair-help';
import { RepairStatuses } from './status/repair-statuses';
import { StatusBarComponent } from './status/status-bar.component';
import { ItemTotalComponent } from './total/item-total.component';
import { RatesHintComponent } from './total/rates-hint.component';

/** One quote or repair order, or a record of the car's history from elsewhere, which can only be read. */
@Component({
  selector: 'kvx-repair',
  imports: [
    ChatComponent,
    ChosenDirective,
    ConcernListComponent,
    DayPipe,
    DescriptionComponent,
    EmptyComponent,
    IconButtonComponent,
    InvoiceNumberComponent,
    ItemListComponent,
    ItemTotalComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    RatesHintComponent,
    RepairFooterComponent,
    RepairNotesComponent,
    ScreenComponent,
    StatusBarComponent,
    TranslatePipe,
  ],
  providers: [
    CardPayments,
    CustomerHandOver,
    Moment,
    MoneyDisplayPipe,
    RepairStatuses,
    RepairStore,
    SplitPayments,
    StatusObstacles,
    ...lineProviders,
  ],
  templateUrl: './repair.component.html',
  styleUrl: './repair.component.scss',
  // A phone that is taken up again may tell nothing but that the page is seen.
  host: { '(window:focus)': 'lookAgain()', '(document:visibilitychange)': 'lookAgain()' },
})
export class RepairComponent {
  protected readonly store = inject(RepairStore);
  private readonly statuses = inject(RepairStatuses);
  private readonly payments = inject(PaymentService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly toast = inject(ToastService);
  private readonly whoseHours = inject(WhoseHours);
  private readonly moment = inject(Moment);
  private readonly route = inject(ActivatedRoute).snapshot;
  private readonly task = injectTask();
  private readonly unsaved = injectUnsaved<RepairDraft>('repair', {
    isChanged: () => this.isUnsaved(),
    save: () => this.store.saveChanges(),
    // A sum or status may be outdated by the time the worker is back.
    draft: () => this.store.draft(),
    resume: ({ typed, over }) => void this.store.change(typed, over),
    // A field is sent when it is left.
    isSent: () => true,
    isAsked: () => !!this.answer,
    answered: () => this.answer,
  });
  /** Whose the hours are once the technician is another one. */
  private answer?: Promise<number | undefined>;

  protected readonly repairId = Number(this.route.paramMap.get('repairId'));
  /** What is asked for once doesn't stay in the address. */
  private readonly place = injectPlace(() => ({ isCarfax: this.isCarfax || undefined }));
  protected readonly isCarfax = this.place['isCarfax'] === 'true';
  protected readonly videoHelpButtons = videoHelpButtons;
  protected readonly hasFailed = signal(false);
  protected readonly isTitleEdit = signal(false);

  protected readonly repair = this.store.repair;
  protected readonly isQuote = computed(() => isQuote(this.repair()));
  protected readonly title = computed(() => {
    const repair = this.repair();
    if (this.isCarfax) return 'LBL.CARFAX.TITLE_REPAIR';
    if (!repair || this.isTitleEdit()) return 'LBL.REPAIR.RO';
    if (this.isQuote()) return 'REPAIR.STATUS.Q';
    return this.translate.translateRef('LBL.REPAIR.RO') + (repair.invoice ? ` #${repair.invoice}` : '');
  });
  protected readonly hasNoOwner = computed(() => this.store.owner()?.id === PLACEHOLDER_OWNER_ID);
  /** Whom the chat speaks to. */
  protected readonly customer = computed(() => {
    const owner = this.store.owner();
    return owner && owner.id > PLACEHOLDER_OWNER_ID && !this.isCarfax ? owner : null;
  });
  protected readonly belongsTo = computed(() => [
    vehicleName(this.store.vehicle()),
    this.hasNoOwner() ? '' : personName(this.store.owner()),
  ]);

  constructor() {
    if (this.isCarfax) this.showRecord();
    else {
      injectChatNews((repairId = this.repairId) => {
        if (repairId === this.repairId) void this.readChats();
      });
      void this.open();
    }
  }

  protected async open(): Promise<void> {
    this.hasFailed.set(false);
    void this.task.run(() => this.payments.initPayment());
    void this.task.run(() => this.statuses.load(this.repairId));
    if (!(await this.store.open(this.repairId))) return this.hasFailed.set(true);
    this.unsaved.resume();
    if (this.place['customer']) await this.statuses.begin(this.place['customer'] === 'orders');
    if (this.place['checkStatus']) await this.statuses.checkApproval();
  }

  private showRecord(): void {
    const repair = this.storage.getCarfaxRepair();
    if (!repair) return this.hasFailed.set(true);
    const items = (repair.items ?? []).map((item, place) => ({ ...item, id: item.id ?? place, status: 'CM' as const }));
    const [vehicle, owner] = [this.storage.getCarfaxVehicle(), this.storage.getCarfaxOwner()];
    this.store.show({ ...repair, status: 'F', items, vehicle, owner }, true);
  }

  /** Colleagues may have worked on it while this page was left open. */
  protected lookAgain(): void {
    if (this.repair() && !this.isCarfax && !document.hidden) void this.store.recalculate();
  }

  // What the customer writes meanwhile

  /** Own messages are news to nobody here. */
  private async readChats(): Promise<void> {
    if (!this.repair()) return;
    const fromCustomer = () => this.repair()!.chats?.filter(({ direction }) => direction === 'TO_MECH').length ?? 0;
    const former = fromCustomer();
    await this.store.readChats();
    if (fromCustomer() > former) this.toast.successToast('', 'LBL.REPAIR.NEW_MESSAGES');
  }

  private isUnsaved(): boolean {
    leaveField();
    return this.store.isUnsaved();
  }

  /** Lines that name nobody are the technician's, and hours that stand under the former name are asked about. */
  protected async updateWorkerId(choice: HTMLSelectElement): Promise<void> {
    const [workerId, { workerId: former }] = [Number(choice.value), this.repair()!];
    const answer = (this.answer = this.askWhose(choice, former, workerId));
    const hoursOf = await answer;
    if (this.answer === answer) this.answer = undefined;
    // Its user has corrected the choice since.
    if (Number(choice.value) !== workerId) return;
    const isChanged = await this.store.change({ workerId }, { workerId: former }, { hoursOf });
    if (!isChanged) choice.value = String(this.repair()!.workerId);
    // Some of them follow.
    else if (this.store.items().some((line) => line.worked ?? line.workerId === former)) void this.store.recalculate();
  }

  private async askWhose(choice: HTMLSelectElement, former: number | null, next: number): Promise<number | undefined> {
    const begun = gestureBegan();
    // Hours that are on their way are still the former one's.
    if (this.store.items().some(({ timeDone }) => timeDone)) await this.store.catchUp();
    const mayAsk = this.store.isEditable() && (await this.moment.pauseSince(begun));
    if (!mayAsk || Number(choice.value) !== next) return undefined;
    const lines = this.store.items().filter(isRepairWorkers);
    return this.whoseHours.givenAway(lines, former, next, this.store.workers());
  }
}

/*
 * Runs the screen of one part order, from opening it to saving, buying, copying or deleting it,
 * and on to the repair line that asked for it. The constructor begins the opening, which ends in a
 * `state` or moves on to the address of an order that exists already. The component provides the
 * store and its helpers itself, so they work on the same order and end with the screen. Saving
 * fills `stored`, and later steps read the id from there, because the route's id is read once. An
 * unbought order that never reached its line is dealt with by `drop` on the way out.
 */
import { Location } from '@angular/common';
import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { PartsService } from '#core/clients/parts.service';
import { RepairService } from '#core/clients/repair.service';
import { Moment } from '#core/moment';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { isCanceled, isUnbought, mayBeBought } from '#model/part-order';
import { personName, vehicleName } from '#model/names';
import type { Repair } from '#model/repair';
import { AppSection } from '#model/worker';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { injectLeadTo } from '#shared/controls/lead-to';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { WayHere } from '#shared/leaving/back-to.directive';
import type { NoteForm } from '#shared/lines/dialogs/notes.component';
import { ConfirmService } from '#shared/message/confirm.service';
import { MessageModalService } from '#shared/message/message-modal.service';
import { AskingLine } from '#shared/parts/asking-line.service';
import { searchForOrder, unchosen } from '#shared/parts/part-search';
import { LoaderComponent } from '#shared/progress/loader.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { OrderGroup } from './order-group';
import { orderHelp } from './order-help';
import { OrderOpening } from './order-opening';
import { OrderPricing } from './order-pricing';
import { OrderPurchase } from './order-purchase';
import { OrderStore } from './order-store';
import { onCars, OrderUses } from './order-uses';
import { PartDetails } from './part-details';
import { OrderGroupComponent } from './sections/order-group.component';
import { OrderHeadComponent } from './sections/order-head.component';
import { OrderPartComponent } from './sections/order-part.component';
import { OrderPriceComponent } from './sections/order-price.component';

const SEARCH = '/main/partSelection';
/**
 * Where `start` leads the user when the offered part is for a repair's line; without a line it
 * leads to 'purchase'.
 */
const SAVE = 'tour-part-selection-save-order';

/** One part bought from one supplier: by itself, or for the line of a repair. */
@Component({
  selector: 'kvx-order',
  imports: [
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoaderComponent,
    LoadingSpinnerComponent,
    OrderGroupComponent,
    OrderHeadComponent,
    OrderPartComponent,
    OrderPriceComponent,
    RouterLink,
    ScreenComponent,
    TranslatePipe,
  ],
  providers: [
    AskingLine,
    Moment,
    MoneyDisplayPipe,
    OrderPricing,
    OrderStore,
    PartDetails,
    OrderUses,
    OrderGroup,
    OrderPurchase,
    OrderOpening,
  ],
  templateUrl: './order.component.html',
  styleUrls: ['../fields/record.scss', './order.component.scss'],
})
export class OrderComponent {
  private readonly opening = inject(OrderOpening);
  protected readonly store = inject(OrderStore);
  protected readonly details = inject(PartDetails);
  protected readonly uses = inject(OrderUses);
  protected readonly group = inject(OrderGroup);
  protected readonly purchase = inject(OrderPurchase);
  private readonly parts = inject(PartsService);
  private readonly repairs = inject(RepairService);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly confirmation = inject(ConfirmService);
  private readonly messages = inject(MessageModalService);
  private readonly toast = inject(ToastService);
  private readonly translate = inject(TranslateService);
  private readonly moment = inject(Moment);
  private readonly location = inject(Location);
  private readonly way = inject(WayHere);
  private readonly router = inject(Router);
  private readonly task = injectTask();
  private readonly leadTo = injectLeadTo();
  /**
   * Work goes on after the user has left, so `destroyed` is asked after a wait and before
   * navigating: otherwise a late answer would pull him away from where he is now.
   */
  private readonly screen = inject(DestroyRef);

  /**
   * An address without an id gives Number(null), which is 0, and text such as "abc" gives NaN:
   * both become null, which means a new order. It stays null after `nameOrder` has put an id into
   * the address.
   */
  private readonly id = Number(inject(ActivatedRoute).snapshot.paramMap.get('id')) || null;
  protected readonly videoHelpButtons = orderHelp;
  protected readonly state = signal<'loading' | 'loaded' | 'failed' | 'gone'>('loading');
  /** One thing after the other: nothing is made twice by a second press. */
  protected readonly isWorking = signal(false);
  /**
   * `backWithoutSaving` drops the order and then leaves, which destroys the screen and calls
   * `drop` again. This keeps the second call from canceling or telling twice.
   */
  private isDropped = false;
  /**
   * Stays true for 'failed' and 'gone' too, since there is no order to work on then.
   */
  protected readonly isBusy = computed(() => this.isWorking() || this.state() !== 'loaded');
  protected readonly isChanged = this.store.record.form.isChanged;

  protected readonly title = computed(() =>
    this.group.rows().length ? 'LBL.PURCHASE.ITEM_TITLE' : 'LBL.PURCHASE.TITLE',
  );
  private readonly repair = injectRead({
    params: () => this.store.params()?.repairId,
    load: (id): Promise<Repair | null> => this.repairs.getRepairById(id),
    initial: null,
  });
  /**
   * The repair comes first, named by its invoice, or by its id while it has none: invoice null and
   * id 12 give #12. Without a repair the order's own fields stand here, but not before it is
   * loaded.
   */
  protected readonly subtitle = computed(() => {
    const repair = this.repair.value();
    if (repair) {
      const number = `${this.translate.translateRef('LBL.PURCHASE.REPAIR')} #${repair.invoice ?? repair.id}`;
      return [number, vehicleName(repair.vehicle), personName(repair.owner)];
    }
    const { poNumber, description } = this.store.form();
    return this.state() === 'loaded' ? [poNumber && `#${poNumber}`, description] : [];
  });

  constructor() {
    void this.start();
    // By the browser's Back, or the menu. Under an address of its own the order is found again.
    this.screen.onDestroy(() => {
      // While work is running its outcome is still open, so canceling here could hit an order that
      // is just being bought. `buy` makes up for it at its end.
      if (!this.id && !this.isWorking()) this.drop();
    });
  }

  protected async start(): Promise<void> {
    this.state.set('loading');
    // Remembered before the wait, during which the focus may move; `leadTo` gets it to compare
    // with.
    const from = document.activeElement;
    const opened = await this.opening.open(this.id);
    // A number is the id of an order to be shown under its own address. The state stays 'loading',
    // so the buttons stay blocked until the router has moved on.
    if (typeof opened === 'number') {
      await this.goTo(opened);
      return;
    }
    // Null means there is no such order, another falsy answer that opening it failed.
    this.state.set(opened === null ? 'gone' : opened ? 'loaded' : 'failed');
    if (!opened) return;
    // A part that was offered has all that it takes.
    if (this.store.offered?.supplier) void this.leadTo([this.store.params() ? SAVE : 'purchase'], from);
    else if (!this.id) setTimeout(() => this.store.fields.partNumber().focusBoundControl());
  }

  private goTo(id: number): Promise<boolean> {
    // Replaces the entry in the history, so that Back doesn't lead to the empty form again.
    return this.router.navigate(['/main/order', id], { replaceUrl: true });
  }

  /** Loaded anew, or on the way back, the page shows this order, not an empty one. */
  private nameOrder(): void {
    // Changes the address without the router, so this component and its store live on. The present
    // history state is handed over, as it would be lost otherwise. There must be a stored order.
    this.location.replaceState(`/main/order/${this.store.stored()!.id}`, '', this.location.getState());
  }

  /**
   * A call during other work returns at once and does nothing. Methods already inside `once` must
   * therefore call `search` or `openOwnPage` directly: going through `once` again would skip them
   * silently. The flag is released after a failure too.
   */
  private async once(work: () => Promise<unknown>): Promise<void> {
    if (this.isWorking()) return;
    this.isWorking.set(true);
    try {
      await work();
    } finally {
      this.isWorking.set(false);
    }
  }

  private mayUpdate(): boolean {
    return this.permissions.canUpdate(AppSection.ORDER_AND_INVENTORY);
  }

  // Saving

  protected save(): Promise<void> {
    return this.once(async () => {
      // Asked before saving, since a successful save fills `stored`.
      const isNew = !this.store.stored();
      if (!(await this.store.save())) return;
      this.toast.successPopup(isNew ? this.createdText() : 'LBL.AUTOPART.ORDER_UPDATED');
      this.store.isLeftOver.set(false);
      if (isNew) await this.openOwnPage();
      else this.details.look();
    });
  }

  /** A new order has an address of its own once it is there. What is typed meanwhile goes along. */
  private async openOwnPage(): Promise<void> {
    const id = this.store.stored()?.id;
    // After a first save `this.id` is null and the stored id is, say, 17, so the page moves to 17.
    // An order opened under 17 stays where it is.
    if (id && id !== this.id && (await this.moment.pause())) await this.goTo(id);
  }

  protected async editNotes(): Promise<void> {
    if (!this.mayUpdate()) return;
    // The dialog edits a signal of its own, so the order is untouched until it closes.
    const form = signal<NoteForm>({ notes: this.store.form().supplierNotes, isNotePrinted: false });
    const isSaved = await this.dialogs.open<unknown, boolean>(
      () => import('#shared/lines/dialogs/notes.component').then((module) => module.NotesComponent),
      { size: 'modal-lg', inputs: { form, isForSupplier: true } },
    );
    // False discards the notes. Any other falsy answer still takes them into the form, but leaves
    // them unsaved; true saves them as well.
    if (isSaved === false) return;
    this.store.form.update((order) => ({ ...order, supplierNotes: form().notes }));
    // Whoever goes back without saving leaves no order behind.
    if (!isSaved || (this.store.params() && !this.store.stored())) return;
    // A stored order is saved with whatever else was typed. A new one takes the way of the save
    // button, with its message and its own address.
    if (this.store.stored()) await this.store.save();
    else await this.save();
  }

  // Other orders

  protected reorder(): Promise<void> {
    return this.once(async () => {
      if (!this.mayUpdate() || !(await this.isSettled())) return;
      // Read after `isSettled`, which may just have saved: the copy is then made from the saved
      // order.
      const order = this.store.stored();
      // With nothing stored yet there is nothing to copy, so the form itself is saved and its page
      // opened.
      const id = order ? await this.task.run(() => this.opening.copy(order)) : (await this.store.save())?.id;
      if (id && !this.screen.destroyed) await this.goTo(id);
    });
  }

  protected newOrder(): Promise<void> {
    return this.once(async () => {
      if (!this.mayUpdate() || !(await this.isSettled())) return;
      this.storage.removePartParams();
      if (this.id) return this.router.navigate(['/main/order'], { replaceUrl: true });
      // Must come before `start`: it clears the drafts under keys made from the store's present
      // route id and params, and stops the store from keeping the old form.
      this.store.giveUp();
      return this.start();
    });
  }

  /** Edits are saved, or stay with their order for another visit. */
  private async isSettled(): Promise<boolean> {
    if (!this.isChanged()) return true;
    const answer = await this.confirmation.decide('LBL.AUTOPART.ATTENTION', 'LBL.AUTOPART.SAVE_CHANGES');
    // Yes goes on if the save succeeds, no goes on without saving, and closing the question with
    // neither stops the work.
    return answer ? !!(await this.store.save()) : answer === false;
  }

  protected delete(): Promise<void> {
    return this.once(async () => {
      const order = this.store.stored()!;
      const { id } = order;
      if (!this.permissions.canDelete(AppSection.ORDER_AND_INVENTORY)) return;
      const repairs = await this.parts.callRepairById(id!);
      // `onCars` turns null into an empty list, so without this check an order whose repairs
      // couldn't be read would pass for unused.
      if (!repairs) return this.toast.errorPopup('LBL.PURCHASE.USES_UNKNOWN');
      // Repairs on the stock vehicle don't count: a list with one of those alone has length 0
      // here. The order must be canceled as well.
      if (onCars(repairs).length || !isCanceled(order)) {
        return this.messages.warning('LBL.AUTOPART.ATTENTION', 'LBL.REMOVE_ORDER_DIALOG.CANT_DELETE_ORDER');
      }
      if (!(await this.confirmation.confirmDeletion('LBL.AUTOPART.ATTENTION', 'LBL.REMOVE_ORDER_DIALOG.MAKE_SURE')))
        return;
      if (!(await this.task.run(() => this.parts.callOrderDelete(id!)))) return;
      // Before leaving, or the store would keep a draft of the deleted order when it is destroyed.
      this.store.giveUp();
      if (!this.screen.destroyed) await this.way.returnTo('/main/orderHistory');
    });
  }

  // Buying

  protected buy(): Promise<void> {
    return this.once(async () => {
      if (!this.mayUpdate()) return;
      switch (this.purchase.road()) {
        case 'STORE':
          return this.purchase.openStore();
        case 'SEARCH':
          return this.search();
        case 'CATALOG':
          // When the catalog can't be opened the search takes its place.
          return (await this.purchase.openCatalog()) || this.search();
        case 'SYSTEM':
          if (!this.purchase.isAsOffered()) return (await this.purchase.askForSearch()) ? this.search() : undefined;
          // Asked before buying, because the line may have got another part meanwhile, and a
          // purchase for it would be in vain.
          if (!(await this.uses.isWanted())) return;
          // Each step needs the one before. If the line can't be written the address stays as it
          // is, and the order remains stored for another try.
          if ((await this.purchase.buy()) && this.store.params() && (await this.uses.putIntoLine())) this.nameOrder();
          if (!this.store.params()) await this.openOwnPage();
          // Whoever left during the purchase was passed over by the destroy handler. `drop` does
          // nothing if the part was bought or is in its line.
          if (this.screen.destroyed && !this.id) this.drop();
      }
    });
  }

  /** For somebody who sells the part. A line goes on looking for itself, and gets an order from there. */
  private async search(): Promise<void> {
    const params = this.store.params();
    if (params) {
      const { searchByDescription } = searchForOrder({ id: null, partNumber: this.store.form().partNumber });
      const search = { searchByDescription, keyword: undefined };
      // Later spreads win: the choice made before is cleared first, then the search terms are set.
      // This has to be stored before the search screen opens.
      this.storage.setPartParams({ ...params, ...unchosen, ...search });
      await this.leaveOrder(SEARCH);
      return;
    }
    // Without a line the search is made for the order itself, so it has to be stored first.
    const order = await this.store.save();
    if (!order || this.screen.destroyed) return;
    this.storage.setPartParams(searchForOrder(order));
    this.parts.clearSearchCache();
    this.nameOrder();
    await this.router.navigateByUrl(SEARCH);
  }

  /** Whoever only prices a part for a caller has ordered nothing. */
  private createdText(): string {
    return isUnbought(this.store.stored()!) ? 'LBL.AUTOPART.ORDER_SUGGESTED' : 'LBL.AUTOPART.ORDER_CREATED';
  }

  // For the line of a repair

  protected saveToRepair(): Promise<void> {
    // The screen must have a line here, as `params` is read without a check.
    return this.finishLine(`/main/repair/${this.store.params()!.repairId}`);
  }

  protected saveAndSelect(): Promise<void> {
    return this.finishLine(this.results, true);
  }

  private finishLine(next: string, isSearchedOn = false): Promise<void> {
    return this.once(async () => {
      const isNew = !this.store.stored();
      // The line is checked first, so nothing is saved for one that has another part by now.
      if (!(await this.uses.isWanted()) || !(await this.store.save())) return;
      if (isNew) this.toast.successPopup(this.createdText());
      // After an earlier success the line follows its order by itself, so another press just
      // saves. After a failure the order is stored already, and the next press tries the line
      // again.
      if (!this.uses.isInLine() && !(await this.uses.putIntoLine(isSearchedOn))) return;
      // Whoever didn't wait is somewhere else by now.
      if (this.screen.destroyed) return;
      this.nameOrder();
      await this.way.returnTo(next);
    });
  }

  protected backWithoutSaving(): Promise<void> {
    return this.leaveOrder(this.results);
  }

  /** Where the part was chosen, or will be. */
  protected get results(): string {
    return this.store.params()!.isByHand ? SEARCH : '/main/partRepairItem';
  }

  private leaveOrder(screen: string): Promise<void> {
    // Doesn't wait for the server: the cancellation goes on while the screen changes.
    this.drop();
    this.store.giveUp();
    return this.way.returnTo(screen);
  }

  /** A purchase that came to nothing has saved the order: nobody is to buy it by mistake. */
  private drop(): void {
    const order = this.store.stored();
    // Applies to an order made for a line, stored, not bought and not put into that line. An order
    // without a line is kept, for it was saved on purpose.
    const isLeftOver = !!this.store.params() && !!order && isUnbought(order) && !this.uses.isInLine();
    if (!isLeftOver || this.isDropped) return;
    this.isDropped = true;
    // One that may have been bought after all isn't canceled: the user gets its number instead.
    if (mayBeBought(order)) this.toast.infoPopup('LBL.PURCHASE.MAY_BE_BOUGHT', `#${order.poNumber}`);
    // A colleague may have bought it since.
    else void this.task.run(() => this.parts.callOrderSave({ id: order.id, status: 'canceled' }, { seen: order }));
  }

  protected openGroup(): Promise<boolean> {
    // Before navigating, since the group belongs to this screen and is gone with it.
    this.group.handOver();
    return this.router.navigate(['/main/orderHistory']);
  }
}

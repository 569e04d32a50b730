import type { WriteOptions } from '#core/http/request-id';
import { computed, inject, Injectable } from '@angular/core';
import { ChatService } from '#core/clients/chat.service';
import { OwnerService } from '#core/clients/owner.service';
import { edited, unchangedIn, without } from '#core/edited';
import { toApiError } from '#core/http/api-error';
import { Moment } from '#core/moment';
import { PermissionService } from '#core/permission/permission.service';
import { asMarkup } from '#core/plain-text';
import { type Draft, Saving } from '#core/saving';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { withCallingCode } from '#core/phone/phone-format';
import { injectPhoneText } from '#core/phone/phone-text';
import { now } from '#core/server-time';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import { Unsaved } from '#core/unsaved';
import type { ApiError } from '#model/api-error';
import { personName } from '#model/names';
import { type CorrectedOwner, type FoundOwner, type Owner, PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { Vehicle } from '#model/vehicle';
import { AppSection } from '#model/worker';
import { DialogService } from '#shared/dialog/dialog.service';
import { ConfirmService } from '#shared/message/confirm.service';
import type { CallersDialogComponent } from './callers-dialog.component';
import {
  connectionChanges,
  customerOf,
  type CustomerFormValue,
  type CustomerPrices,
  emptyCustomer,
  isPartialPhone,
  newOwner,
  ownerChanges,
  pricesOf,
} from './customer-rules';
import { ShopChoices } from './shop-choices';
import { VehicleStore } from '../vehicle/vehicle-store';

export interface CustomerDraft {
  customer?: Draft<CustomerFormValue>;
  prices: Partial<CustomerPrices>;
}

const phoneTooShort: ApiError = {
  status: 'WARNING',
  type: 'LBL.OWNER_VEHICLE',
  code: 'PHONE_TOO_SHORT',
  message: '',
};

type Contact = Pick<CustomerFormValue, 'ownerPhone' | 'email'>;

/** The customer on the screen: a new one, a stored one, or one yet to be found for the vehicle of a quote. */
@Injectable()
export class CustomerStore {
  private readonly ownerService = inject(OwnerService);
  private readonly chats = inject(ChatService);
  private readonly permissions = inject(PermissionService);
  private readonly toast = inject(ToastService);
  private readonly dialogs = inject(DialogService);
  private readonly confirm = inject(ConfirmService);
  private readonly translate = inject(TranslateService);
  private readonly unsaved = inject(Unsaved);
  private readonly choices = inject(ShopChoices);
  private readonly vehicles = inject(VehicleStore);
  private readonly moment = inject(Moment);
  private readonly storage = inject(LocalStorageService);
  private readonly phoneText = injectPhoneText();
  private readonly task = injectTask();

  readonly loading = this.task.loading;
  readonly isGone = this.task.isGone;
  readonly record = new Saving<Owner, CustomerFormValue>(
    {
      read: customerOf,
      create: (customer, write) => this.create(customer, write),
      update: (owner, changes, write) => this.update(owner, changes, write),
      unready: ({ ownerPhone }) => {
        const isPartial = !!ownerPhone && isPartialPhone(ownerPhone, this.countries);
        return isPartial ? { fields: { ownerPhone }, reason: phoneTooShort } : undefined;
      },
      blamed: { PHONE_DUPLICATE: 'ownerPhone' },
    },
    emptyCustomer,
  );
  readonly stored = this.record.stored.asReadonly();
  readonly customer = this.record.form;
  readonly prices = edited<CustomerPrices>({ priceCalc: '', shopRateId: '' });
  readonly phone = computed(() => this.stored()?.phone ?? '');
  private readonly countries = this.storage.getPhoneInfo() ?? [];
  /** The shop's; most of its customers have a phone there. */
  readonly country = this.storage.getOwnCountry();
  /** What was typed to find another customer is no part of this one. */
  private asked: Partial<CustomerFormValue> = {};
  /** A number that stands on somebody else's record, whose caller is new all the same. */
  private newCaller?: string;
  /** Another customer's number that this one gets. */
  private taken?: string;
  /** False after an empty answer, which is no success to tell. */
  private isConfirmed = true;

  async load(id: number): Promise<boolean> {
    const [owner] = await Promise.all([
      this.task.run(() => this.ownerService.getOwnerById(id)),
      this.checkConnections(id),
    ]);
    if (owner) await this.record.show(owner);
    return !!owner;
  }

  startNew(phone: string): void {
    const language = this.choices.preferredLanguage();
    const ownerPhone = withCallingCode(phone, this.country);
    // A few digits were enough to search by, and are nobody's number.
    this.customer.load({
      ...emptyCustomer,
      language,
      ownerPhone: isPartialPhone(ownerPhone, this.countries) ? '' : ownerPhone,
    });
    this.startPrices();
  }

  private setPhone(ownerPhone: string): void {
    this.customer.value.update((customer) => ({ ...customer, ownerPhone }));
  }

  // Look-ups: one that finds nobody leaves what was typed. They tell whether the customer was found.

  /**
   * By a number as it was typed; one with a plus sign has its calling code. The customer of a quote comes
   * into the form, any other one's own screen opens.
   */
  async getByPhone(typed: string): Promise<boolean> {
    const whole = withCallingCode(typed, this.country);
    const code = this.country?.phoneCode ?? '';
    // Without its area code a number is found by its end.
    const phone = isPartialPhone(whole, this.countries) && whole.startsWith(code) ? whole.slice(code.length) : whole;
    if (!phone) return false;
    const search = () => this.ownerService.findCallers(phone);
    const owner = await this.find(search, this.customer.value(), () => this.tellNotFound());
    if (!owner) return false;
    if (this.isQuote()) {
      const typed = this.stored() ? '' : this.customer.value().email;
      await this.record.show(owner);
      if (!owner.email && typed) this.customer.value.update((customer) => ({ ...customer, email: typed }));
      this.startPrices();
      await this.checkConnections(owner.id);
    } else await this.open(owner, { ownerPhone: this.customer.value().ownerPhone });
    return true;
  }

  async getByEmail(email: string): Promise<boolean> {
    if (!email) return false;
    const owner = await this.find(() => this.ownerService.searchOwnerByEmail(email), this.customer.value());
    if (owner) await this.open(owner, { email });
    return !!owner;
  }

  /** Gives the vehicle on the screen to the customer with that phone. */
  async reassign(phone: string, vehicle: Vehicle): Promise<void> {
    // The same number in the form was typed to find its owner.
    if (this.customer.value().ownerPhone === phone) this.setPhone(customerOf(this.stored()!).ownerPhone);
    if (!(await this.unsaved.mayLeave())) return;
    const search = () => this.ownerService.findCallers(phone);
    const contact = { ownerPhone: phone, email: '' };
    const tellNotFound = () => this.toast.errorPopup('LBL.OWNER_VEHICLE.NO_SUCH_CUSTOMER');
    // More than a look-up: it holds, whatever the user does next.
    const owner = await this.find(search, contact, tellNotFound, () => true);
    if (!owner || owner.id === this.stored()?.id) return;
    const hasInvoice = await this.vehicles.hasInvoice(vehicle);
    const isSame = hasInvoice && (await this.isSamePerson(owner));
    // Closed without an answer: nobody knows whose the invoices are.
    if (hasInvoice !== undefined && isSame !== null) await this.vehicles.moveTo(owner.id, vehicle.id, isSame);
  }

  private async isSamePerson(owner: Owner): Promise<boolean | null> {
    if (!(await this.moment.pause())) return null;
    const question = this.translate.translateRef('LBL.OWNER_VEHICLE.SAME_PERSON');
    const name = asMarkup(personName(owner) || this.phoneText(owner.phone));
    return this.confirm.decide(
      'LBL.OWNER_VEHICLE.REASSIGN_CAR',
      question.replaceAll('{name}', () => name),
    );
  }

  private isQuote(): boolean {
    return this.vehicles.ownerId() === PLACEHOLDER_OWNER_ID;
  }

  private async open({ id }: Owner, asked: Partial<CustomerFormValue>): Promise<void> {
    if (id === this.stored()?.id) return;
    this.asked = asked;
    // The number that found somebody else is not this one's.
    if (this.stored()) this.setPhone('');
    await this.vehicles.openCustomer(id);
  }

  /** Nobody, when the user has gone on by now. */
  private async find(
    search: () => Promise<FoundOwner>,
    contact: Contact,
    tellNotFound?: () => void,
    isWaiting = this.moment.hold(),
  ): Promise<Owner | undefined> {
    const answer = await this.task.run(async () => {
      await this.record.inTurn(async () => undefined);
      try {
        return await search();
      } catch (failure) {
        const { code } = toApiError(failure);
        if (!isWaiting()) return undefined;
        if (code === 'NOT_CONNECTED') return code;
        if (code === 'NOT_FOUND' && tellNotFound) return tellNotFound();
        throw failure;
      }
    });
    if (answer === 'NOT_CONNECTED') await this.moment.pause();
    if (!isWaiting()) return undefined;
    if (answer === 'NOT_CONNECTED') return this.connect(search, contact);
    if (!answer?.others) return answer ?? undefined;
    const owners = [answer, ...answer.others];
    const own = owners.find(({ id }) => id === this.stored()?.id);
    // Nobody new can have a number that is somebody's own.
    const mayBeNew = !this.stored() && answer.phone !== contact.ownerPhone;
    const chosen = own ?? (await this.choose(owners, mayBeNew));
    if (chosen === 'new') this.newCaller = contact.ownerPhone;
    return chosen === 'new' ? undefined : chosen;
  }

  /** Undefined when nobody was chosen. */
  private async choose(owners: Owner[], mayBeNew: boolean): Promise<Owner | 'new' | undefined> {
    if (!(await this.moment.pause())) return undefined;
    return this.dialogs.open<CallersDialogComponent, Owner | 'new'>(
      () => import('./callers-dialog.component').then((m) => m.CallersDialogComponent),
      { inputs: { owners, mayBeNew }, size: 'modal-sm' },
    );
  }

  private tellNotFound(): void {
    if (this.isQuote()) this.vehicles.warn('Such owner is not found');
    // Nobody else has the number that was typed for a customer without one.
    else if (this.stored()) void this.save().then((owner) => owner && this.tellSaved());
    else this.toast.infoPopup('Info', 'Such owner is not found');
  }

  /** The server knows the customer, but not as one of this shop. */
  private connect(search: () => Promise<Owner>, contact: Contact): Promise<Owner | undefined> {
    return this.dialogs.open(
      () => import('./connection-dialog/connection-dialog.component').then((m) => m.ConnectionDialogComponent),
      { inputs: { search, phone: contact.ownerPhone, email: contact.email } },
    );
  }

  // Saving

  /**
   * The stored customer after the save; undefined when it failed or was refused. Another screen follows a creation,
   * and takes nobody away in the middle of a text.
   */
  async save(isLeaving = !this.stored()): Promise<Owner | undefined> {
    if (!this.permissions.canUpdate(AppSection.CUSTOMERS_AND_VEHICLES)) return undefined;
    this.moment.pass();
    this.isConfirmed = true;
    const owner = await this.task.run(() => this.record.save());
    const stored = this.stored();
    if (stored) await this.task.run(() => this.record.inTurn(() => this.savePrices(stored.id)));
    if (!owner) return undefined;
    return isLeaving ? this.task.run(() => this.record.saveChanges(() => this.moment.pause())) : owner;
  }

  /** Nothing typed for a stored customer is left unsaved. A new one is created by the user alone. */
  async saveChanges(): Promise<boolean> {
    if (!this.isChanged()) return true;
    return !!this.stored() && !!(await this.save(true)) && !this.isChanged();
  }

  /** The former number stays when the save fails. */
  async changePhone(ownerPhone: string): Promise<void> {
    if (!(await this.mayTake(ownerPhone))) return;
    const former = this.customer.value().ownerPhone;
    this.setPhone(ownerPhone);
    const isSaved = await this.save();
    if ('ownerPhone' in this.customer.changes()) this.setPhone(former);
    else if (isSaved) await this.tellSaved();
  }

  /** A number that somebody else has changes hands only on purpose. */
  private async mayTake(phone: string): Promise<boolean> {
    const holder = await this.ownerService.searchOwnerByPhone(phone).catch(() => undefined);
    if (holder?.phone !== phone || holder.id === this.stored()?.id) return true;
    const question = this.translate.translateRef('LBL.OWNER_VEHICLE.TAKE_PHONE');
    const name = asMarkup(personName(holder) || this.phoneText(phone));
    if (!(await this.moment.pause())) return false;
    const isTaken = !!(await this.confirm.confirm(
      'LBL.OWNER_VEHICLE.CHANGE_PHONE',
      question.replaceAll('{name}', () => name),
    ));
    if (isTaken) this.taken = phone;
    return isTaken;
  }

  private async create(customer: CustomerFormValue, write: WriteOptions): Promise<Owner | undefined> {
    const record = newOwner(customer, this.choices.preferredLanguage(), now());
    const add = (isNew: boolean) => this.ownerService.addOwner(record, !record.phone, write, isNew);
    try {
      return await add(!!record.phone && customer.ownerPhone === this.newCaller);
    } catch (failure) {
      const error = toApiError(failure);
      if (!error.known) throw failure;
      const chosen = await this.choose(error.known as Owner[], true);
      // Whoever has left the screen can't say who is meant, and would have to type it all again.
      if (chosen === 'new' || (!chosen && this.moment.isLeft)) return add(true);
      if (!chosen) throw { ...error, status: 'NONE' };
      // What was chosen for somebody new isn't theirs.
      this.startPrices();
      return chosen;
    }
  }

  private async update(
    { id }: Owner,
    changes: Partial<CustomerFormValue>,
    write: WriteOptions,
  ): Promise<Partial<Owner> | undefined> {
    const owner = ownerChanges(changes);
    const isTaken = !!owner.phone && owner.phone === this.taken;
    const answer: CorrectedOwner | undefined = await (isTaken
      ? this.ownerService.takePhone({ id, ...owner }, write)
      : this.ownerService.updateOwner({ id, ...owner }, write));
    this.isConfirmed = !!answer;
    if (answer?.newLinkTo) void this.offerLink(answer, answer.newLinkTo);
    return answer ?? owner;
  }

  /** The links that the customer has got don't work any more. That matters also on the next screen. */
  private async offerLink(owner: Owner, repairId: number): Promise<void> {
    await this.moment.pause();
    const question = this.translate.translateRef('LBL.OWNER_VEHICLE.LINKS_ENDED');
    const name = asMarkup(personName(owner) || this.phoneText(owner.phone));
    const body = question.replaceAll('{name}', () => name);
    if (await this.confirm.decide('LBL.OWNER_VEHICLE.NEW_LINK', body)) {
      await this.task.run(() => this.chats.sendNewLink(repairId));
    }
  }

  /** Unless something is still unsaved, which was told already. Without an answer the first vehicle shows instead. */
  async tellSaved(isWaiting = this.moment.hold()): Promise<void> {
    if (this.isChanged()) return;
    if (this.isConfirmed) return this.toast.successPopup('Owner updated successfully');
    await this.moment.pause();
    if (isWaiting()) this.vehicles.select(this.vehicles.tabs()[0]);
  }

  isChanged(): boolean {
    if (this.stored()) return this.customer.isChanged() || this.prices.isChanged();
    const value = this.customer.value();
    return Object.values(without(this.customer.changes(), unchangedIn(value, this.asked))).some(Boolean);
  }

  draft(): CustomerDraft {
    return { customer: this.record.draft(), prices: this.prices.changes() };
  }

  resume({ customer, prices }: CustomerDraft): void {
    if (customer) this.record.resume(customer);
    this.prices.value.update((value) => ({ ...value, ...prices }));
  }

  // The customer's prices with this shop

  /** Those of a new customer. They are nobody's choice, and never sent. */
  private startPrices(): void {
    this.prices.load({ priceCalc: String(this.firstPriceCalc() ?? ''), shopRateId: '' });
  }

  private firstPriceCalc(): number | undefined {
    return this.choices.priceCalcs()[0]?.id;
  }

  /** A customer without a calculation gets the shop's first one. What the user has chosen meanwhile stays. */
  private async checkConnections(ownerId: number): Promise<void> {
    await this.task.run(async () => {
      const connection = await this.ownerService.getConnectionCheck(ownerId);
      this.prices.accept(pricesOf(connection));
      const pricecalcId = this.firstPriceCalc();
      if (connection.pricecalcId || !pricecalcId) return;
      this.prices.accept(pricesOf(await this.ownerService.updateConnection({ ...connection, pricecalcId }, {})));
    });
  }

  /** The server's record is read anew: nothing but the user's choice may change in it. */
  private async savePrices(ownerId: number): Promise<true> {
    if (!this.prices.isChanged()) return true;
    const sent = this.prices.value();
    const changes = connectionChanges(this.prices.changes());
    const connection = await this.ownerService.getConnectionCheck(ownerId);
    const answer = await this.ownerService.updateConnection({ ...connection, ...changes }, {});
    this.prices.accept(pricesOf(answer), sent);
    return true;
  }
}

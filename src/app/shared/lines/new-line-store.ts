import { computed, DestroyRef, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { type Event, NavigationCancel, NavigationEnd, NavigationError, Router } from '@angular/router';
import { RepairItemService } from '#core/clients/repair-item.service';
import { RepairService } from '#core/clients/repair.service';
import { DISCARDED } from '#core/http/api-error';
import { newRequestId } from '#core/http/request-id';
import { injectNewDay } from '#core/new-day';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TypedTexts } from '#core/storage/typed-texts';
import { TranslateService } from '#core/translate/translate.service';
import type { Concern, RepairItemWithConcerns } from '#model/concern';
import type { RepairItem, RepairItemType } from '#model/repair';
import { isQuote } from '#model/repair-status';
import { MessageModalService } from '../message/message-modal.service';
import { RepairStore } from '#shared/repair/repair-store';
import { filter, firstValueFrom } from 'rxjs';
import type { ConcernGroup } from './rules/concern-groups';
import { fieldsOf, formOf, isBehindMore, type LineForm, type NewLine, unreadIn } from './rules/line-form';
import { END_OF_GROUP, groupTitle } from './rules/line-groups';
import { formatAmount, getDefaultValue } from './rules/line-numbers';

/** A line, the two ends of a group or a group of maintenance that the server hasn't got yet. */
export interface SentLines {
  /** Of their request: sent again under the same one, they are there only once. */
  key: string;
  lines: NewLine[];
  /** What the row said; maintenance has never been there. */
  form?: LineForm;
  /** The maintenance that the lines are for. */
  concerns?: Concern[];
  isFailed: boolean;
}

/** What was typed and isn't on the server, as plain data. */
export interface NewLineDraft {
  type: RepairItemType;
  /** Without a price that nobody has typed: on another day it is another one. */
  form: Omit<LineForm, 'workPrice'> & Partial<LineForm>;
  concernId: number | null;
  inspectionId: number | null;
  sent: readonly SentLines[];
}

/** What was typed when another screen was opened, and the last line that there was if that screen may make one of it. */
interface HandedOver {
  newLine: NewLineDraft;
  lastId?: number;
}

const blank = { type: 'L', status: 'SG', workDescription: '', workHours: 1, qty: 1, qtyUom: 'EA' } as const;

/** What maintenance starts from. */
const maintenance = { status: 'SG', workPrice: 50, workHours: 1 } as const;

/** A template's line gets the rate of the day on which it is added: as it is written, it shows that of a Monday. */
const ORDINARY_DAY = new Date(2024, 0, 1);

const isOver = (event: Event) =>
  event instanceof NavigationEnd || event instanceof NavigationCancel || event instanceof NavigationError;

/** The empty row below the lines, and what was typed there and is on its way to the server. */
@Injectable()
export class NewLineStore {
  private readonly repair = inject(RepairStore);
  private readonly orders = inject(RepairService);
  private readonly itemClient = inject(RepairItemService);
  private readonly messages = inject(MessageModalService);
  private readonly translate = inject(TranslateService);
  private readonly typedTexts = inject(TypedTexts);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);
  private readonly screen = inject(DestroyRef);

  readonly type = signal<RepairItemType>('L');
  readonly form = signal(formOf(blank));
  readonly concernId = signal<number | null>(null);
  /** The template of an inspection. */
  readonly inspectionId = signal<number | null>(null);
  readonly isMoreShown = signal(false);
  /** Shown below the lines that are there. */
  readonly sent = signal<readonly SentLines[]>([]);

  private readonly today = injectNewDay();
  /** What the rates say for the type today. */
  private readonly price = computed(() => {
    const rates = this.repair.rates() ?? this.repair.shop();
    const day = this.repair.isTemplate() ? ORDINARY_DAY : this.today();
    return formatAmount(getDefaultValue(this.type(), rates, day));
  });
  /** Something would be lost. */
  readonly isTyped = computed(() => {
    const form = this.form();
    if (this.isHandedOver() || (form === this.leftOut() && this.repair.isFinished())) return false;
    return !!(form.workDescription.trim() || form.notes.trim());
  });
  private readonly leftOut = signal<LineForm | undefined>(undefined);
  private readonly isHandedOver = signal(false);

  constructor() {
    effect(() => {
      if (this.isTyped() || this.type() !== 'L') void untracked(() => this.repair.readRates());
    });
    let former = this.form().workPrice;
    // The rates may come after the row; a typed price stays.
    effect(() => {
      const price = this.price();
      if (untracked(this.form).workPrice === former) this.change({ workPrice: price });
      former = price;
    });
    const left = this.typedTexts.read<HandedOver>(this.key);
    this.typedTexts.keep(this.key, null);
    // An estimate or a part has made a line of the text; a reading knows nothing of it, nor what a colleague has typed.
    const isFound = ({ type, partNumber, laborId, maintenanceId }: RepairItem) => {
      if (left?.newLine.type !== 'P') return !!laborId || !!maintenanceId;
      // A quote doesn't name the number.
      return type === 'P' && (!!partNumber || isQuote(this.repair.repair()!));
    };
    const isOwn = ({ addedBy }: RepairItem) => addedBy === this.storage.getWorker()?.id;
    const isMade = (item: RepairItem) => item.id > (left?.lastId ?? Infinity) && isOwn(item) && isFound(item);
    if (left && (left.newLine.type === 'LD' || !this.repair.items().some(isMade))) this.resume(left.newLine);
  }

  private get key(): string {
    return `newLine ${this.repair.repair()?.id}`;
  }

  private get lastId(): number {
    return Math.max(0, ...this.repair.items().map(({ id }) => id));
  }

  change(fields: Partial<LineForm>): void {
    this.form.update((form) => ({ ...form, ...fields }));
  }

  setNewItemType(type: RepairItemType): void {
    this.type.set(type);
    this.change({ workPrice: this.price(), discountType: null, discountPercent: null });
  }

  /** By its user's own word: nobody misses it once the repair is finished. */
  leaveOut(): void {
    this.leftOut.set(this.form());
  }

  private empty(): void {
    this.type.set('L');
    this.form.set({ ...formOf(blank), workPrice: this.price() });
    this.concernId.set(null);
    this.inspectionId.set(null);
    this.isMoreShown.set(false);
  }

  // Concerns

  linkConcernToNew(concern: Concern, takesDescription = false): void {
    this.concernId.set(concern.id);
    if (takesDescription) this.change({ workDescription: concern.issueDescription });
  }

  forgetConcern(id: number): void {
    if (this.concernId() === id) this.concernId.set(null);
  }

  // Adding

  /** The row is empty again at once; false when something is missing in it, which is told. */
  addRepairItem(asGroup = false): boolean {
    if (!this.repair.mayCreate()) return false;
    const form = this.form();
    const fields = fieldsOf(form);
    const type = this.type();
    if (!form.workDescription.trim()) return this.warn('LBL.REPAIR.REQUIRED_FIELDS');
    const unread = unreadIn(form);
    if (unread) {
      if (isBehindMore(unread)) this.isMoreShown.set(true);
      return false;
    }
    if (this.repair.isTaxMissing({ type, workTax: fields.workTax!, workDescription: form.workDescription })) {
      this.isMoreShown.set(true);
      return false;
    }
    if (!this.repair.mayTax(fields)) return false;
    const line = {
      ...fields,
      repairId: this.repair.repair()!.id,
      type,
      status: form.status,
      workDescription: form.workDescription,
      concernId: this.concernId(),
      inspectionId: this.inspectionId(),
    };
    const lines: NewLine[] = asGroup
      ? [
          { ...line, type: 'GH_START', workDescription: groupTitle(form.workDescription) },
          { ...line, type: 'GH_END', workDescription: END_OF_GROUP },
        ]
      : [line];
    this.begin({ lines, form });
    this.empty();
    return true;
  }

  /** A title, and a line for everything that falls due. */
  addFromMaintenance({ title = '', concerns }: ConcernGroup): void {
    const isOnItsWay = this.sent().some((sent) => sent.concerns?.[0].id === concerns[0].id);
    if (isOnItsWay || !this.repair.mayCreate()) return;
    const lines = concerns.map(({ id, issueDescription }) => ({
      ...maintenance,
      type: 'L' as const,
      workDescription: issueDescription,
      concernId: id,
    }));
    this.begin({ lines: [{ ...maintenance, type: 'GH', workDescription: title }, ...lines], concerns });
  }

  private begin(lines: Pick<SentLines, 'lines' | 'form' | 'concerns'>): void {
    const sent = { ...lines, key: newRequestId(), isFailed: false };
    this.sent.update((all) => [...all, sent]);
    void this.send(sent);
  }

  private warn(text: string): false {
    const title = this.repair.isTemplate() ? 'LBL.REPAIR.ADD_TEMPLATE_ITEM' : 'LBL.REPAIR.ADD_REPAIR_ITEM';
    this.messages.warning(this.translate.translateRef(title), text);
    return false;
  }

  private async send(sent: SentLines): Promise<void> {
    const isAdded = await this.repair.add(async () => {
      try {
        const added = await this.create(sent);
        this.discard(sent);
        this.repair.take(added);
        return true;
      } catch (failure) {
        if (failure === DISCARDED) this.discard(sent);
        throw failure;
      }
    });
    if (isAdded) return;
    this.sent.update((all) => all.map((other) => (other.key === sent.key ? { ...sent, isFailed: true } : other)));
  }

  /** All of them, or none. */
  private async create(sent: SentLines): Promise<RepairItem[]> {
    const write = { id: sent.key };
    const [line, end] = sent.lines;
    if (sent.concerns) return this.orders.addConcernsItemToRepair(this.groupOf(line, sent.concerns), write);
    return end
      ? this.itemClient.addRepairItems(sent.lines, undefined, write)
      : [await this.itemClient.addRepairItem(line, write, { typedFor: Number(sent.form?.typedFor) || undefined })];
  }

  private groupOf(title: NewLine, concerns: Concern[]): RepairItemWithConcerns {
    const { id, workerId } = this.repair.repair()!;
    return {
      ...maintenance,
      repairId: id,
      lineNo: this.repair.items().length,
      type: 'GH',
      workDescription: title.workDescription,
      workerId,
      qty: null,
      qtyUom: 'EA',
      workTax: '',
      notes: '',
      notesPrint: null,
      timeDone: null,
      concernId: null,
      orderId: null,
      partNumber: null,
      manufacturer: null,
      inspectionId: null,
      concerns,
    };
  }

  /** Once more, after a refusal. */
  async sendAgain(sent: SentLines): Promise<void> {
    const again = { ...sent, isFailed: false };
    this.sent.update((all) => all.map((other) => (other === sent ? again : other)));
    await this.send(again);
  }

  /** Back into the row, to be mended there. */
  takeBack(sent: SentLines): void {
    if (!sent.form) return;
    this.discard(sent);
    const [{ type, concernId, inspectionId }, end] = sent.lines;
    this.type.set(end ? 'GH' : type);
    this.form.set(sent.form);
    this.concernId.set(concernId ?? null);
    this.inspectionId.set(inspectionId ?? null);
  }

  discard({ key }: SentLines): void {
    this.sent.update((all) => all.filter((other) => other.key !== key));
  }

  /** The screen that is opened goes on with what was typed. Whoever comes back without a choice types on here. */
  async handOver<T>(open: () => Promise<T>, isForLine = true): Promise<T> {
    this.isHandedOver.set(true);
    const lastId = isForLine ? this.lastId : undefined;
    const handedOver: HandedOver = { newLine: { ...this.draft(), sent: [] }, lastId };
    this.typedTexts.keep(this.key, handedOver);
    try {
      return await open();
    } finally {
      this.isHandedOver.set(false);
      if (!this.screen.destroyed) this.typedTexts.keep(this.key, null);
    }
  }

  /** After a click that may lead to something about the car: whoever looks it up types on here, too. */
  async lookAway(): Promise<void> {
    if (!this.router.currentNavigation() || !this.isTyped()) return;
    await this.handOver(() => firstValueFrom(this.router.events.pipe(filter(isOver))), false);
  }

  // Leaving the page

  isUnsaved(): boolean {
    return this.isTyped() || this.sent().length > 0;
  }

  async sendAll(): Promise<void> {
    const failed = this.sent().filter(({ isFailed }) => isFailed);
    await Promise.all(failed.map((sent) => this.sendAgain(sent)));
  }

  draft(): NewLineDraft {
    const { workPrice, ...form } = this.form();
    return {
      type: this.type(),
      form: workPrice === this.price() ? form : { ...form, workPrice },
      concernId: this.concernId(),
      inspectionId: this.inspectionId(),
      sent: this.sent(),
    };
  }

  resume({ type, form, concernId, inspectionId, sent }: NewLineDraft): void {
    this.type.set(type);
    this.form.set({ ...formOf(blank), workPrice: this.price(), ...form });
    this.concernId.set(concernId);
    this.inspectionId.set(inspectionId);
    this.sent.set(sent);
    for (const lines of sent.filter(({ isFailed }) => !isFailed)) void this.send(lines);
  }
}

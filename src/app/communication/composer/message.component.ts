import {
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  type OnDestroy,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { RouterLink } from '@angular/router';
import { ChatService } from '#core/clients/chat.service';
import type { ReplacementData } from '#core/clients/placeholders';
import { RepairService } from '#core/clients/repair.service';
import { toApiError } from '#core/http/api-error';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { MessageMediaType, MessagePlaceholder } from '#model/chat';
import { personName } from '#model/names';
import { realPhone } from '#model/owner';
import { AppSection } from '#model/worker';
import { injectLatestRepair } from '#shared/chat/latest-repair';
import { PlaceholderListComponent } from '#shared/chat/placeholder-list.component';
import { injectStart, StartsHereDirective } from '#shared/controls/starts-here.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { MediaSender } from '#shared/media/media-sender';
import { MediaComponent } from '#shared/media/media.component';
import { PhonePipe } from '#shared/phone/phone.pipe';
import type { MessageDraft } from './message-draft';

type Tab = 'email' | 'message' | 'sms' | 'push';

const tabs: readonly { name: Tab; label: string; type: MessageMediaType }[] = [
  { name: 'email', label: 'LBL.COMMC_PAGE.NEW_EMAIL', type: 'EMAIL' },
  { name: 'message', label: 'LBL.COMMC_PAGE.NEW_MESSAGE', type: 'KVX_MSG' },
  { name: 'sms', label: 'LBL.COMMC_PAGE.NEW_SMS', type: 'SMS' },
  { name: 'push', label: 'LBL.COMMC_PAGE.NEW_PUSH', type: 'PUSH_NTF' },
];
const SIZE_OF_SMS = 100;
/** Among the placeholders. A text message has no room for the long address of a repair's page. */
const PUBLIC_LINK = 4;
/** Status, sums and what was paid. */
const CHANGING = [7, 9, 10, 22, 23, 24, 25];
const NO_VALUE = ' - ';

/** Writes one message to a customer, by any way, from a template or freely. */
@Component({
  selector: 'kvx-message',
  imports: [
    IconComponent,
    LabelEditComponent,
    MediaComponent,
    PhonePipe,
    PlaceholderListComponent,
    RouterLink,
    StartsHereDirective,
    TranslatePipe,
  ],
  templateUrl: './message.component.html',
  styleUrl: './message.component.scss',
  host: { class: 'card', '(document:visibilitychange)': 'keep()' },
})
export class MessageComponent implements OnDestroy {
  readonly draft = input.required<MessageDraft>();
  readonly replacementData = input.required<ReplacementData>();
  /** Before, a template would greet nobody. */
  readonly isAboutRead = input.required<boolean>();
  /** After a message was sent: the messages have to be read anew. */
  readonly onSearchByFilters = output<boolean>();

  private readonly chatService = inject(ChatService);
  private readonly repairs = inject(RepairService);
  private readonly latest = injectLatestRepair();
  private readonly permissions = inject(PermissionService);
  private readonly files = inject(MediaSender);
  private readonly toast = inject(ToastService);
  private readonly task = injectTask();
  private readonly destroyRef = inject(DestroyRef);
  private readonly text = viewChild.required<ElementRef<HTMLTextAreaElement>>('text');
  private readonly fields = viewChild.required<ElementRef<HTMLElement>>('fields');
  private readonly start = injectStart();

  protected readonly tabs = tabs;
  protected readonly realPhone = realPhone;
  /** The way that the draft found here was to take. */
  protected readonly currentTab = linkedSignal<Tab>(() => {
    const draft = this.draft();
    draft.isRead();
    return untracked(() => tabs.find(({ type }) => type === draft.dataMessage().mediaType)?.name ?? 'email');
  });
  protected readonly tab = computed(() => tabs.find(({ name }) => name === this.currentTab())!);
  protected readonly dataMessage = computed(() => this.draft().dataMessage());
  private readonly templates = injectRead({
    params: () => true,
    load: () => this.chatService.getMessagesTemplates(),
    initial: [],
  });
  protected readonly templatesTab = computed(() =>
    this.templates.value().filter(({ mediaType }) => mediaType === this.tab().type),
  );
  protected readonly isSmsBig = computed(
    () => this.currentTab() === 'sms' && this.dataMessage().body.length > SIZE_OF_SMS,
  );
  /** Nothing can be typed that an answer would take away. */
  private readonly isFilling = signal(false);
  protected readonly isBusy = computed(() => !this.draft().isRead() || this.draft().isEnding() || this.isFilling());
  /** A file may still be on its way to the message that it belongs to. */
  protected readonly isSending = computed(() => this.draft().isEnding() || this.files.busy());
  protected readonly hasFiles = signal(false);
  /** The text field that placeholders go into, once it had the focus. */
  private lastFocused?: HTMLTextAreaElement;
  /** The texts before the placeholders that wait for the latest values, in the order of their clicks. */
  private places: { before: string }[] = [];
  /** What stood there before the first template took its place. */
  private typed?: { draft: MessageDraft; text: { subject: string; body: string } };

  private readonly repair = linkedSignal(() => this.replacementData().repair);
  /** Shortened for this message, or the one that the repair has. */
  private readonly customerUrl = linkedSignal(() => this.replacementData().repair?.customerUrl);

  protected readonly recipient = computed(() => personName(this.replacementData().owner));

  constructor() {
    // What was written to one customer is saved before the next one's draft takes its place.
    effect((onCleanup) => {
      const draft = this.draft();
      onCleanup(() => {
        if (untracked(() => draft.isChanged() && draft.dataMessage().body)) void this.createNewMessage(draft);
      });
    });
    // Typed before the page was loaded anew, or left of a draft that another device has sent or discarded.
    effect(() => {
      if (this.draft().isMissing()) untracked(() => void this.createNewMessage());
    });
  }

  /** A browser in the background may never come back. */
  protected keep(): void {
    if (document.hidden && this.draft().isChanged()) void this.createNewMessage();
  }

  ngOnDestroy(): void {
    void this.createNewMessage();
  }

  // Typing

  protected write(changes: { subject?: string; body?: string }): void {
    this.draft().write({ ...changes, mediaType: this.tab().type });
    this.fillInputs();
  }

  private fillInputs(): void {
    if (this.draft().fillInputs()) void this.createNewMessage();
  }

  private async createNewMessage(draft = this.draft()): Promise<void> {
    if (draft === this.draft()) draft.write({ mediaType: this.tab().type });
    const wasSent = await this.task.run(() => draft.save());
    if (wasSent) this.searchByFilters();
  }

  protected focusTextArea(): void {
    this.lastFocused = this.text().nativeElement;
  }

  protected changeTab(tab: Tab): void {
    this.currentTab.set(tab);
    this.draft().isLocked.set(false);
    this.lastFocused = undefined;
    this.fillInputs();
  }

  // From templates and placeholders

  private replacementTemplatePhrase(text: string): string {
    const known = this.repair();
    const repair = known && { ...known, customerUrl: this.customerUrl() };
    return this.chatService.replacementTemplatePhrase(text, { ...this.replacementData(), repair });
  }

  private async catchUp(): Promise<void> {
    const known = this.repair();
    const latest = known && (await this.latest(known));
    if (latest?.id === this.draft().repairId) this.repair.set(latest);
  }

  protected async changeTemplate(id: string): Promise<void> {
    const draft = this.draft();
    const { subject, body } = this.dataMessage();
    if (!draft.template()) this.typed = { draft, text: { subject, body } };
    draft.template.set(id);
    const template = this.templatesTab().find((candidate) => String(candidate.id) === id);
    if (!template) return this.write(this.typed?.draft === draft ? this.typed.text : { subject: '', body: '' });
    this.isFilling.set(true);
    await Promise.all([this.catchUp(), this.shortenLink()]);
    this.isFilling.set(false);
    // Another repair has been chosen meanwhile.
    if (draft !== this.draft()) return;
    this.write({
      subject: this.currentTab() === 'email' ? (template.subject ?? '') : '',
      body: this.replacementTemplatePhrase(template.message),
    });
  }

  private async shortenLink(): Promise<void> {
    const { repair, ownerPubtoken, repairLink } = this.replacementData();
    if (!repair || !ownerPubtoken?.token || !repairLink) return;
    const customerUrl = (await this.task.run(() => this.chatService.getShortLink(repairLink))) ?? '';
    if (this.replacementData().repair?.id !== repair.id) return;
    this.customerUrl.set(customerUrl);
    // The message has the link, whether or not the repair keeps it.
    this.repairs.updateRepairTemplate({ id: repair.id, customerUrl }, {}).catch(() => undefined);
  }

  protected async addPhrase({ code, value: placeholder }: MessagePlaceholder): Promise<void> {
    const draft = this.draft();
    const place = { before: this.dataMessage().body.slice(0, this.lastFocused?.selectionStart) };
    this.places.push(place);
    if (code === PUBLIC_LINK && this.currentTab() === 'sms' && !this.customerUrl()) await this.shortenLink();
    if (CHANGING.includes(code)) await this.catchUp();
    const { before } = place;
    const later = this.places.slice(this.places.indexOf(place) + 1);
    this.places = this.places.filter((other) => other !== place);
    if (draft !== this.draft()) return;
    const filled = this.replacementTemplatePhrase(placeholder);
    const value = filled === placeholder ? NO_VALUE : filled;
    // What was clicked next comes behind it.
    for (const other of later) {
      if (other.before.startsWith(before)) other.before = `${before}${value} ${other.before.slice(before.length)}`;
    }
    const { body } = this.dataMessage();
    const field = this.lastFocused;
    if (!body) return this.write({ body: value });
    // Its writer may have gone on behind it meanwhile, or elsewhere.
    const start = body.startsWith(before) ? before.length : (field?.selectionStart ?? body.length);
    const text = `${body.slice(0, start)}${value} ${body.slice(start)}`;
    if (!field) return this.write({ body: text });
    const { selectionStart: caret, scrollTop } = field;
    const end = caret < start ? caret : caret + value.length + 1;
    this.draft().write({ body: text });
    field.value = this.dataMessage().body;
    field.setSelectionRange(end, end);
    if (!document.activeElement?.matches('input, textarea')) field.focus({ preventScroll: true });
    field.scrollTop = scrollTop;
  }

  // Sending

  protected async sendData(): Promise<void> {
    const draft = this.draft();
    if (!draft.lastMessageId() || this.isSending()) return;
    if (!this.dataMessage().body.trim()) return this.text().nativeElement.focus();
    if (!this.permissions.canUpdate(AppSection.QUOTAS_AND_REPAIRS)) return;
    const { owner } = this.replacementData();
    if (this.currentTab() === 'email' && owner && !owner.email) {
      return this.toast.warningToast('', 'LBL.COMMC_COMP.EMAIL_VALID_TEXT');
    }
    if (this.isSmsBig()) return this.toast.warningToast('', 'LBL.COMMC_COMP.SMS_VALID_TEXT');
    const { unsent } = this.files;
    if (unsent().some(({ record }) => record.recordTable === 'chat' && record.recordId === draft.lastMessageId())) {
      return this.toast.warningToast('', 'LBL.MEDIA.MISSING');
    }
    draft.write({ mediaType: this.tab().type });
    try {
      const isSent = await draft.send(owner?.id, this.files.awaited('chat', draft.lastMessageId()!));
      if (!isSent) void this.createNewMessage(draft);
      this.searchByFilters();
      this.start(this.fields().nativeElement);
    } catch (failure) {
      draft.isLocked.set(true);
      this.toast.warningToast('', this.toast.errorText(toApiError(failure)));
    }
  }

  /** The user may have left before the answer came. */
  private searchByFilters(): void {
    if (!this.destroyRef.destroyed) this.onSearchByFilters.emit(false);
  }

  protected async reset(): Promise<void> {
    await this.task.run(() => this.draft().reset());
    this.start(this.fields().nativeElement);
  }
}

import { afterNextRender, Component, computed, DestroyRef, effect, inject, Injector, signal } from '@angular/core';
import { ActivatedRoute, RouterLink } from '@angular/router';
import type { ReplacementData } from '#core/clients/placeholders';
import { injectChatNews } from '#core/notifications/chat-news';
import { toApiError } from '#core/http/api-error';
import { injectRead } from '#core/read';
import { ToastService } from '#core/toast/toast.service';
import { personName, vehicleName } from '#model/names';
import type { Repair } from '#model/repair';
import { injectChatMedia } from '#shared/chat/chat-media';
import { ReadMarks } from '#shared/chat/read-marks';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { BackToDirective } from '#shared/leaving/back-to.directive';
import { ScreenComponent } from '#shared/screen/screen.component';
import { type CommunicationRepairOption, CommunicationService, type MessagesOfRepair } from './communication.service';
import { MessageComponent } from './composer/message.component';
import { MessageDrafts } from './composer/message-drafts';
import { CommunicationHistoryListComponent } from './history/history-list.component';
import { type DataFilter, emptyFilter } from './message-filter';

const PAGE_SIZE = 7;
const TRY_AGAIN = 5000;

/** All messages about a repair, and room to write long ones. Other repairs can be chosen in the filter. */
@Component({
  selector: 'kvx-communication',
  imports: [
    BackToDirective,
    CommunicationHistoryListComponent,
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    MessageComponent,
    RouterLink,
    ScreenComponent,
  ],
  providers: [ReadMarks],
  templateUrl: './communication.component.html',
  host: { '(document:pointerdown)': 'marks.markNews()', '(document:focusin)': 'marks.markNews()' },
})
export class CommunicationComponent {
  private readonly communicationService = inject(CommunicationService);
  private readonly drafts = inject(MessageDrafts);
  protected readonly marks = inject(ReadMarks);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  private readonly toast = inject(ToastService);

  /** The repair that the screen was opened for, whichever is chosen. */
  protected readonly stateRepairId = Number(inject(ActivatedRoute).snapshot.paramMap.get('repairId'));
  protected readonly dataFilter = signal(emptyFilter(this.stateRepairId));
  /** What the messages on the screen were found with. */
  private readonly search = signal(this.dataFilter());
  private openedRepair?: number;
  private nextTry?: ReturnType<typeof setTimeout>;

  protected readonly history = injectRead({
    params: this.search,
    load: (search) => this.load(search),
    initial: null,
  });
  protected readonly statuses = signal<readonly CommunicationRepairOption[]>([]);

  protected readonly mediaAttachments = injectChatMedia(
    () => this.search().repairStatus,
    () => this.autoCommunicationData().length,
  );
  private readonly pageCount = signal(1);
  /** Nothing while another repair's messages are still to come. */
  private readonly found = computed(() => {
    const found = this.history.value();
    return found?.currentRepair.id === this.search().repairStatus ? found : null;
  });
  protected readonly autoCommunicationData = computed(
    () => this.found()?.messages.filter(({ timeSend }) => timeSend) ?? [],
  );
  protected readonly outputCommunicationData = computed(() =>
    this.autoCommunicationData().slice(-PAGE_SIZE * this.pageCount()),
  );

  protected readonly draft = computed(() => this.drafts.of(this.search().repairStatus));
  private readonly about = signal<ReplacementData>({});
  /** Nothing of another repair ever gets into a message. */
  protected readonly replacementData = computed(() =>
    this.about().repair?.id === this.draft().repairId ? this.about() : {},
  );
  private readonly askedAbout = signal<number | undefined>(undefined);
  /** Whatever a template speaks of is there, as far as it can be had. */
  protected readonly isAboutRead = computed(() => this.askedAbout() === this.draft().repairId);
  protected readonly belongsTo = computed(() => {
    const { vehicle, owner } = this.replacementData();
    return [vehicleName(vehicle), personName(owner)];
  });

  constructor() {
    injectChatNews((repairId) => {
      const search = this.search();
      if (!repairId || repairId === search.repairStatus) this.search.set({ ...search });
    });
    // The newest message and the field below it are what one comes for.
    const opened = effect(() => {
      if (!this.history.value()) return;
      opened.destroy();
      const show = () =>
        [...document.querySelectorAll('kvx-history-list tr')].at(-1)?.scrollIntoView({ block: 'center' });
      afterNextRender(show, { injector: this.injector });
    });
  }

  private async load(search: DataFilter): Promise<MessagesOfRepair | null> {
    const { repairStatus: repairId } = search;
    const isOpened = this.openedRepair !== repairId;
    this.openedRepair = repairId;
    const read = () => this.communicationService.getMessageOfRepairByRepairId(repairId, search);
    const answer = await this.drafts.of(repairId).read(read, isOpened);
    if (repairId === this.search().repairStatus) void this.fillAbout(answer.currentRepair);
    return answer;
  }

  /** What is missing is asked for again by itself, and silently, until it is there. */
  private async fillAbout(repair: Repair, isAgain = false): Promise<void> {
    clearTimeout(this.nextTry);
    const isShown = () => !this.destroyRef.destroyed && this.search().repairStatus === repair.id;
    this.about.update((former) => (former.repair?.id === repair.id ? { ...former, repair } : { repair }));
    const accept = (news: ReplacementData) => {
      if (isShown()) this.about.update((data) => ({ ...data, ...news }));
    };
    const end = () => isShown() && this.askedAbout.set(repair.id);
    try {
      await Promise.all([
        this.communicationService.getReplacementData(repair, accept).finally(end),
        this.fillStatuses(repair),
      ]);
    } catch (failure) {
      if (!isAgain) this.toast.errorPopupApi(toApiError(failure));
      if (isShown()) this.nextTry = setTimeout(() => void this.fillAbout(repair, true), TRY_AGAIN);
    }
  }

  private async fillStatuses(repair: Repair): Promise<void> {
    if (!this.statuses().length) this.statuses.set(await this.communicationService.getRepairsId(repair));
  }

  /** With `more` the next older page, else everything anew. */
  protected searchByFilters(more = false): void {
    if (more) this.pageCount.update((count) => count + 1);
    else {
      this.pageCount.set(1);
      this.search.set({ ...this.dataFilter() });
    }
  }
}

import { Component, computed, inject, input, model, output, signal } from '@angular/core';
import type { Read } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { ChatMessage } from '#model/chat';
import { UnreadEndDirective } from '#shared/chat/read-marks';
import { DayPipe } from '#shared/controls/day.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { Column } from '#shared/list/column';
import { ListSlotDirective } from '#shared/list/list-slot.directive';
import { ListComponent } from '#shared/list/list.component';
import { MediaComponent } from '#shared/media/media.component';
import type { CommunicationRepairOption } from '../communication.service';
import { type DataFilter, emptyFilter, periods } from '../message-filter';

const types = [
  { value: 'ALL', label: 'LBL.COMMC_PAGE.All', isAll: true },
  { value: 'KVX_MSG', label: 'LBL.COMMC_PAGE.MSG' },
  { value: 'EMAIL', label: 'LBL.COMMC_PAGE.EMAIL' },
  { value: 'SMS', label: 'LBL.COMMC_PAGE.SMS' },
  { value: 'PUSH_NTF', label: 'LBL.COMMC_PAGE.PUSH' },
];
const direction = [
  { value: 'ALL', label: 'LBL.COMMC_PAGE.ALL_DIR', isAll: true },
  { value: 'TO_OWNER', label: 'LBL.COMMC_PAGE.TO_OWNER' },
  { value: 'TO_MECH', label: 'LBL.COMMC_PAGE.TO_MECH' },
];
const dates = Object.entries(periods).map(([code, { label }]) => ({
  value: Number(code),
  label,
  isAll: code === '0',
}));

/** Sets the current repair apart from the others. */
const LINE = '-'.repeat(31);
const rowsOf: Record<string, number> = { EMAIL: 6, SMS: 3, KVX_MSG: 2, PUSH_NTF: 2 };

const phoneRow = `
  "text text arrow"
  "from type type"
  "sent sent sent"
  "read read read" / minmax(0, 1fr) auto 24px`;

/** The messages of a repair, the newest at the bottom, with the filters that they were found by. */
@Component({
  selector: 'kvx-history-list',
  imports: [
    DayPipe,
    IconComponent,
    LabelEditComponent,
    ListComponent,
    ListSlotDirective,
    MediaComponent,
    TranslatePipe,
    UnreadEndDirective,
  ],
  templateUrl: './history-list.component.html',
  styleUrl: './history-list.component.scss',
})
export class CommunicationHistoryListComponent {
  readonly statuses = input.required<readonly CommunicationRepairOption[]>();
  readonly dataFilter = model.required<DataFilter>();
  readonly read = input.required<Read<unknown>>();
  readonly outputCommunicationData = input.required<readonly ChatMessage[]>();
  readonly autoCommunicationData = input.required<readonly ChatMessage[]>();
  /** The messages that have files. */
  readonly mediaAttachments = input.required<ReadonlySet<number>>();
  /** True asks for older messages, false for a new search. */
  readonly onSearchByFilters = output<boolean>();

  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly toast = inject(ToastService);

  protected readonly phoneRow = phoneRow;
  protected readonly idOf = ({ id }: ChatMessage) => id;
  protected readonly hideFilters = signal(this.storage.get('filterStatusCommC') ?? false);
  protected readonly detailed = signal<number | null>(null);
  protected readonly hasMoreCommunications = computed(
    () => this.autoCommunicationData().length > this.outputCommunicationData().length,
  );
  protected readonly pages = computed(() => ({
    shown: signal(this.read().value() ?? undefined),
    hasMore: signal(false),
    searching: this.read().loading,
    continuing: signal(false),
    failed: this.read().failed,
    left: undefined,
    more: async () => undefined,
  }));

  protected readonly emptyText = computed(() => {
    const filter = this.dataFilter();
    const isFree = Object.entries(emptyFilter(filter.repairStatus)).every(
      ([name, value]) => filter[name as keyof DataFilter] === value,
    );
    return isFree ? 'LBL.COMMC_PAGE.NO_MESSAGES' : 'LBL.AUTOPART.NO_FOUND';
  });

  /** The current repair may be in the shop, too, and can only be chosen once. */
  private readonly repairs = computed(() =>
    this.statuses()
      .filter(({ repairId, code }) => !code || repairId !== this.statuses()[0].repairId)
      .map(({ repairId, code, label }) => ({ value: repairId, label, group: code ? LINE : undefined })),
  );

  protected readonly columns: Column<ChatMessage, DataFilter>[] = [
    {
      name: 'type',
      label: 'LBL.COMMC_PAGE.TYPE',
      width: '9%',
      least: 84,
      look: 'side',
      cell: ({ mediaType }) => this.getLabelByType(mediaType),
      filter: { name: 'type', options: () => types },
    },
    {
      name: 'sent',
      label: 'LBL.COMMC_PAGE.TIME_SEND',
      width: '12%',
      least: 100,
      filter: { name: 'send', options: () => dates },
    },
    {
      name: 'read',
      label: 'LBL.COMMC_PAGE.TIME_RECEIVE',
      width: '12%',
      least: 100,
      filter: { name: 'received', options: () => dates },
    },
    {
      name: 'from',
      width: '10.5%',
      least: 92,
      filter: { name: 'fromTo', label: 'LBL.COMMC_PAGE.FROM', options: () => direction },
    },
    { name: 'text', label: 'LBL.COMMC_PAGE.TEXT', opens: true, filter: { name: 'text' } },
    {
      name: 'repair',
      label: 'LBL.COMMC_PAGE.REPAIR_LABEL',
      width: '14%',
      least: 92,
      cell: () => this.getRepairLabelById(this.dataFilter().repairStatus),
      filter: { name: 'repairStatus', options: this.repairs },
    },
    { name: 'arrow', width: '84px', look: 'side' },
  ];

  protected getLabelByType(type: ChatMessage['mediaType']): string {
    const label = types.find(({ value }) => value === type)?.label ?? 'LBL.COMMC_PAGE.UNKN_TYPE';
    return this.translate.translateRef(label);
  }

  protected getLabelByDirection(code: ChatMessage['direction']): string {
    return this.translate.translateRef(direction.find(({ value }) => value === code)?.label ?? '');
  }

  protected getRepairLabelById(repairId: number): string {
    return this.statuses().find((option) => option.repairId === repairId)?.label ?? '';
  }

  protected getCountOfRowsTextAreaByMediaType(type: ChatMessage['mediaType']): number {
    return rowsOf[type ?? ''] ?? 2;
  }

  protected toggleCommunication({ id }: ChatMessage): void {
    this.detailed.update((open) => (open === id ? null : id));
  }

  protected filterBtn(isHidden: boolean | undefined): void {
    this.hideFilters.set(!!isHidden);
    this.storage.save('filterStatusCommC', !!isHidden);
  }

  protected cleanFilter(): void {
    const current = this.statuses()[0]?.repairId ?? this.dataFilter().repairStatus;
    this.dataFilter.set(emptyFilter(current));
    this.onSearchByFilters.emit(false);
  }

  protected warning(): void {
    this.toast.warningToast('LBL.COMMC_PAGE.WARNING', 'LBL.COMMC_PAGE.NO_CHANGE_MSG');
  }
}

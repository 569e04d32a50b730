import { Component, computed, inject, input, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { isValid } from 'date-fns/isValid';
import { parse } from 'date-fns/parse';
import { WsErrorService } from '#core/clients/ws-error.service';
import { WsErrorlogService } from '#core/clients/ws-errorlog.service';
import { injectDayText } from '#core/day-text';
import { injectRead } from '#core/read';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import {
  type ErrorLogRun as WsExecType,
  errorLogStatuses,
  type WsErrorDefinition,
  type WsErrorlogEntry,
  type WsErrorlogStatus,
} from '#model/error-log';
import { IconComponent } from '#shared/icon/icon.component';
import { MessageModalService } from '#shared/message/message-modal.service';

/** As it is kept. */
const SYNC_TIME = 'MM-dd-yyyy HH:mm';

interface WsErrorlogRow {
  data: WsErrorlogEntry;
  error?: WsErrorDefinition;
  /** The invoice or the line of the file; only the first row about it says so. */
  relatedColumn: string;
  hasLink: boolean;
}

/** A file of thousands may be wrong as a whole. */
const AT_ONCE = 500;

/** What the last run of a kind could not do, and how far the shop has dealt with it. */
@Component({
  selector: 'ws-errorlog',
  imports: [IconComponent, RouterLink, TranslatePipe],
  templateUrl: './ws-errorlog.component.html',
  styleUrl: './ws-errorlog.component.scss',
})
export class WsErrorlogComponent {
  readonly type = input.required<WsExecType>();
  readonly limitInTable = input(3);
  /** When the accounting was synchronized last, and how many repairs still wait for it. */
  readonly lastSync = input('');
  readonly countRepairs = input(0);

  private readonly log = inject(WsErrorlogService);
  private readonly definitions = inject(WsErrorService);
  private readonly message = inject(MessageModalService);
  private readonly task = injectTask();
  private readonly dayText = injectDayText();

  protected readonly statuses = errorLogStatuses;
  protected readonly isSync = computed(() => this.type() === 'QBO');
  protected readonly read = injectRead({
    params: this.type,
    load: async (type) => {
      const entries = await this.log.getErrorsByType(type);
      const errors = entries.length ? await this.definitions.getErrors(type === 'QBO' ? 'QBO' : 'IMPORT') : [];
      return toRows(entries, new Map(errors.map((error) => [error.code, error])));
    },
    initial: [],
  });
  protected readonly isShown = signal(false);
  protected readonly showTable = computed(() => this.isSync() || this.isShown());
  private readonly most = signal(0);
  protected readonly rows = computed(() => this.read.value().slice(0, Math.max(this.limitInTable(), this.most())));
  protected readonly hasMore = computed(() => this.rows().length < this.read.value().length);
  protected readonly unfolded = signal<ReadonlySet<number>>(new Set());
  /** Chosen here; the entries stay as they came. */
  private readonly chosen = signal<ReadonlyMap<number, WsErrorlogStatus>>(new Map());

  protected readonly time = computed(() => {
    const last = parse(this.lastSync(), SYNC_TIME, new Date());
    return this.dayText(isValid(last) ? last : this.read.value()[0].data.execTime, 'moment');
  });

  protected statusOf({ id, status }: WsErrorlogEntry): WsErrorlogStatus {
    return this.chosen().get(id) ?? status;
  }

  protected seeDetails(id: number): void {
    this.unfolded.update((ids) => new Set(ids.has(id) ? [...ids].filter((other) => other !== id) : [...ids, id]));
  }

  protected showMore(): void {
    this.most.update((most) => (this.hasMore() ? most + AT_ONCE : 0));
  }

  protected async changeStatus(entry: WsErrorlogEntry, status: string): Promise<void> {
    const choose = (value: WsErrorlogStatus) =>
      this.chosen.update((statuses) => new Map(statuses).set(entry.id, value));
    choose(status as WsErrorlogStatus);
    if (status === 'R4HELP') {
      const isSent = await this.task.run(async () => {
        await this.log.sendRequestForHelp(entry);
        return true;
      });
      if (!isSent) return choose('OPEN');
      this.message.info('Info', 'The request was sent for supporting. You will be contacted by email.');
    }
    await this.task.run(() => this.log.update({ ...entry, status: status as WsErrorlogStatus }));
  }
}

function toRows(entries: WsErrorlogEntry[], errors: Map<string, WsErrorDefinition>): WsErrorlogRow[] {
  const told = new Set<unknown>();
  return entries.map((data) => {
    const number = String(data.relatedColumn || '');
    const isFirst = !told.has(number);
    told.add(number);
    return {
      data,
      error: errors.get(data.errorCode),
      relatedColumn: number ? (isFirst ? number : '') : '-',
      hasLink: !!number && isFirst && data.relatedTable === 'REPAIR',
    };
  });
}

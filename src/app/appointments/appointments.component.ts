import { BreakpointObserver } from '@angular/cdk/layout';
import {
  ApplicationRef,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  linkedSignal,
  signal,
  untracked,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router, RouterLink } from '@angular/router';
import { ShopService } from '#core/clients/shop.service';
import { PlatformService } from '#core/device/platform.service';
import { Moment } from '#core/moment';
import { PermissionService } from '#core/permission/permission.service';
import { injectPlace } from '#core/place';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { ReferenceService } from '#core/translate/reference.service';
import { TranslateService } from '#core/translate/translate.service';
import type { AppointmentWeekDay } from '#model/appointment';
import type { Shop } from '#model/shop';
import type { ShopBay } from '#model/shop-bay';
import { AppSection, type Worker } from '#model/worker';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { ScreenComponent } from '#shared/screen/screen.component';
import type { CalendarPlace } from './appointment-column.component';
import type { AppointmentNames } from './appointment-texts';
import { AppointmentService } from './appointment.service';
import { AppointmentsHeaderComponent } from './appointments-header.component';
import { appointmentsHelp } from './appointments-help';
import { AppointmentsModalComponent, type BookingPlace, type LeftBooking } from './appointments-modal.component';
import { AppointmentsTableComponent } from './appointments-table.component';
import {
  bayColumn,
  type CalendarColumn,
  type CalendarPeriod,
  type CalendarType,
  formerWorkers,
  workerColumn,
} from './calendar-column';
import { addDays, type Day, injectToday, readDay, weekOf } from './clock';
import { type WorkHoursMap, workHoursOf } from './work-hours';

/** What a load has brought. */
interface LoadedWeek {
  type: CalendarType;
  days: AppointmentWeekDay[];
  workHours: WorkHoursMap;
  isNeverOpen: boolean;
}

const titles = {
  tech: { day: 'LBL.APPOINTMENT.TITLE_1', week: 'LBL.APPOINTMENT.TITLE_3' },
  bay: { day: 'LBL.APPOINTMENT.TITLE_2', week: 'LBL.APPOINTMENT.TITLE_4' },
};

/** Who works when, and where: a day or a week of some technicians or bays. */
@Component({
  selector: 'kvx-appointments',
  imports: [
    AppointmentsHeaderComponent,
    AppointmentsTableComponent,
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    RouterLink,
    ScreenComponent,
  ],
  templateUrl: './appointments.component.html',
  styleUrl: './appointments.component.scss',
  providers: [Moment],
  host: { '(window:beforeprint)': 'draw(true)', '(window:afterprint)': 'draw(false)' },
})
export class AppointmentsComponent {
  private readonly appointmentsService = inject(AppointmentService);
  private readonly shopService = inject(ShopService);
  private readonly references = inject(ReferenceService);
  private readonly dialogs = inject(DialogService);
  private readonly translate = inject(TranslateService);
  private readonly router = inject(Router);
  private readonly destroyRef = inject(DestroyRef);
  private readonly app = inject(ApplicationRef);
  private readonly moment = inject(Moment);
  private readonly permissions = inject(PermissionService);
  private readonly shopId = inject(LocalStorageService).getShopId();
  protected readonly isDevice = inject(PlatformService).isDevice();
  protected readonly videoHelpButtons = appointmentsHelp;
  protected readonly mayBook = computed(() => this.permissions.has(AppSection.APPOINTMENTS, 'myUpdate'));

  private readonly today = injectToday();
  private readonly place = injectPlace(() => ({
    day: this.currentDate() === this.today() ? undefined : this.currentDate(),
    period: this.period() === 'week' ? 'week' : undefined,
    by: this.timeType() === 'bay' ? 'bay' : undefined,
    from: this.chosenIndex() || undefined,
  }));
  protected readonly timeType = signal<CalendarType>(this.place['by'] === 'bay' ? 'bay' : 'tech');
  protected readonly period = signal<CalendarPeriod>(this.place['period'] === 'week' ? 'week' : 'day');
  /** Moves on with the day, unless another one was chosen. */
  protected readonly currentDate = linkedSignal<Day, Day>({
    source: this.today,
    computation: (today, former) => {
      if (!former) return readDay(this.place['day']) ?? today;
      return former.value === former.source ? today : former.value;
    },
  });
  protected readonly title = computed(() => titles[this.timeType()][this.period()]);

  // The columns

  protected readonly staff = injectRead<{ workers: Worker[]; bays: ShopBay[]; shop: Shop } | undefined, number>({
    params: () => this.shopId,
    load: async (shopId) => {
      const [workers, bays, shop] = await Promise.all([
        this.shopService.getWorkersByShopId(shopId),
        this.appointmentsService.getSortedShopBaysByShopId(shopId),
        this.shopService.getShop(),
      ]);
      return { workers: workers.sort((one, other) => other.id - one.id), bays, shop };
    },
    initial: undefined,
    isKept: true,
  });
  private readonly width = toSignal(inject(BreakpointObserver).observe('(max-width: 700px)'));
  /** A phone shows one that can be read. */
  private readonly limit = computed(() => (this.width()?.matches ? 1 : 3));
  /** What customers have booked with somebody or in a bay that is gone stands first, to be given to others. */
  private readonly workers = computed(() => {
    const staff = this.staff.value()?.workers ?? [];
    const nameFirst = this.translate.translateRef('LBL.APPOINTMENT.FORMER_TECH');
    const former = formerWorkers(staff, this.shown()?.days ?? []);
    return [...former.map((worker) => ({ ...worker, nameFirst: worker.nameFirst || nameFirst })), ...staff];
  });
  private readonly bays = computed(() => {
    const days = this.shown()?.days ?? [];
    const isBooked = ({ id }: ShopBay) =>
      days.some(({ data }) => data.some(({ shopBay, appointments }) => shopBay?.id === id && appointments.length));
    const bays = this.staff.value()?.bays ?? [];
    return [...bays.filter((bay) => bay.isGone && isBooked(bay)), ...bays.filter(({ isGone }) => !isGone)];
  });
  private readonly columns = computed(() =>
    this.shown()?.type === 'bay' ? this.bays().map(bayColumn) : this.workers().map(workerColumn),
  );
  protected readonly count = computed(() => this.columns().length);
  private readonly chosenIndex = signal(Number(this.place['from']) || 0);
  protected readonly currentWorkerIndex = computed(() =>
    Math.max(0, Math.min(this.chosenIndex(), this.columns().length - this.limit())),
  );
  private readonly shownColumns = computed(() =>
    this.columns().slice(this.currentWorkerIndex(), this.currentWorkerIndex() + this.limit()),
  );
  /** While the page is printed. */
  protected readonly isOnPaper = signal(false);
  /** Nobody pages on paper: all stand there, in a week one on each sheet, since a narrower column has no room for names. */
  protected readonly sheets = computed<CalendarColumn[][]>(() => {
    if (!this.isOnPaper()) return [this.shownColumns()];
    if (this.period() === 'day') return [this.columns()];
    return this.columns().map((column) => [{ ...column, shortTitle: column.title }]);
  });
  protected readonly names = computed<AppointmentNames>(() => ({
    bays: this.staff.value()?.bays ?? [],
    noBay: this.translate.translateRef('No bay'),
    statuses: this.labelsOf('APPOINTMENT.STATUS'),
    workTypes: this.labelsOf('APPOINTMENT.WORK_TYPE'),
  }));

  private labelsOf(path: string): Record<string, string> {
    return Object.fromEntries(
      this.references.getReferences(path, undefined, 'EN').map(({ code, label }) => [code, label]),
    );
  }

  // The week

  protected readonly week = injectRead<LoadedWeek | undefined, { type: CalendarType; date: Day; period: string }>({
    params: () => ({ type: this.timeType(), date: this.currentDate(), period: this.period() }),
    load: async ({ type, date }) => {
      const week = weekOf(date);
      const [appointments, timetable] = await Promise.all([
        type === 'tech'
          ? this.appointmentsService.getWorkersWeekAppointmentById(week)
          : this.appointmentsService.getShopBaysWeekAppointmentById(week),
        this.appointmentsService.getLoadWorkingHours(this.shopId),
      ]);
      const days = appointments.workerWeek ?? appointments.shopBayWeek ?? [];
      const isNeverOpen = !timetable.workHours.some(({ openTime }) => openTime);
      return { type, days, workHours: workHoursOf(timetable), isNeverOpen };
    },
    initial: undefined,
  });
  /** The former week stays until the chosen one is there. */
  protected readonly shown = linkedSignal<
    { loaded?: LoadedWeek; type: CalendarType; date: Day; period: CalendarPeriod },
    (LoadedWeek & { dates: Day[]; period: CalendarPeriod }) | undefined
  >({
    source: () => ({
      loaded: this.week.value(),
      type: this.timeType(),
      date: this.currentDate(),
      period: this.period(),
    }),
    computation: ({ loaded, type, date, period }, former) => {
      if (loaded?.type !== type || !loaded.days.some((day) => day.date === date)) return former?.value;
      return { ...loaded, period, dates: period === 'day' ? [date] : weekOf(date) };
    },
  });
  protected readonly isLate = computed(() => {
    const shown = this.shown();
    return shown?.type !== this.timeType() || !shown.dates.includes(this.currentDate());
  });
  protected readonly dates = computed(() =>
    this.period() === 'day' ? [this.currentDate()] : weekOf(this.currentDate()),
  );

  constructor() {
    // Its dialog takes this place while it is open, and leaves there what was typed.
    const unsaved = injectUnsaved<LeftBooking | null>('appointment', {
      isChanged: () => false,
      save: async () => undefined,
      draft: () => null,
      resume: (left) => left && void this.book(left.place, left),
    });
    const opening = effect(() => {
      if (!this.staff.value() || !this.shown()) return;
      opening.destroy();
      untracked(unsaved.resume);
    });
    const isNeverOpen = computed(() => !!this.week.value()?.isNeverOpen);
    effect(() => {
      if (isNeverOpen()) untracked(() => void this.askForWorkingHours());
    });
  }

  /** Without them nothing can be booked. */
  private async askForWorkingHours(): Promise<void> {
    const content = this.translate.translateRef('ERROR.APPOINTMENT.HOURS_DIALOG');
    await this.dialogs.open(
      () => import('#shared/message/message-modal.component').then((m) => m.MessageModalComponent),
      { inputs: { infoData: { title: 'LBL.MAIN.INFO', content, type: 'info' } }, size: 'modal-sm' },
    );
    await this.router.navigate(['/main/configs/working-hours']);
  }

  protected async open({ slot, timeStart, columnId }: CalendarPlace): Promise<void> {
    if (this.isLate()) return;
    const timeType = this.shown()!.type;
    const places: (Worker | ShopBay)[] = timeType === 'bay' ? this.bays() : this.workers();
    if (!slot.appointment && places.some(({ id, isGone }) => id === columnId && isGone)) return;
    const appointment = slot.appointment && this.appointmentsService.asChanged(slot.appointment);
    await this.book({ appointment, timeStart, columnId, timeType });
  }

  private async book(place: BookingPlace, left?: LeftBooking): Promise<void> {
    const [techs, { bays }, { workHours }] = [this.workers(), this.staff.value()!, this.shown()!];
    let dialog: AppointmentsModalComponent | undefined;
    // It comes with the calendar: who types right after the click loses no letter.
    await this.dialogs.open(async () => AppointmentsModalComponent, {
      inputs: { techs, bays, workHours, place, left, moment: this.moment },
      init: (component) => (dialog = component),
      size: 'modal-md',
      // What was typed isn't lost by a click beside it, nor on the way back.
      disableClose: true,
      screen: this.destroyRef,
    });
    if (!dialog?.writing) return;
    await dialog.writing;
    this.week.reload();
  }

  protected changeDay(direction: 'prev' | 'next'): void {
    const days = this.period() === 'day' ? 1 : 7;
    this.currentDate.update((date) => addDays(date, direction === 'next' ? days : -days));
  }

  protected changeType(type: CalendarType): void {
    this.timeType.set(type);
    this.chosenIndex.set(0);
  }

  protected changeIndexWorker(index: number): void {
    this.chosenIndex.set(index);
  }

  protected setDate(date: Day): void {
    this.currentDate.set(date);
    this.period.set('day');
  }

  protected reload(): void {
    this.staff.reload();
    this.week.reload();
  }

  /** The browser prints what stands there right after it has told so. */
  protected draw(isOnPaper: boolean): void {
    this.isOnPaper.set(isOnPaper);
    this.app.tick();
  }

  protected print(): void {
    window.print();
  }
}

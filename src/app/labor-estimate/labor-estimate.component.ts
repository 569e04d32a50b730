/*
 * Puts the estimate screen together from the store and the car, which it provides itself, so its
 * child components share one state that lives as long as the screen. Signals derive the title, the
 * visible operations and the text for an empty list from that state. Once the first catalog result
 * is there, the work of the calling line is opened and scrolled into view.
 */
import { BreakpointObserver } from '@angular/cdk/layout';
import { afterNextRender, Component, computed, effect, inject, Injector, signal, untracked } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { ShowMoreComponent } from '#shared/controls/show-more.component';
import { StartsHereDirective } from '#shared/controls/starts-here.directive';
import { injectRepairHeading } from '#shared/estimate/repair-heading';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { BackToDirective } from '#shared/leaving/back-to.directive';
import type { HelpItem } from '#shared/screen/help-item';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { TypeaheadDirective } from '#shared/typeahead/typeahead.directive';
import { EstimateCar } from './estimate-car';
import { EstimateGroupComponent } from './estimate-group/estimate-group.component';
import { EstimateStore } from './estimate-store';
import { FilterComponent } from './filter/filter.component';
import type { Category } from './rules/catalog';
import { hoursText } from './rules/rows';
import { SystemListComponent } from './system-list/system-list.component';

/** Finds labor times and factory maintenance for a car, and turns the chosen ones into lines of its repair. */
@Component({
  selector: 'kvx-labor-estimate',
  imports: [
    BackToDirective,
    EmptyComponent,
    EstimateGroupComponent,
    FilterComponent,
    IconButtonComponent,
    IconComponent,
    InfoButtonComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    MoneyDisplayPipe,
    ScreenComponent,
    ShowMoreComponent,
    StartsHereDirective,
    SystemListComponent,
    TranslatePipe,
    TypeaheadDirective,
  ],
  providers: [EstimateCar, EstimateStore],
  templateUrl: './labor-estimate.component.html',
  styleUrl: './labor-estimate.component.scss',
})
export class LaborEstimateComponent {
  protected readonly store = inject(EstimateStore);
  protected readonly car = this.store.car;
  private readonly translate = inject(TranslateService);
  private readonly injector = inject(Injector);
  protected readonly hoursText = hoursText;

  protected readonly videoHelpButtons: HelpItem[] = [
    {
      label: 'LBL.VIDEO.HELP.LABOR_ESTIMATES',
      icon: 'glyphicon glyphicon-film',
      href: 'URL.VIDEO.HELP.LABOR_ESTIMATES',
    },
  ];
  private readonly width = toSignal(inject(BreakpointObserver).observe('(max-width: 700px)'));
  /**
   * Counts as wide as long as the observer has given no value.
   */
  protected readonly isPhone = computed(() => !!this.width()?.matches);
  /** Whose times or schedule is shown, when it isn't the car's own. */
  protected readonly foreignSource = computed(() => {
    if (!this.car.substitute()) return '';
    const label = this.car.half() === 'labor' ? 'LBL.ESTIMATE.SCHEDULE_OF' : 'LBL.ESTIMATE.SUBSTITUTED_BY';
    return `${this.translate.translateRef(label)} ${this.car.similarVehicle()}`;
  });
  /**
   * Gives either finished text or a label key. On a phone the car moves to the subtitle, so the
   * key alone is left; with neither a car title nor a repair it stays empty.
   */
  protected readonly title = computed(() => {
    const car = this.car.title();
    if (car && !this.isPhone()) return `${this.translate.translateRef('LBL.ESTIMATE.LABORS_FOR').trim()} ${car}`;
    // Some cars are known by their plate alone.
    return car || this.car.repair.value() ? 'LBL.ESTIMATE.LABORS' : '';
  });
  private readonly heading = injectRepairHeading(this.car.repair.value);
  /** A phone has no room for the car in the title, nor for the order's number beside it. */
  protected readonly subtitle = computed(() =>
    this.isPhone() ? [this.car.title(), this.heading()[1]] : this.heading(),
  );
  /**
   * An arrow function keeps its this when it is handed on as a value.
   */
  protected readonly keywords = (text: string) => this.store.getKeywords(text);
  /**
   * The limit starts at 16 and grows by 16 with each press, so 40 operations show as 16, 32 and
   * 40. Choosing a category sets it back to 16.
   */
  protected readonly shown = computed(() => this.store.operations().slice(0, this.store.limitOperations()));
  /**
   * The store holds an empty object when no category is chosen, which is also its state after a
   * search with words.
   */
  protected readonly isShowAll = computed(() => this.store.selectedCategory().id === undefined);
  /** Other words find nothing either. */
  protected readonly isWithoutTimes = computed(() => this.store.hasNothing() && !this.car.substitute());
  /**
   * The search text is taken from the result on display, not from the search box, so the message
   * doesn't change while somebody types. An undecided vehicle comes first; after that, "not found"
   * needs both a search text and a car that has something at all.
   */
  protected readonly emptyText = computed(() => {
    if (this.car.isUndecided()) return 'LBL.SELECT_VEHICLE_DIALOG.UNDECIDED';
    const { search } = this.store.found.value() ?? {};
    return search && !this.isWithoutTimes() ? 'LBL.ESTIMATE.NOT_FOUND' : 'LBL.ESTIMATE.NO_LABOR';
  });
  /** On a phone the categories fold into the chosen one. */
  protected readonly isListOpen = signal(false);
  /**
   * A plain field, not a signal: the effect sets it without being triggered by it.
   */
  private isLineShown = false;

  constructor() {
    effect(() => {
      if (!this.store.found.value() || this.isLineShown) return;
      // Set before the work starts, so later results, such as those of a new search, don't open
      // the line again.
      this.isLineShown = true;
      // What showLine reads before its first await, such as the categories, would otherwise become
      // dependencies of this effect.
      untracked(() => void this.showLine());
    });
  }

  private async showLine(): Promise<void> {
    await this.store.openById();
    const row = this.store.lineRow();
    // Nothing is scrolled to when no line called, or its work wasn't among the rows.
    if (!row) return;
    const show = () => document.getElementById(`laborid-${row.id}`)?.scrollIntoView({ block: 'center' });
    // The rows have only just been set and have no elements until the next render. The injector is
    // passed because the injection context is gone after the await.
    afterNextRender({ read: show }, { injector: this.injector });
  }

  protected selectCategory(category: Category | null): void {
    this.store.selectCategory(category);
    this.isListOpen.set(false);
  }
}

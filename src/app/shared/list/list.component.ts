import { BreakpointObserver } from '@angular/cdk/layout';
import { NgTemplateOutlet } from '@angular/common';
import {
  afterNextRender,
  Component,
  computed,
  contentChildren,
  ElementRef,
  inject,
  input,
  model,
  output,
  signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink, type UrlTree } from '@angular/router';
import type { Pages } from '#core/pages';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { EmptyComponent } from '../controls/empty.component';
import { LoadingSpinnerComponent } from '../controls/loading-spinner.component';
import { ShowMoreComponent } from '../controls/show-more.component';
import { injectStart } from '../controls/starts-here.directive';
import { IconButtonComponent } from '../icon/icon-button.component';
import { IconComponent } from '../icon/icon.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import type { Column, FilterField } from './column';
import { FilterCommandsComponent } from './filter-commands.component';
import { FilterFieldComponent } from './filter-field.component';
import { ListSlotDirective } from './list-slot.directive';
import { OpeningRowDirective } from './opening-row.directive';

const PHONE = '(max-width: 700px)';

/**
 * A list with its headings, filters, rows and end. Rows of its own (`tr`) stand above the others, an element with
 * `listEmpty` below "Nothing found", and all else at the end.
 */
@Component({
  selector: 'kvx-list',
  imports: [
    EmptyComponent,
    FilterCommandsComponent,
    FilterFieldComponent,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    NgTemplateOutlet,
    OpeningRowDirective,
    RouterLink,
    ShowMoreComponent,
    TranslatePipe,
  ],
  templateUrl: './list.component.html',
  styleUrl: './list.component.scss',
})
export class ListComponent<Row, Filter extends object> {
  readonly columns = input.required<readonly Column<Row, Filter>[]>();
  readonly pages = input.required<Omit<Pages<unknown, unknown>, 'open' | 'search' | 'rows'>>();
  readonly rows = input.required<readonly Row[]>();
  /** What stays the same when a row's record is replaced. */
  readonly rowId = input<(row: Row) => unknown>((row) => row);
  readonly rowClass = input<(row: Row) => string>(() => '');
  /** The columns' places in a row on a phone, as a CSS grid template. Those that it doesn't name are left out. */
  readonly phone = input.required<string>();
  /** By what else the rows were searched, without a field for it. It is cleared with the filters. */
  readonly alsoBy = input('');
  readonly emptyText = input('LBL.AUTOPART.NO_FOUND');
  /** Unless one types elsewhere on the screen first. */
  readonly startsInFilter = input(true);
  readonly filter = model.required<Filter>();
  /** Given, the filters can be folded away on a wide screen too. */
  readonly hideFilters = model<boolean>();
  readonly search = output();
  /** The filters are to be emptied, and everything searched. */
  readonly clear = output();
  readonly open = output<Row>();
  /** Given, each row is a link to a screen of its own. */
  readonly address = input<(row: Row) => readonly unknown[] | UrlTree>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly translate = inject(TranslateService);
  private readonly width = toSignal(inject(BreakpointObserver).observe(PHONE));
  protected readonly isPhone = computed(() => !!this.width()?.matches);
  private readonly isOpenOnPhone = signal<boolean | undefined>(undefined);
  protected readonly showsFilters = computed(() =>
    this.isPhone() ? (this.isOpenOnPhone() ?? this.isUnasked()) : !this.hideFilters(),
  );
  /** Such a list begins with its filters. */
  private readonly isUnasked = computed(() => {
    const { shown, searching, failed } = this.pages();
    return !shown() && !searching() && !failed();
  });

  private readonly slotList = contentChildren(ListSlotDirective);
  /** Those of the component that this list stands in. */
  readonly furtherSlots = input<readonly ListSlotDirective[]>([]);
  protected readonly slots = computed(() =>
    Object.fromEntries([...this.slotList(), ...this.furtherSlots()].map((slot) => [slot.kvxSlot(), slot.template])),
  );
  /** Each link is made but once. */
  protected readonly entries = computed(() => {
    const address = this.address();
    return this.rows().map((row) => ({ row, link: address?.(row) }));
  });
  protected readonly cells = computed(() =>
    this.columns().map((column) => ({
      ...column,
      // A table takes no percentage together with a length, but a share of what is around it.
      width: column.width && `max(${column.width.replace('%', 'cqi')}, ${column.least ?? 0}px)`,
      class: `${column.name} ${column.look ?? ''} ${this.phone().match(`\\b${column.name}\\b`) ? '' : 'wide-only'}`,
    })),
  );
  /** The commands stand below the last headings, which have no filters. */
  protected readonly filtered = computed(() => {
    const last = this.columns().findLastIndex(({ filter, name }) => filter ?? this.slots()[`filter.${name}`]);
    return this.columns().slice(0, last + 1);
  });
  /** What the folded filters hold. */
  private held(isUsualTold: boolean): string {
    const texts = this.columns().map(({ filter, filterText }) =>
      filterText ? filterText(this.filter()) : filter && !filter.disabled && this.textOf(filter, isUsualTold),
    );
    return [this.alsoBy() && this.translate.translateRef(this.alsoBy()), ...texts].filter(Boolean).join(', ');
  }
  protected readonly summary = computed(() => this.held(true) || this.translate.translateRef('LBL.SHARED.UNFILTERED'));
  /** The rows are those of the search before. */
  protected readonly isFormer = computed(() => this.pages().failed() && !!this.rows().length);
  /** Nobody is to miss what isn't listed. */
  protected readonly unseen = computed(() => {
    if (this.isPhone()) return '';
    return this.showsFilters() ? this.alsoBy() && this.translate.translateRef(this.alsoBy()) : this.held(false);
  });

  constructor() {
    const start = injectStart();
    afterNextRender(() => this.startsInFilter() && start(this.element.querySelector('.filters')));
  }

  private textOf(field: FilterField<Filter>, isUsualTold: boolean): string {
    const value = this.filter()[field.name] ?? '';
    if (!field.options) return String(value);
    const option = value ? field.options().find((candidate) => candidate.value === value) : undefined;
    const isTold = option && !option.isAll && (isUsualTold || !option.isUsual);
    return isTold ? this.translate.translateRef(option.label) : '';
  }

  protected submit(): void {
    this.isOpenOnPhone.set(false);
    this.search.emit();
  }

  protected reset(): void {
    this.clear.emit();
    if (!this.isPhone()) this.focusFilter();
  }

  protected foldFilters(): void {
    if (this.isPhone()) this.isOpenOnPhone.set(!this.showsFilters());
    else this.hideFilters.update((isHidden) => !isHidden);
  }

  private focusFilter(): void {
    this.element.querySelector<HTMLElement>('.filters input')?.focus({ preventScroll: true });
  }
}

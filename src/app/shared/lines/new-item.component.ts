import {
  afterNextRender,
  ChangeDetectorRef,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  Injector,
  viewChild,
} from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { PartsService } from '#core/clients/parts.service';
import { RepairService } from '#core/clients/repair.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { RepairItemType } from '#model/repair';
import { injectLeadTo } from '../controls/lead-to';
import { injectStart } from '../controls/starts-here.directive';
import { SteadyTextDirective } from '../controls/steady-text.directive';
import { IconComponent } from '../icon/icon.component';
import { RepairStore } from '#shared/repair/repair-store';
import { TypeaheadDirective } from '../typeahead/typeahead.directive';
import { ConcernLinkComponent } from './concern-link.component';
import { Discounts } from './discounts';
import { InspectionChoice } from './inspection-choice';
import { LineFieldsComponent } from './line-fields.component';
import { LineRoads } from './line-roads';
import { LineStore } from './line-store';
import { NewLineStore } from './new-line-store';
import { TypeMenuComponent } from './type-menu.component';

/** A second Enter, or the other half of a double click, adds nothing more. */
export const SAME_PRESS = 500;

/** The row below the lines, in which the next one is typed. */
@Component({
  selector: 'tr[kvx-new-item]',
  imports: [
    ConcernLinkComponent,
    FormField,
    IconComponent,
    LineFieldsComponent,
    SteadyTextDirective,
    TranslatePipe,
    TypeaheadDirective,
    TypeMenuComponent,
  ],
  templateUrl: './new-item.component.html',
  host: { role: 'row', class: 'item-list-component-item border-styles is-new-line' },
})
export class NewItemComponent {
  protected readonly newLine = inject(NewLineStore);
  protected readonly lines = inject(LineStore);
  private readonly repair = inject(RepairStore);
  private readonly roads = inject(LineRoads);
  private readonly discounts = inject(Discounts);
  private readonly inspections = inject(InspectionChoice);
  private readonly parts = inject(PartsService);
  private readonly orders = inject(RepairService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly changes = inject(ChangeDetectorRef);
  private readonly row = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly description = viewChild.required<ElementRef<HTMLInputElement>>('description');

  protected readonly fields = form(this.newLine.form);
  private readonly leadTo = injectLeadTo();
  private addedAt = -Infinity;

  constructor() {
    const injector = inject(Injector);
    const start = injectStart();
    afterNextRender(() => {
      const field = this.description().nativeElement;
      start(field);
      // A line that waited for a new sign-in is typed on.
      field.selectionStart = field.value.length;
    });
    // Whoever has chosen a concern for it goes on here.
    effect(() => {
      if (this.newLine.concernId()) afterNextRender(() => this.description().nativeElement.focus(), { injector });
    });
  }

  protected readonly placeholder = computed(() => {
    const type = this.newLine.type();
    return this.translate.translateRef(`LBL.REPAIR.PLACEHOLDER_${type}`) + (type === 'OT' ? '' : ' ➜\u2000');
  });

  /** Each type's own way to be filled. */
  private readonly ways: Partial<Record<RepairItemType, { label: string; run: () => unknown }>> = {
    LD: { label: 'LBL.LINES.SELECT', run: () => this.addInspection() },
    L: { label: 'LBL.LINES.ESTIMATE', run: () => this.roads.estimateLabor() },
    P: { label: 'LBL.LINES.SEARCH', run: () => this.roads.searchPart() },
    DISCOUNT_L: { label: 'LBL.LINES.CALCULATE', run: () => this.calculate() },
    DISCOUNT_P: { label: 'LBL.LINES.CALCULATE', run: () => this.calculate() },
    GH: { label: 'LBL.LINES.GROUP', run: () => this.add(true) },
  };
  protected readonly way = computed(() => this.ways[this.newLine.type()]);

  protected workDescriptionAction(): void {
    if (this.repair.mayUpdate()) void this.way()?.run();
  }

  protected submit(event: Event): void {
    event.preventDefault();
    const isAgain = event.timeStamp - this.addedAt < SAME_PRESS;
    if (isAgain && !this.newLine.isTyped()) return;
    if (this.newLine.type() === 'LD' && !this.newLine.inspectionId()) void this.addInspection();
    // Where one Enter too many does nothing: the next step may tell the customer that the car is ready.
    else if (this.isAllTyped()) void this.leadTo(['current-step']);
    else this.add();
    this.addedAt = event.timeStamp;
  }

  /** Enter on the empty row, with lines above it. */
  private isAllTyped(): boolean {
    const isEmpty = !this.newLine.isTyped() && document.activeElement === this.description().nativeElement;
    return isEmpty && this.repair.items().length > 0 && !this.repair.isTemplate();
  }

  /** The cursor is back where the next line begins before the server has heard of this one. */
  private add(asGroup = false): void {
    if (!this.newLine.addRepairItem(asGroup)) return this.goToTax();
    const field = this.description().nativeElement;
    // A field keeps its text under the cursor, unless it is told so.
    field.value = '';
    field.dispatchEvent(new Event('input', { bubbles: true }));
    field.focus();
  }

  /** Where it is missing: the message about it gives the cursor back there. */
  private goToTax(): void {
    if (this.newLine.type() !== 'OT' || !this.newLine.isTyped()) return;
    this.changes.detectChanges();
    this.row.querySelector<HTMLElement>('.tax input')?.focus();
  }

  private async calculate(): Promise<void> {
    if (await this.discounts.fillNewLine()) this.description().nativeElement.focus();
  }

  private async addInspection(): Promise<void> {
    if (await this.inspections.fillNewLine()) this.add();
  }

  protected chooseType(type: RepairItemType): void {
    this.newLine.setNewItemType(type);
    this.description().nativeElement.focus();
  }

  protected readonly suggest = (text: string): Promise<string[]> => {
    if (this.newLine.type() === 'L') return this.orders.getEstimateKeywords(text);
    const isPart = this.newLine.type() === 'P' && this.storage.getLanguage() !== 'ES';
    return isPart ? this.parts.callSpecDescription(text) : Promise.resolve([]);
  };
}

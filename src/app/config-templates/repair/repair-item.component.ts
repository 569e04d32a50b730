import { afterNextRender, Component, type ElementRef, inject, viewChild, ViewEncapsulation } from '@angular/core';
import { PermissionService } from '#core/permission/permission.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { isDiscount, isGroupEnd, isGroupStart, isLabor, isOrdinary, isText } from '#model/line-kinds';
import type { RepairItem, RepairItemType } from '#model/repair';
import { isFinished } from '#model/repair-status';
import { AppSection } from '#model/worker';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { InspectionChoice } from '#shared/lines/inspection-choice';
import { ItemListComponent } from '#shared/lines/item-list.component';
import { LineDragDirective } from '#shared/lines/line-drag.directive';
import { fieldsOf, type LineForm } from '#shared/lines/rules/line-form';
import { endOfGroup } from '#shared/lines/rules/line-groups';
import { discountSign, formatAmount, formatNumber, totalText } from '#shared/lines/rules/line-numbers';
import { nextStatus } from '#shared/lines/rules/line-status';
import { newLineTypes } from '#shared/lines/rules/line-types';
import { SAME_PRESS } from '#shared/lines/new-item.component';
import { SentItemComponent } from '#shared/lines/sent-item.component';
import { TotalComponent } from '../total/total.component';
import { editedStatus } from './edited-status';
import { FigureFieldComponent } from './figure-field.component';

/** The lines of a repair template. They follow the rules of a repair's lines, and have nothing that takes a car. */
@Component({
  selector: 'kvx-repair-item',
  imports: [
    FigureFieldComponent,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    LineDragDirective,
    SentItemComponent,
    SteadyTextDirective,
    TotalComponent,
    TranslatePipe,
  ],
  templateUrl: './repair-item.component.html',
  styleUrls: ['../../shared/lines/lines.scss', './repair-item.component.scss'],
  encapsulation: ViewEncapsulation.None,
})
export class RepairItemComponent extends ItemListComponent {
  private readonly inspections = inject(InspectionChoice);
  private readonly permissions = inject(PermissionService);
  private readonly description = viewChild<ElementRef<HTMLInputElement>>('description');

  protected readonly repairItemTypeList = newLineTypes;
  protected readonly isText = isText;
  protected readonly isLabor = isLabor;
  protected readonly isOrdinary = isOrdinary;

  constructor() {
    super();
    // The only thing to do in a new template.
    afterNextRender(() => !this.repair.items().length && this.description()?.nativeElement.focus());
  }

  protected statusBG(item: RepairItem): string {
    return isDiscount(item) ? 'DISCOUNT' : isText(item) ? 'N' : item.status;
  }

  /** What a line shows, with what is typed into it. */
  protected shown(item: RepairItem): RepairItem {
    const edited = this.lines.edited();
    return edited?.id === item.id ? { ...item, ...fieldsOf(edited.form()) } : item;
  }

  protected price(item: RepairItem): string {
    return isText(item) ? '' : discountSign(item) + formatAmount(item.workPrice);
  }

  protected total(item: RepairItem): string {
    return isText(item) ? '' : totalText(item);
  }

  protected hours({ type, workHours }: RepairItem): string {
    return isLabor({ type }) && workHours ? formatNumber(workHours) : '';
  }

  /** In a field it ends the line; on a button it does what the button says. */
  protected enter(event: Event, item?: RepairItem): void {
    const field = event.target as HTMLElement;
    if (!field.matches('input, textarea')) return;
    event.preventDefault();
    // A number is read as it is left: later, it would go into the next line.
    field.blur();
    field.focus();
    if (item) this.confirm(item);
    else this.addRepairItem();
  }

  // Editing

  protected type(fields: Partial<LineForm>): void {
    this.lines.edited()?.form.update((form) => ({ ...form, ...fields }));
  }

  protected edit(item: RepairItem): void {
    this.judge();
    this.lines.setEdit(item);
    const field = () => this.element.querySelector<HTMLElement>(`[data-id="${item.id}"] :is(input, textarea)`);
    afterNextRender(() => field()?.focus(), { injector: this.injector });
  }

  protected confirm(item: RepairItem): void {
    this.judge();
    if (this.lines.changeRepairItem()) this.focus(item);
  }

  protected cancel(item: RepairItem): void {
    if (this.lines.edited()?.id !== item.id) return;
    this.lines.cancelEditing();
    this.focus(item);
  }

  protected override saveEdited(): Promise<boolean> {
    this.judge();
    return super.saveEdited();
  }

  private judge(): void {
    const edited = this.lines.edited();
    const item = this.repair.items().find(({ id }) => id === edited?.id);
    if (edited && item) this.type({ status: editedStatus(item, edited.opened, edited.form()) });
  }

  /** That of a line in edit mode goes out with the rest of it. */
  protected updateStatus(item: RepairItem): void {
    const { status } = this.repair.repair()!;
    if (isFinished({ status }) || !this.permissions.canUpdate(AppSection.QUOTAS_AND_REPAIRS)) return;
    if (this.lines.edited()?.id === item.id) this.type({ status: nextStatus(this.shown(item), status) });
    else void this.lines.changeStatus(item);
  }

  /** The end of a group takes only the group away: its title stays as a text. */
  protected removeRepairItem(item: RepairItem): void {
    const items = this.repair.items();
    const start = items.slice(0, items.indexOf(item)).findLast(isGroupStart);
    const isEnd = isGroupEnd(item) && start && endOfGroup(items, items.indexOf(start)) === item;
    void (isEnd ? this.lines.changeGroupToText(start) : this.lines.deleteItem(item));
  }

  /** Another inspection for a line brings its own price and hours. */
  protected async changeInspection(item: RepairItem): Promise<void> {
    const template = await this.inspections.choose();
    if (!template) return;
    this.lines.cancelEditing();
    const { id: inspectionId, title, price: workPrice, hours: workHours } = template;
    await this.repair.changeItem(item, { inspectionId, workDescription: title ?? '', workPrice, workHours });
  }

  // A new line

  private addedAt = -Infinity;
  protected readonly placeholders: Partial<Record<RepairItemType, string>> = {
    P: 'LBL.REPAIR.TYPE_KEYWORDS',
    LD: 'LBL.REPAIR.INSPECTION_LABOR',
  };

  protected selectRepairItemType(type: RepairItemType): void {
    const { workPrice } = this.newLine.form();
    this.newLine.setNewItemType(type);
    if (type === 'OT' || type === 'GH') this.newLine.change({ workPrice });
    if (type === 'P') this.newLine.change({ workPrice: '', qty: '1' });
    if (!isDiscount({ type })) return;
    const last = this.repair.items().at(-1);
    // A text that was typed stays.
    const isOfLast = last && type === `DISCOUNT_${last.type}` && !this.newLine.isTyped();
    this.newLine.change({
      workPrice: formatAmount(0),
      ...(isOfLast && { workDescription: `${last.workDescription} Discount` }),
    });
  }

  protected addRepairItem(): void {
    // The other half of a double click.
    if (!this.newLine.isTyped() && performance.now() - this.addedAt < SAME_PRESS) return;
    if (!this.newLine.addRepairItem()) return;
    this.addedAt = performance.now();
    const field = this.description()!.nativeElement;
    // A field keeps its text under the cursor, unless it is told so.
    field.value = '';
    field.focus();
  }

  protected async selectInspectionTemplate(): Promise<void> {
    if (await this.inspections.fillNewLine()) this.addRepairItem();
  }
}

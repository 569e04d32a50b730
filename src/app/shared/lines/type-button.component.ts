import { Component, computed, inject, input, viewChild } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { isDiscount, isLoyalty, kindOf } from '#model/line-kinds';
import type { RepairItem, RepairItemType } from '#model/repair';
import { PopoverDirective } from '../controls/popover.directive';
import { IconButtonComponent } from '../icon/icon-button.component';
import { IconComponent } from '../icon/icon.component';
import type { IconName } from '../icon/icons';
import { RepairStore } from '#shared/repair/repair-store';
import { DocumentSearch } from '#shared/techdoc/document-search.service';
import { Discounts } from './discounts';
import { LineRecords } from './line-records';
import { LineRoads } from './line-roads';
import { LineStore } from './line-store';
import { isLineOpen, type LineAction, lineActions, type LineCommand } from './rules/line-actions';

const icons: Partial<Record<RepairItemType, IconName>> = {
  L: 'build',
  P: 'package_2',
  LD: 'checklist',
  OD: 'vital_signs',
  DISCOUNT_L: 'percent',
  DISCOUNT_P: 'percent',
  OT: 'payments',
};
export const iconOfType = (type: RepairItemType): IconName => icons[type] ?? 'title';

/** What kind of line it is, and the way to its next steps. */
@Component({
  selector: 'kvx-type-button',
  imports: [IconButtonComponent, IconComponent, PopoverDirective, RouterLink, TranslatePipe],
  template: `
    @if (isDiscount()) {
      <button kvx-icon-button class="sm" [icon]="icon()" [label]="label()" (click)="discounts.change(item())"></button>
    } @else if (actions(); as menu) {
      <button
        kvx-icon-button
        class="sm"
        [class.is-danger]="isOpen()"
        [icon]="icon()"
        [label]="label()"
        [disabled]="isDisabled()"
        [kvxPopover]="popover"
        kvxPopoverBeside
      ></button>
      <ng-template #popover>
        <div class="line-menu">
          <h3>{{ menu.title | translate }}</h3>
          @if (menu.state; as state) {
            <p>{{ state.text | translate }} {{ state.name }}</p>
          }
          @for (action of menu.actions; track action.text) {
            @if (action.link) {
              <a
                class="button"
                [class.is-danger]="action.isOpen"
                [id]="action.id ?? ''"
                [routerLink]="action.link"
                [queryParams]="action.query"
                (click)="follow(action)"
              >
                <kvx-icon [name]="action.icon" /><span>{{ action.text | translate }} {{ action.name }}</span>
              </a>
            } @else {
              <button type="button" [class.is-danger]="action.isOpen" (click)="run(action.command!)">
                <kvx-icon [name]="action.icon" /><span>{{ action.text | translate }} {{ action.name }}</span>
              </button>
            }
          }
        </div>
      </ng-template>
    } @else {
      <span class="no-button" role="img" [attr.aria-label]="label() | translate"><kvx-icon [name]="icon()" /></span>
    }
  `,
  host: { class: 'item-component-cell-edit-description-button' },
})
export class TypeButtonComponent {
  readonly item = input.required<RepairItem>();
  private readonly repair = inject(RepairStore);
  private readonly records = inject(LineRecords);
  private readonly lines = inject(LineStore);
  private readonly roads = inject(LineRoads);
  private readonly documents = inject(DocumentSearch);
  protected readonly discounts = inject(Discounts);
  private readonly popover = viewChild(PopoverDirective);

  private readonly record = computed(() => this.records.of(this.item())());
  protected readonly icon = computed(() => iconOfType(this.item().type));
  protected readonly label = computed(() => `REPAIR_ITEM.TYPE.${this.item().type}`);
  protected readonly isDiscount = computed(
    () => isDiscount(this.item()) && !isLoyalty(this.item()) && !this.repair.isReadOnly(),
  );
  protected readonly isOpen = computed(() => !this.repair.isReadOnly() && isLineOpen(this.item(), this.record()));
  protected readonly isDisabled = computed(
    () => this.repair.isReadOnly() || (this.repair.isFinished() && kindOf(this.item()).step === 'CHECK'),
  );
  protected readonly actions = computed(() =>
    lineActions(
      this.lines.asTyped(this.item()),
      this.repair.repair()?.vehicleId ?? 0,
      this.record(),
      this.item().type === 'GH' && this.lines.isInGroup(this.item()),
    ),
  );

  private readonly commands: Record<LineCommand, (item: RepairItem) => unknown> = {
    ESTIMATE: (item) => this.roads.navigateToLaborEstimate(item),
    LOOK_AT_ESTIMATE: (item) => this.roads.navigateToLaborEstimate(item, true),
    NO_ESTIMATE: (item) => this.lines.noFoundEstimate(item),
    TROUBLE_CODES: (item) => this.roads.goTechDocObd(item),
    FROM_STOCK: (item) => this.roads.goToInventory(item),
    FROM_VENDORS: (item) => this.roads.goToPartSelection(item),
    NOT_FROM_SHELF: (item) => this.lines.choosePartSource(item, 'ELSEWHERE'),
    FROM_SHELF: (item) => this.lines.choosePartSource(item, null),
    TO_TEXT: (item) => this.lines.changeGroupToText(item),
    TO_GROUP: (item) => this.lines.changeTextToGroup(item),
    SWITCH_PRESENTATION: (item) => this.lines.switchShortGroup(item),
  };

  protected run(command: LineCommand): void {
    this.close();
    const item = this.lines.asTyped(this.item());
    if (this.lines.changeRepairItem()) void this.commands[command](item);
  }

  protected follow({ link }: LineAction): void {
    this.close();
    if (link![0] === '/main/repairdoc') this.documents.prepare();
  }

  protected close(): void {
    this.popover()?.close();
  }
}

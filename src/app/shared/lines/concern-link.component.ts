import { Component, computed, inject, input, viewChild } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { RepairItem, RepairItemType } from '#model/repair';
import { PopoverDirective } from '../controls/popover.directive';
import { IconButtonComponent } from '../icon/icon-button.component';
import { IconComponent } from '../icon/icon.component';
import { RepairStore } from '#shared/repair/repair-store';
import { ConcernGroups } from './concern-groups.service';
import { LineStore } from './line-store';
import { NewLineStore } from './new-line-store';
import type { ConcernGroup } from './rules/concern-groups';
import { canAnswerConcern } from './rules/line-types';

/** Which of the customer's concerns a line answers; without a line, the new one. */
@Component({
  selector: 'kvx-concern-link',
  imports: [IconButtonComponent, IconComponent, PopoverDirective, TranslatePipe],
  templateUrl: './concern-link.component.html',
})
export class ConcernLinkComponent {
  readonly item = input<RepairItem>();
  protected readonly repair = inject(RepairStore);
  protected readonly groups = inject(ConcernGroups);
  protected readonly newLine = inject(NewLineStore);
  private readonly lines = inject(LineStore);
  private readonly popover = viewChild(PopoverDirective);

  private readonly type = computed<RepairItemType>(() => this.item()?.type ?? this.newLine.type());
  protected readonly canLink = computed(() => canAnswerConcern({ type: this.type() }));
  protected readonly mark = computed(() => (this.type().startsWith('GH_') ? 'G' : 'T'));
  private readonly concernId = computed(() => (this.item() ? this.item()!.concernId : this.newLine.concernId()));
  /** None either when the concern is gone, or not read yet. */
  protected readonly linked = computed(() => this.groups.of(this.concernId()));
  protected readonly isDisabled = computed(() => this.repair.isFinished() || this.repair.isReadOnly());
  protected readonly mayUpdate = () => this.repair.mayUpdate();

  protected choose(group: ConcernGroup, takesDescription = false): void {
    const [concern] = group.concerns;
    const item = this.item();
    this.popover()?.close();
    if (group.title) this.newLine.addFromMaintenance(group);
    else if (item) void this.lines.addConcernId(item, concern.id);
    else this.newLine.linkConcernToNew(concern, takesDescription);
  }

  protected unlinkNew(): void {
    this.popover()?.close();
    this.newLine.concernId.set(null);
  }

  protected deleteConcernId(item: RepairItem): void {
    this.popover()?.close();
    void this.lines.deleteConcernId(item);
  }
}

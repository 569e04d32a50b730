import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { EstimateListComponent } from '../estimate-list/estimate-list.component';
import { EstimateTextsComponent } from '../estimate-list/estimate-texts.component';
import { EstimateStore } from '../estimate-store';
import type { EstimateOperation } from '../rules/catalog';

/** All that can be done on one thing, or falls due together: a heading that opens the times and parts. */
@Component({
  selector: 'kvx-estimate-group',
  imports: [
    EmptyComponent,
    EstimateListComponent,
    EstimateTextsComponent,
    IconButtonComponent,
    IconComponent,
    LoadingSpinnerComponent,
    PopoverDirective,
    TranslatePipe,
  ],
  templateUrl: './estimate-group.component.html',
  styleUrl: './estimate-group.component.scss',
  host: { '[class]': "'card flush laborEstimateId' + index()", '[class.is-marked]': 'isMarked()' },
})
export class EstimateGroupComponent {
  readonly operation = input.required<EstimateOperation>();
  readonly index = input.required<number>();
  protected readonly store = inject(EstimateStore);

  protected readonly isOpen = computed(() => this.store.openId() === this.operation().id);
  protected readonly isMarked = computed(() => this.store.isMarked(this.operation()));
  protected readonly rows = computed(() => this.store.rowsOf(this.operation()));
  protected readonly count = computed(() => this.rows()?.length ?? this.operation().children.length);

  /** Only maintenance is taken as a whole: of jobs one chooses the right one. */
  protected toggleAll(): void {
    if (this.isMarked()) this.store.removeAll(this.operation());
    else this.store.select(...(this.rows() ?? []));
  }
}

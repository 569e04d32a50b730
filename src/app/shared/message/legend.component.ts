import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { colorOfStatus, repairOrderStatuses } from '#model/repair-status';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';

/** What each status of a repair order means. */
@Component({
  selector: 'kvx-legend',
  imports: [DialogFrameComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.REPAIR_LEGEND.TITLE" icon="info" iconClass="info">
      <ul>
        @for (status of statuses; track status) {
          <li>
            <span class="chip {{ colorOf(status) }}">{{ 'REPAIR.STATUS.' + status | translate }}</span>
            {{ 'LBL.REPAIR_LEGEND.' + status | translate }}
          </li>
        }
      </ul>
      <button type="button" dialogFooter class="filled" cdkFocusInitial (click)="ok()">
        {{ 'LBL.MAIN.OK' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    ul {
      margin: 0;
      padding-left: 20px;
    }
    li {
      padding: 5px 0;
    }
    .chip {
      margin-right: 6px;
    }
  `,
})
export class LegendComponent {
  protected readonly statuses = repairOrderStatuses;
  protected readonly colorOf = colorOfStatus;
  private readonly dialog = inject(DialogRef);

  protected ok(): void {
    this.dialog.close();
  }
}

import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { IconComponent } from '#shared/icon/icon.component';

/** What the marks of the workflow board mean. */
@Component({
  selector: 'kvx-workflow-legend',
  imports: [DialogFrameComponent, IconComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.RACES.LEGEND.TITLE" icon="info" iconClass="info">
      <dl>
        <dt><kvx-icon class="raceHistory" name="show_chart" /></dt>
        <dd>{{ 'LBL.RACES.LEGEND.TIMELINE' | translate }}</dd>
        @for (car of cars; track car.colour) {
          <dt>
            <span class="car" [style.background]="car.colour"><kvx-icon name="directions_car" /></span>
          </dt>
          <dd>{{ car.text | translate }}</dd>
        }
        <dt><span class="point"></span></dt>
        <dd>{{ 'LBL.RACES.LEGEND.WAITING' | translate }}</dd>
        <dt><span class="line"></span></dt>
        <dd>{{ 'LBL.RACES.LEGEND.WORKING' | translate }}</dd>
      </dl>
      <button type="button" dialogFooter class="filled" cdkFocusInitial (click)="closeLegend()">
        {{ 'LBL.MAIN.OK' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: 44px 1fr;
      align-items: center;
      gap: 10px 14px;
    }
    dt {
      display: grid;
      place-items: center;
    }
    .raceHistory {
      color: var(--p);
    }
    .car {
      display: grid;
      place-items: center;
      width: 40px;
      height: 22px;
      border-radius: 11px;
      color: #fff;

      kvx-icon {
        width: 17px;
        height: 17px;
      }
    }
    .point {
      width: 9px;
      height: 9px;
      border-radius: 50%;
      background: var(--passed);
    }
    .line {
      width: 34px;
      height: 6px;
      border-radius: 3px;
      background: var(--passed);
    }
  `,
})
export class WorkflowLegendComponent {
  protected readonly cars = [
    { colour: 'var(--p)', text: 'LBL.RACES.LEGEND.IN_TIME' },
    { colour: 'var(--warn-sign)', text: 'LBL.RACES.LEGEND.WARNING' },
    { colour: 'var(--bad)', text: 'LBL.RACES.LEGEND.ALERT' },
    { colour: 'var(--mute)', text: 'LBL.RACES.LEGEND.FINISHED' },
  ];
  private readonly dialog = inject(DialogRef);

  protected closeLegend(): void {
    this.dialog.close();
  }
}

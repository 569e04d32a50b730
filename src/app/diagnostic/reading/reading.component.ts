import { Component, inject, input, output } from '@angular/core';
import { DiagnosticService } from '#core/obd/diagnostic.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { ProgressComponent } from '#shared/progress/progress.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { DiagnosticFooterComponent } from './diagnostic-footer.component';
import { DiagnosticTitleComponent } from './diagnostic-title.component';
import { ReadingStore } from './reading-store';
import { videoHelpButtons } from './video-help';

/** What the screens of all readings share. The content shows what was read. */
@Component({
  selector: 'kvx-reading',
  imports: [
    DiagnosticFooterComponent,
    DiagnosticTitleComponent,
    EmptyComponent,
    IconComponent,
    LoadingSpinnerComponent,
    ProgressComponent,
    ScreenComponent,
    TranslatePipe,
  ],
  template: `
    <kvx-screen [title]="heading()" [subtitle]="store.car.customer()" [helps]="videoHelpButtons">
      @if (store.car.vehicle()) {
        <kvx-diagnostic-title />
      }
      @if (store.loading()) {
        <kvx-loading-spinner />
      } @else if (store.failed()) {
        <kvx-empty [failed]="true" [isGone]="store.isGone()" list="/main/ownerVehicles" (again)="store.reload()" />
      } @else if (store.isDeleted()) {
        <kvx-empty text="LBL.DIAGNOSTIC.DELETED" />
      } @else {
        @if (store.isWaiting()) {
          <p class="banner"><kvx-icon name="info" />{{ 'LBL.DIAGNOSTIC.WAITING' | translate }}</p>
        }
        @if (isRunning()) {
          @if (diagnostics.progress()) {
            <kvx-progress [percent]="diagnostics.progress()" label="{{ 'LBL.DIAGNOSTIC.READING' | translate }}" />
          } @else {
            <kvx-loading-spinner />
          }
        } @else if (store.isNew() && canBeTaken() && !store.isWaiting()) {
          <div class="take">
            <button
              type="button"
              class="filled"
              aria-labelledby="take-reading"
              [disabled]="diagnostics.isReading()"
              (click)="take.emit()"
            >
              <kvx-icon name="refresh" />
            </button>
            <span id="take-reading">{{ 'LBL.DIAGNOSTIC.TAKE' | translate }}</span>
          </div>
        }
        <ng-content />
      }
      @if (!store.isDeleted()) {
        <kvx-diagnostic-footer screenFooter [kind]="kind()" [retakeLabel]="retakeLabel()" (retake)="retake.emit()" />
      }
    </kvx-screen>
  `,
  styles: `
    .take {
      display: grid;
      gap: 12px;
      justify-items: center;
      margin: 40px 0;
      color: var(--mute);

      button {
        width: 96px;
        height: 96px;
        border-radius: 50%;
      }
      kvx-icon {
        width: 44px;
        height: 44px;
      }
    }
    kvx-progress {
      margin: 16px 4px;
    }
    .banner {
      margin-top: 12px;
    }
  `,
})
export class ReadingComponent {
  readonly heading = input.required<string>();
  readonly kind = input<'snapshot' | 'smogcheck'>('snapshot');
  readonly retakeLabel = input('LBL.DIAGNOSTIC.RETAKE_DATA');
  /** False once the car had nothing to tell. */
  readonly canBeTaken = input(true);
  readonly take = output();
  readonly retake = output();
  protected readonly store = inject(ReadingStore);
  protected readonly diagnostics = inject(DiagnosticService);
  protected readonly videoHelpButtons = videoHelpButtons;
  protected readonly isRunning = this.store.isBusy;
}

import { Component, inject, input } from '@angular/core';
import { Delivery, screenName } from '#core/http/delivery';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { fileName, MediaSender, type NewFile } from './media-sender';

/** Files that the server didn't take, to be sent again or given up. */
@Component({
  selector: 'kvx-unsent-files',
  imports: [TranslatePipe],
  template: `
    @for (file of files() ?? sender.unsent(); track file.id) {
      <div role="alert">
        @if (file.preview) {
          <img alt="" [src]="file.preview" />
        }
        <p>
          <strong>{{ nameOf(file) }}</strong>
          {{ 'LBL.MEDIA.NOT_SENT' | translate }}
          {{ file.refusal }}
          @if (isAwaited(file)) {
            {{ 'LBL.MEDIA.HOLDS_UP' | translate }}
          }
          <small>{{ screenOf(file) }}</small>
        </p>
        <button type="button" class="tonal" (click)="sender.send(file)">
          {{ 'LBL.SHARED.TRY_AGAIN' | translate }}
        </button>
        <button type="button" data-aimed class="text danger" (click)="sender.drop(file)">
          {{ 'LBL.MAIN.REMOVE_BTN' | translate }}
        </button>
      </div>
    }
  `,
  styles: `
    :host(.floating) {
      position: fixed;
      z-index: 1;
      /* Clear of the footer's commands. */
      inset: auto 12px 64px auto;
      width: min(440px, 100vw - 24px);
      max-height: 50vh;
      overflow: auto;
    }
    div {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: end;
      gap: 8px;
      margin-bottom: 8px;
      padding: 8px 12px;
      border-radius: var(--r);
      background: var(--warn-c);
      color: var(--warn);
    }
    img {
      width: 66px;
      height: 48px;
      border-radius: var(--r);
      object-fit: cover;
    }
    p {
      flex: 1 1 200px;
      margin: 0;
    }
    small {
      display: block;
    }
  `,
  host: { '[class.floating]': '!files()' },
})
export class UnsentFilesComponent {
  /** Those of a record; without it all, above whatever screen is open. */
  readonly files = input<readonly NewFile[]>();
  protected readonly sender = inject(MediaSender);
  private readonly delivery = inject(Delivery);
  protected readonly nameOf = fileName;
  protected readonly screenOf = ({ screen = '' }: NewFile) => screenName({ screen });

  /** By a message that was sent before the file was refused. */
  protected isAwaited({ id }: NewFile): boolean {
    return this.delivery.waiting().some(({ after }) => after?.includes(id));
  }
}

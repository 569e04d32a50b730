import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input } from '@angular/core';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';
import { MessageModalEventsService } from './message-modal-events.service';
import type { MessageData } from './message-modal.service';

const icons = {
  'info-warn': { name: 'warning', colour: 'warn' },
  info: { name: 'info', colour: 'info' },
  error: { name: 'cancel', colour: 'bad' },
};

/** Opened by `MessageModalService`. */
@Component({
  selector: 'kvx-modal-message',
  imports: [DialogFrameComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame [title]="infoData().title" [icon]="icon().name" [iconClass]="icon().colour">
      <div [innerHTML]="infoData().content"></div>
      <ng-container ngProjectAs="[dialogFooter]">
        @if (infoData().isCheckbox && infoData().id) {
          <label class="check grow">
            <input type="checkbox" #box (change)="changeCheckbox(box.checked)" />
            {{ 'Dont show me again' | translate }}
          </label>
        }
      </ng-container>
      <button type="button" dialogFooter class="filled" cdkFocusInitial (click)="onCancel()">
        {{ 'LBL.DIALOGS.CLOSE' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
})
export class MessageModalComponent {
  readonly infoData = input.required<MessageData>();
  protected readonly icon = computed(() => icons[this.infoData().type]);
  private readonly storage = inject(LocalStorageService);
  private readonly events = inject(MessageModalEventsService);
  private readonly dialog = inject(DialogRef);

  /** Kept at once: the choice holds even when the dialog is closed with the cross. */
  protected changeCheckbox(value: boolean): void {
    this.storage.setDontShowDialog({ ...this.storage.getDontShowDialog(), [this.infoData().id!]: value });
  }

  protected onCancel(): void {
    this.dialog.close();
    this.events.onCancel();
  }
}

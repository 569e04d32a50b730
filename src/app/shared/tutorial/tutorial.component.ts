import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input, signal } from '@angular/core';
import { AppConstants } from '#core/settings/app-constants';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import type { Tutorial } from './tutorial.service';

/** Shows how something is done elsewhere, one picture after the other. Opened by `TutorialService`. */
@Component({
  selector: 'kvx-tutorial',
  imports: [DialogFrameComponent, LabelEditComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame [title]="tutorial().title" icon="info" iconClass="info">
      <div aria-live="polite">
        <h3>{{ tutorial().label | translate }} {{ step() }}</h3>
        <p>{{ tutorial().text(step()) | translate }}</p>
      </div>
      <img alt="" [src]="picture()" />
      <ng-container ngProjectAs="[dialogFooter]">
        @if (tutorial().id) {
          <label class="check grow">
            <input type="checkbox" #skip (change)="setDontShow(skip.checked)" />
            <kvx-label-edit ref="LBL.DIALOGS.DO_NOT_SHOW" />
          </label>
        }
      </ng-container>
      <button type="button" dialogFooter class="filled" cdkFocusInitial (click)="next()">
        <kvx-label-edit [ref]="isLast() ? 'LBL.NEXPART.HELPER_UNDERSTAND_BTN' : 'LBL.NEXPART.HELPER_NEXT_BTN'" />
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    h3 {
      font-size: 15px;
    }
    img {
      display: block;
      width: 100%;
      margin-top: 12px;
      max-height: calc(100dvh - 240px);
      aspect-ratio: 16 / 9;
      object-fit: contain;
      background: var(--bg);
      border: 1px solid var(--line);
      border-radius: var(--r);
    }
  `,
})
export class TutorialComponent {
  readonly tutorial = input.required<Tutorial>();
  protected readonly step = signal(1);
  protected readonly isLast = computed(() => this.step() >= this.tutorial().steps);
  protected readonly picture = computed(
    () => `${AppConstants.urlREST || AppConstants.absoluteUrl}${this.tutorial().folder}step${this.step()}.PNG`,
  );
  private readonly dialog = inject(DialogRef);
  private readonly storage = inject(LocalStorageService);

  protected next(): void {
    if (this.isLast()) this.dialog.close();
    else this.step.update((step) => step + 1);
  }

  /** Kept at once: the choice holds however the dialog is closed. */
  protected setDontShow(value: boolean): void {
    this.storage.setDontShowDialog({ ...this.storage.getDontShowDialog(), [this.tutorial().id!]: value });
  }
}

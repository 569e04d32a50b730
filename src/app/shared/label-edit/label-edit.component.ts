import {
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  signal,
} from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { DialogService } from '../dialog/dialog.service';
import { IconComponent } from '../icon/icon.component';
import { LabelEditService } from './label-edit.service';
import { onLongPress } from './long-press';

const ONE_DIALOG_WITHIN = 1000;

/** The text of a label key. In the label edit mode a pencil beside it, or a long press, changes the text. */
@Component({
  selector: 'kvx-label-edit',
  imports: [IconComponent, TranslatePipe],
  templateUrl: './label-edit.component.html',
  styles: `
    .label-edit-component-edit {
      width: 16px;
      height: 16px;
      margin-left: 4px;
      vertical-align: text-bottom;
      color: inherit;
      cursor: pointer;
    }
  `,
  host: { class: 'click-label' },
  // Labels stand in the middle of texts.
  preserveWhitespaces: false,
})
export class LabelEditComponent {
  /** A label key, or a plain text. */
  readonly ref = input.required<string>();
  readonly notEditable = input(false, { transform: booleanAttribute });
  readonly ignoreTour = input(false, { transform: booleanAttribute });

  private readonly mode = inject(LabelEditService);
  private readonly translate = inject(TranslateService);
  private readonly dialogs = inject(DialogService);
  private readonly modeOn = signal(this.mode.editValue);
  private openedAt = -Infinity;

  protected readonly id = computed(() => this.ref().replace(/[._]/g, '-'));
  /** Only a key that names a list and a code can be stored. */
  private readonly keyParts = computed(() => /^(.+)\.(.+)$/.exec(this.ref()));
  protected readonly isEditable = computed(() => this.modeOn() && !this.notEditable() && !!this.keyParts());

  constructor() {
    const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const announcements = this.mode.subscribe((isOn) => this.modeOn.set(isOn));
    inject(DestroyRef).onDestroy(() => announcements.unsubscribe());
    effect((onCleanup) => {
      if (this.isEditable()) onCleanup(onLongPress(element, () => this.openEditModal()));
    });
  }

  protected editClicked(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    this.openEditModal();
  }

  private openEditModal(): void {
    const parts = this.keyParts();
    if (!parts || Date.now() - this.openedAt < ONE_DIALOG_WITHIN) return;
    this.openedAt = Date.now();
    const labelData = { labelReference: this.ref(), labelText: this.translate.translateRef(this.ref()) };
    void this.dialogs.open(
      () => import('./label-edit-modal.component').then((module) => module.LabelEditModalComponent),
      {
        inputs: { labelData, type: parts[1], key: parts[2] },
        size: 'modal-sm',
        panelClass: 'edit-label-modal',
        disableClose: true,
      },
    );
  }
}

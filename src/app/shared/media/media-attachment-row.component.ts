import {
  ChangeDetectorRef,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { disabled, form, FormField } from '@angular/forms/signals';
import { MediaService } from '#core/clients/media.service';
import { unlessGone } from '#core/http/api-error';
import { Saving } from '#core/saving';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { MediaAttachment } from '#model/media';
import { DayPipe } from '../controls/day.pipe';
import { IconButtonComponent } from '../icon/icon-button.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import { MediaTileComponent } from './media-tile.component';
import { MediaTitlePipe } from './media-title.pipe';

/** One file of a record: its picture, what is said about it, and what can be done with it. */
@Component({
  selector: 'kvx-media-attachment-row',
  imports: [
    DayPipe,
    FormField,
    IconButtonComponent,
    LabelEditComponent,
    MediaTileComponent,
    MediaTitlePipe,
    TranslatePipe,
  ],
  templateUrl: './media-attachment-row.component.html',
  styleUrl: './media-attachment-row.component.scss',
})
export class MediaAttachmentRowComponent {
  readonly item = input.required<MediaAttachment>();
  /** Place in the list, from 0. */
  readonly index = input.required<number>();
  readonly selectImage = output<MediaAttachment>();

  private readonly service = inject(MediaService);
  private readonly view = inject(ChangeDetectorRef);
  private readonly title = viewChild<ElementRef<HTMLInputElement>>('title');
  private readonly task = injectTask();
  protected readonly loading = this.task.loading;
  protected readonly isEdit = signal(false);
  private readonly record = new Saving<MediaAttachment, { descTitle: string; descNote: string }>(
    {
      read: ({ descTitle, descNote }) => ({ descTitle: descTitle ?? '', descNote: descNote ?? '' }),
      create: () => Promise.reject(new Error('A file is there before its texts.')),
      update: ({ id, finishedId }, texts, write) => this.service.saveMedia({ ...texts, id, finishedId }, write),
    },
    { descTitle: '', descNote: '' },
  );
  protected readonly editModel = form(this.record.form.value, (path) => disabled(path, this.loading));
  /** With what was just saved, until the list has it too. */
  protected readonly shown = linkedSignal(() => this.item());

  constructor() {
    // Whoever types and closes the dialog has said what he wanted.
    inject(DestroyRef).onDestroy(() => {
      if (this.isEdit() && !this.loading()) void this.save();
    });
  }

  protected setEdit(): void {
    void this.record.show(this.shown());
    this.isEdit.set(true);
    // The cursor is there before the first key comes; a phone shows its keyboard.
    this.view.detectChanges();
    this.title()!.nativeElement.focus();
  }

  protected async save(): Promise<void> {
    if (this.record.form.isChanged()) {
      // What was refused stays in its fields.
      if (!(await this.change(() => this.record.save()))) return;
      this.shown.set(this.record.stored()!);
    }
    this.isEdit.set(false);
  }

  protected async deleteMedia(): Promise<void> {
    const isDone = await this.change(() => this.service.deleteMedia(this.item()).catch(unlessGone));
    if (isDone) this.isEdit.set(false);
  }

  private async change(work: () => Promise<unknown>): Promise<boolean> {
    const isDone = await this.task.run(async () => {
      await work();
      return true;
    });
    if (isDone) this.service.emitUpdateMedia();
    return !!isDone;
  }
}

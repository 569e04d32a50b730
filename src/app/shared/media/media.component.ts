import { Component, computed, effect, inject, input, output, untracked } from '@angular/core';
import type { MediaKey } from '#core/clients/media.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { MediaAttachment, MediaRecordTable } from '#model/media';
import { DialogService } from '../dialog/dialog.service';
import { IconComponent } from '../icon/icon.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import { injectMediaList } from './media-list';
import { MediaTileComponent } from './media-tile.component';
import { MediaTitlePipe } from './media-title.pipe';

/** The files of a record in one line, and the way to more of them. */
@Component({
  selector: 'kvx-media',
  imports: [IconComponent, LabelEditComponent, MediaTileComponent, MediaTitlePipe, TranslatePipe],
  template: `
    @if (showPreview() && media()?.length) {
      <div class="strip">
        @for (item of media(); track item.id) {
          <button
            kvx-media-tile
            [item]="item"
            [attr.aria-label]="item | mediaTitle: $index"
            (click)="showAttachment(item)"
          ></button>
        }
      </div>
    } @else if (!media() && list.failed()) {
      <button type="button" class="text" (click)="list.reload()">
        <kvx-icon name="refresh" />{{ 'LBL.SHARED.TRY_AGAIN' | translate }}
      </button>
    }
    <!-- Files can be added without a line, too. -->
    @if (fullMode() && record()) {
      <button type="button" class="tonal add" [disabled]="isDisabled()" (click)="openMore()">
        <kvx-icon name="add" /><kvx-label-edit ref="LBL.SC.MEDIA.MEDIA_BUTTON" />
      </button>
    }
  `,
  styleUrl: './media.component.scss',
  host: { '[class.wide]': 'idAdaptive()' },
})
export class MediaComponent {
  readonly recordTable = input.required<MediaRecordTable>();
  /** Without one the files are those of `keyId` itself. */
  readonly mediaRecordId = input<number | null>();
  readonly key = input<MediaKey>();
  readonly keyId = input.required<number | null | undefined>();
  /** On whose page a concern stands. */
  readonly repairId = input<number>();
  readonly fullMode = input(true);
  readonly showPreview = input(true);
  /** 'chat' keeps the files of the record alone, where the server lists others with them. */
  readonly type = input<string>();
  /** The button takes the whole width. */
  readonly idAdaptive = input(false);
  readonly isDisabled = input(false);
  /** The files, whenever they have been read. */
  readonly exportMedia = output<MediaAttachment[]>();

  private readonly dialogs = inject(DialogService);
  protected readonly record = computed(() => {
    const keyId = this.keyId();
    const recordId = this.mediaRecordId() || keyId;
    if (!recordId || !keyId) return undefined;
    return { recordTable: this.recordTable(), recordId, key: this.key(), keyId, repairId: this.repairId() };
  });
  protected readonly list = injectMediaList(this.record, () => this.type() === 'chat');
  protected readonly media = this.list.own;

  constructor() {
    effect(() => {
      const media = this.media();
      if (media) untracked(() => this.exportMedia.emit(media));
    });
  }

  protected showAttachment(attachment: MediaAttachment): void {
    void this.dialogs.open(() => import('./attachment.component').then((module) => module.AttachmentComponent), {
      inputs: { attachment },
      panelClass: 'media-attachment',
      // Documents are read, not looked at.
      size: attachment.mediaType === 'pdf' ? 'modal-lg' : undefined,
    });
  }

  protected openMore(): void {
    // Colleagues may have added some since.
    this.list.reload();
    void this.dialogs.open(
      () => import('./media-attachment.component').then((module) => module.MediaAttachmentComponent),
      { inputs: { record: this.record(), list: this.list, fullMode: this.fullMode() }, size: 'modal-md' },
    );
  }
}

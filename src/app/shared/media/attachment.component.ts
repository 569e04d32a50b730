import { DialogRef } from '@angular/cdk/dialog';
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, viewChild } from '@angular/core';
import type { MediaAttachment } from '#model/media';
import { DrawingComponent } from './drawing.component';
import { fileUrl } from './media-list';
import { MediaTitlePipe } from './media-title.pipe';
import { PdfComponent } from './pdf.component';

/** Shows one file. Among the files of its record a picture can be drawn on. What the host puts in stands above. */
@Component({
  selector: 'kvx-attachment',
  imports: [DrawingComponent, MediaTitlePipe, NgTemplateOutlet, PdfComponent],
  template: `
    <ng-template #above><ng-content /></ng-template>
    @if (attachment(); as attachment) {
      @if (attachment.mediaType === 'image' && isModal()) {
        <kvx-drawing [attachment]="attachment" [keyId]="keyId()">
          <ng-container [ngTemplateOutlet]="above" />
        </kvx-drawing>
      } @else {
        @if (!isModal()) {
          <h2 class="hidden-label" [id]="titleId">{{ attachment | mediaTitle: (attachment.sequenceNum ?? 1) - 1 }}</h2>
        }
        <div class="above"><ng-container [ngTemplateOutlet]="above" /></div>
        @switch (attachment.mediaType) {
          @case ('pdf') {
            <kvx-pdf [url]="url()" [label]="attachment | mediaTitle: (attachment.sequenceNum ?? 1) - 1" />
          }
          @case ('video') {
            <video
              controls
              playsinline
              [src]="url()"
              [attr.aria-label]="attachment | mediaTitle: (attachment.sequenceNum ?? 1) - 1"
            ></video>
          }
          @case ('audio') {
            <audio
              controls
              [src]="url()"
              [attr.aria-label]="attachment | mediaTitle: (attachment.sequenceNum ?? 1) - 1"
            ></audio>
          }
          @case ('image') {
            <img [src]="url()" [alt]="attachment | mediaTitle: (attachment.sequenceNum ?? 1) - 1" />
          }
        }
      }
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      justify-items: center;
      gap: 10px;
    }
    .above {
      justify-self: start;

      &:empty {
        display: none;
      }
    }
    kvx-drawing {
      justify-self: stretch;
    }
    img,
    video {
      max-width: min(500px, 80vw);
      max-height: 80dvh;
      border-radius: 6px;
    }
    audio {
      max-width: 80vw;
    }
  `,
})
export class AttachmentComponent {
  readonly attachment = input<MediaAttachment>();
  readonly isModal = input(false);
  readonly keyId = input<number | null>();
  private readonly drawing = viewChild(DrawingComponent);
  /** Names the dialog that shows nothing but the file. */
  protected readonly titleId = `${inject(DialogRef).id}-title`;
  protected readonly url = computed(() => fileUrl(this.attachment()?.fileLocation));

  isDrawnOn(): boolean {
    return !!this.drawing()?.isChanged;
  }

  /** Asks before it drops what was drawn. */
  async mayLeave(): Promise<boolean> {
    return (await this.drawing()?.mayLeave()) ?? true;
  }
}

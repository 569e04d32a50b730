import { Component, computed, input, output, signal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconButtonComponent } from '../icon/icon-button.component';
import { ImagePopupComponent } from './image-popup.component';

/** A picture to choose, with a magnifier that shows it large. */
@Component({
  selector: 'image-preview',
  imports: [IconButtonComponent, ImagePopupComponent, TranslatePipe],
  template: `
    @if (thumbnail(); as thumbnail) {
      <div class="frame" [class.selected]="selected()">
        <button
          type="button"
          class="picture"
          [class.selected]="isMarked()"
          [attr.aria-pressed]="isMarked()"
          [attr.aria-disabled]="disabled()"
          (click)="select($event)"
        >
          <img [src]="thumbnail" [alt]="'Image' | translate" />
        </button>
        @if (!doNotShowLoop()) {
          <button
            kvx-icon-button
            class="sm"
            icon="search"
            label="LBL.SHARED.ENLARGE"
            (click)="enlarge($event)"
          ></button>
        }
      </div>
      @if (isGalleryOpen()) {
        <image-popup [modalImages]="[{ img: thumbnail }]" [imagePointer]="0" (cancelEvent)="isGalleryOpen.set(false)" />
      }
    }
  `,
  styles: `
    .frame {
      display: grid;
      gap: 4px;
      padding: 4px;
      border: 1px solid var(--line);
      border-radius: var(--r);
      background: var(--surf);

      &.selected {
        border-color: var(--p);
        background: var(--p-c);
      }
    }
    .picture {
      display: block;
      width: 100%;
      padding: 0;
      border-radius: 6px;

      &.selected {
        outline: 2px solid var(--p);
      }
      &[aria-disabled='true'] {
        cursor: default;
      }
    }
    img {
      display: block;
      width: 100%;
      border-radius: 6px;
    }
    .icon {
      justify-self: end;
    }
  `,
})
export class ImagePreviewComponent {
  readonly thumbnail = input<string | null>();
  readonly selected = input(false);
  readonly disabled = input(false);
  readonly doNotShowLoop = input(false);
  /** Has no effect. */
  readonly imageClass = input('');
  /** `selected` as it stands: what a click means is up to the host. */
  readonly onSelect = output<boolean>();

  protected readonly isMarked = computed(() => this.selected() && !this.doNotShowLoop());
  protected readonly isGalleryOpen = signal(false);

  /** A row around the picture must not take the click for its own. */
  protected select(event: Event): void {
    event.stopPropagation();
    if (!this.disabled()) this.onSelect.emit(this.selected());
  }

  protected enlarge(event: Event): void {
    event.stopPropagation();
    this.isGalleryOpen.set(true);
  }
}

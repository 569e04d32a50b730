import { Component, computed, input, signal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { ImagePopupComponent } from '#shared/image-gallery/image-popup.component';

/** Pictures in a row, as wide as there is room or as thumbnails; a click shows them over the whole screen. */
@Component({
  selector: 'kvx-image-slider',
  imports: [ImagePopupComponent, TranslatePipe],
  template: `
    @for (image of imagesArray(); track $index) {
      <button type="button" [attr.aria-label]="'LBL.SHARED.ENLARGE' | translate" (click)="opened.set($index)">
        <img [src]="image" [alt]="alt()" />
      </button>
    }
    @if (opened() !== undefined) {
      <image-popup [modalImages]="pictures()" [imagePointer]="opened()" (cancelEvent)="opened.set(undefined)" />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      justify-content: center;
      gap: 8px;
    }
    button {
      display: block;
      width: 100%;
      padding: 0;
      cursor: zoom-in;
    }
    img {
      display: block;
      width: 100%;
    }
    :host(.thumbnails) {
      button {
        width: 82px;
        height: 82px;
        overflow: hidden;
        border: 2px solid var(--p);
      }
      img {
        height: 100%;
        object-fit: contain;
      }
    }
  `,
  host: { '[class.thumbnails]': 'needThumbnail()' },
})
export class ImageSliderComponent {
  readonly images = input.required<string | string[]>();
  readonly needThumbnail = input(false);
  readonly alt = input('');
  protected readonly imagesArray = computed(() => [this.images()].flat());
  protected readonly pictures = computed(() => this.imagesArray().map((img) => ({ img })));
  protected readonly opened = signal<number | undefined>(undefined);
}

import { Dialog, type DialogRef } from '@angular/cdk/dialog';
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  inject,
  Injector,
  input,
  type OnInit,
  output,
  signal,
  type TemplateRef,
  viewChild,
} from '@angular/core';
import { TranslateService } from '#core/translate/translate.service';
import { LoadingSpinnerComponent } from '../controls/loading-spinner.component';
import { DialogService } from '../dialog/dialog.service';
import { IconButtonComponent } from '../icon/icon-button.component';

export interface ModalImage {
  img: string;
  /** Only the grid of thumbnails needs it. */
  thumb?: string;
}

const SWIPE = 50;

/** Pictures over the whole screen, one at a time; without a position to start at, their thumbnails come first. */
@Component({
  selector: 'image-popup',
  imports: [IconButtonComponent, LoadingSpinnerComponent],
  templateUrl: './image-popup.component.html',
  styleUrl: './image-popup.component.scss',
})
export class ImagePopupComponent implements OnInit {
  readonly modalImages = input.required<ModalImage[]>();
  /** Read once. */
  readonly imagePointer = input<number>();
  readonly cancelEvent = output();
  private readonly translate = inject(TranslateService);

  private readonly dialogs = inject(Dialog);
  private readonly layers = inject(DialogService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly injector = inject(Injector);
  private readonly layer = viewChild.required<TemplateRef<unknown>>('layer');
  private dialog?: DialogRef;
  private touchedAt?: number;

  protected isGridShown = false;
  protected readonly position = signal(0);
  protected readonly address = computed(() => this.modalImages()[this.position()]?.img);
  protected readonly loadedAddress = signal<string | undefined>(undefined);
  protected readonly loading = computed(() => !this.address() || this.address() !== this.loadedAddress());
  protected readonly hasMore = computed(() => this.modalImages().length > 1);
  /** Larger than the screen, to be moved about. */
  protected readonly isEnlarged = signal(false);

  constructor() {
    // The layer's template is there only then.
    afterNextRender(() => {
      if (!this.isGridShown) this.open(this.imagePointer()!);
    });
  }

  ngOnInit(): void {
    this.isGridShown = (this.imagePointer() ?? -1) < 0;
  }

  protected open(position: number): void {
    this.position.set(position);
    this.isEnlarged.set(false);
    const dialog = this.dialogs.open(this.layer(), {
      ariaLabel: this.translate.translateRef('Image'),
      width: '100vw',
      height: '100dvh',
      hasBackdrop: false,
      closeOnNavigation: false,
    });
    this.layers.add(this.dialogs, dialog);
    dialog.keydownEvents.subscribe(({ key }) => {
      if (key === 'ArrowLeft') this.previous();
      if (key === 'ArrowRight') this.next();
    });
    const closing = dialog.closed.subscribe(() => this.cancelEvent.emit());
    this.destroyRef.onDestroy(() => {
      closing.unsubscribe();
      dialog.close();
    });
    this.dialog = dialog;
  }

  protected previous(): void {
    this.position.update((position) => (position > 0 ? position : this.modalImages().length) - 1);
  }

  protected next(): void {
    this.position.update((position) => (position + 1 < this.modalImages().length ? position + 1 : 0));
  }

  /** Of several pictures the next one comes, a single one comes closer, at the place that was touched. */
  protected touchPicture({ currentTarget, clientX, clientY }: MouseEvent): void {
    if (this.hasMore()) {
      this.next();
      return;
    }
    const frame = currentTarget as HTMLElement;
    const { left, top, width, height } = frame.querySelector('img')!.getBoundingClientRect();
    const centerOn = () => {
      const x = ((clientX - left) / width) * frame.scrollWidth;
      const y = ((clientY - top) / height) * frame.scrollHeight;
      frame.scrollTo(x - frame.clientWidth / 2, y - frame.clientHeight / 2);
    };
    this.isEnlarged.update((isEnlarged) => !isEnlarged);
    if (this.isEnlarged()) afterNextRender({ read: centerOn }, { injector: this.injector });
  }

  protected close(): void {
    this.dialog?.close();
  }

  /** Two fingers, or one on an enlarged page, do not turn to another picture. */
  protected touch({ touches }: TouchEvent): void {
    const isSwipe = touches.length === 1 && this.hasMore() && (window.visualViewport?.scale ?? 1) === 1;
    this.touchedAt = isSwipe ? touches[0].clientX : undefined;
  }

  /** Else the browser may take a swipe for its own way back. */
  protected drag(event: TouchEvent): void {
    if (this.touchedAt !== undefined) event.preventDefault();
  }

  protected release({ changedTouches }: TouchEvent): void {
    if (this.touchedAt === undefined) return;
    const way = changedTouches[0].clientX - this.touchedAt;
    if (way > SWIPE) this.previous();
    if (way < -SWIPE) this.next();
  }
}

import { Dialog, type DialogRef } from '@angular/cdk/dialog';
import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  type ElementRef,
  inject,
  Injector,
  input,
  type OnInit,
  output,
  signal,
  type TemplateRef,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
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
/** How much a touch enlarges, and two fingers at most. */
const CLOSER = 2.5;
const CLOSEST = 8;

interface Point {
  clientX: number;
  clientY: number;
}

const apart = ([one, other]: TouchList) => Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY);
const between = ([one, other]: TouchList): Point => ({
  clientX: (one.clientX + other.clientX) / 2,
  clientY: (one.clientY + other.clientY) / 2,
});

/** Pictures over the whole screen, one at a time; without a position to start at, their thumbnails come first. */
@Component({
  selector: 'image-popup',
  imports: [IconButtonComponent, LoadingSpinnerComponent, TranslatePipe],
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
  private readonly frame = viewChild<ElementRef<HTMLElement>>('frame');
  private touchedAt?: number;
  /** What two fingers began with. */
  private pinched?: { apart: number; scale: number };

  protected isGridShown = false;
  protected readonly position = signal(0);
  protected readonly address = computed(() => this.modalImages()[this.position()]?.img);
  protected readonly loadedAddress = signal<string | undefined>(undefined);
  protected readonly loading = computed(() => !this.address() || this.address() !== this.loadedAddress());
  protected readonly hasMore = computed(() => this.modalImages().length > 1);
  /** Of the size that fits the screen. Above 1 the picture can be moved about. */
  private readonly scale = signal(1);
  protected readonly isEnlarged = computed(() => this.scale() > 1);
  /** In pixels, once it is enlarged. */
  protected readonly width = signal<number | undefined>(undefined);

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
    this.fit();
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
    this.fit();
  }

  protected next(): void {
    this.position.update((position) => (position + 1 < this.modalImages().length ? position + 1 : 0));
    this.fit();
  }

  private fit(): void {
    this.scale.set(1);
    this.width.set(undefined);
  }

  /** Of several pictures the next one comes, a single one comes closer, at the place that was touched. */
  protected touchPicture(event: MouseEvent): void {
    if (this.isEnlarged()) this.fit();
    else if (this.hasMore()) this.next();
    else this.enlarge(CLOSER, event);
  }

  /** What was touched stays where it is. */
  private enlarge(scale: number, { clientX, clientY }: Point): void {
    const frame = this.frame()!.nativeElement;
    const image = frame.querySelector('img')!;
    const { naturalWidth, naturalHeight } = image;
    const fitting = Math.min(frame.clientWidth, (frame.clientHeight * naturalWidth) / naturalHeight);
    const before = image.getBoundingClientRect();
    this.scale.set(Math.min(CLOSEST, Math.max(1, scale)));
    this.width.set(this.isEnlarged() ? fitting * this.scale() : undefined);
    const follow = () => {
      const { left, top, width, height } = image.getBoundingClientRect();
      const x = left + ((clientX - before.left) / before.width) * width;
      const y = top + ((clientY - before.top) / before.height) * height;
      frame.scrollBy(x - clientX, y - clientY);
    };
    afterNextRender({ read: follow }, { injector: this.injector });
  }

  protected close(): void {
    this.dialog?.close();
  }

  /** Two fingers enlarge, and one moves about what is enlarged; else it turns to another picture. */
  protected touch({ touches }: TouchEvent): void {
    this.pinched = touches.length === 2 ? { apart: apart(touches), scale: this.scale() } : undefined;
    const isSwipe = touches.length === 1 && this.hasMore() && !this.isEnlarged();
    this.touchedAt = isSwipe ? touches[0].clientX : undefined;
  }

  /** Else the browser may take a swipe for its own way back. */
  protected drag(event: TouchEvent): void {
    const { pinched } = this;
    if (pinched || this.touchedAt !== undefined) event.preventDefault();
    const { touches } = event;
    if (pinched && touches.length === 2) {
      this.enlarge((pinched.scale * apart(touches)) / pinched.apart, between(touches));
    }
  }

  protected release({ changedTouches }: TouchEvent): void {
    if (this.touchedAt === undefined) return;
    const way = changedTouches[0].clientX - this.touchedAt;
    if (way > SWIPE) this.previous();
    if (way < -SWIPE) this.next();
  }
}

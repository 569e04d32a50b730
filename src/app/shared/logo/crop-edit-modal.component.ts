import {
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { LoadingSpinnerComponent } from '../controls/loading-spinner.component';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';
import { IconComponent } from '../icon/icon.component';
import { cropArea, type CropSizes, draw, LARGEST_ZOOM, type Placing, settle } from './cut-out';

/** Width of the drawing; the page shows it smaller. */
const SHARPNESS = 1600;
/** Share of the cut-out that an arrow key moves the picture by. */
const STEP = 0.02;

const arrows: Record<string, [x: number, y: number]> = {
  ArrowLeft: [-STEP, 0],
  ArrowRight: [STEP, 0],
  ArrowUp: [0, -STEP],
  ArrowDown: [0, STEP],
};

/** Cuts a picture to a fixed size. Whoever opens the dialog closes it when `onClose` tells the result. */
@Component({
  selector: 'kvx-crop-edit-modal',
  imports: [DialogFrameComponent, IconComponent, LoadingSpinnerComponent, TranslatePipe],
  templateUrl: './crop-edit-modal.component.html',
  styleUrl: './crop-edit-modal.component.scss',
})
export class CropEditModalComponent {
  /** The cut-out as a data address; empty when cancelled. */
  readonly onClose = output<string>();

  protected readonly largestZoom = LARGEST_ZOOM;
  protected readonly placing = signal<Placing>({ turns: 0, zoom: 1, x: 0, y: 0 });
  protected readonly picture = signal<ImageBitmap | null>(null);
  protected readonly unreadable = signal(false);

  private readonly canvas = viewChild<ElementRef<HTMLCanvasElement>>('canvas');
  private readonly sizes = signal<CropSizes>({ boundary: { w: 1, h: 1 }, viewport: { w: 1, h: 1 } });
  private readonly area = computed(() => cropArea(this.sizes()));
  private readonly fingers = new Map<number, PointerEvent>();
  private type = '';

  constructor() {
    effect(() => this.show());
    inject(DestroyRef).onDestroy(() => this.picture()?.close());
  }

  async showCropEditModal(file: File, sizes: CropSizes): Promise<void> {
    this.type = file.type;
    this.sizes.set(sizes);
    try {
      this.picture.set(await createImageBitmap(file));
    } catch {
      this.unreadable.set(true);
    }
  }

  protected grab(event: PointerEvent): void {
    (event.target as Element).setPointerCapture(event.pointerId);
    this.fingers.set(event.pointerId, event);
  }

  /** One finger moves the picture, two zoom it as well. */
  protected drag(event: PointerEvent): void {
    if (!this.fingers.has(event.pointerId)) return;
    const before = gripOf([...this.fingers.values()]);
    this.fingers.set(event.pointerId, event);
    const after = gripOf([...this.fingers.values()]);
    const perPixel = this.area().w / this.canvas()!.nativeElement.clientWidth;
    this.zoomTo((this.placing().zoom * after.spread) / before.spread);
    this.move((after.x - before.x) * perPixel, (after.y - before.y) * perPixel);
  }

  protected release(event: PointerEvent): void {
    this.fingers.delete(event.pointerId);
  }

  protected wheel(event: WheelEvent): void {
    event.preventDefault();
    this.zoomTo(this.placing().zoom * Math.exp(-event.deltaY / 1000));
  }

  protected press(event: KeyboardEvent): void {
    const arrow = arrows[event.key];
    if (!arrow) return;
    event.preventDefault();
    const { w, h } = this.sizes().viewport;
    this.move(arrow[0] * w, arrow[1] * h);
  }

  protected zoomTo(zoom: number): void {
    this.place(({ x, y, zoom: former }) => ({ zoom, x: (x * zoom) / former, y: (y * zoom) / former }));
  }

  /** What stands in the middle stays there. */
  protected turn(direction: 1 | -1): void {
    this.place(({ turns, x, y }) => ({ turns: (turns + direction + 4) % 4, x: -direction * y, y: direction * x }));
  }

  protected save(): void {
    const { w, h } = this.sizes().viewport;
    const canvas = document.createElement('canvas');
    canvas.width = w;
    canvas.height = h;
    const context = canvas.getContext('2d')!;
    context.translate(w / 2, h / 2);
    draw(context, this.picture()!, this.placing(), { w, h });
    this.onClose.emit(canvas.toDataURL(this.type, 0.92));
  }

  private move(x: number, y: number): void {
    this.place((placing) => ({ x: placing.x + x, y: placing.y + y }));
  }

  private place(change: (placing: Placing) => Partial<Placing>): void {
    const { width, height } = this.picture()!;
    this.placing.update((placing) =>
      settle({ ...placing, ...change(placing) }, { w: width, h: height }, this.sizes().viewport),
    );
  }

  /** The picture with everything around the cut-out darkened. */
  private show(): void {
    const canvas = this.canvas()?.nativeElement;
    const picture = this.picture();
    if (!canvas || !picture) return;
    const area = this.area();
    const { viewport } = this.sizes();
    const scale = SHARPNESS / area.w;
    canvas.width = SHARPNESS;
    canvas.height = area.h * scale;
    const context = canvas.getContext('2d')!;
    context.setTransform(scale, 0, 0, scale, canvas.width / 2, canvas.height / 2);
    draw(context, picture, this.placing(), viewport);
    context.fillStyle = 'rgb(23 33 43 / 60%)';
    context.rect(-area.w / 2, -area.h / 2, area.w, area.h);
    context.rect(-viewport.w / 2, -viewport.h / 2, viewport.w, viewport.h);
    context.fill('evenodd');
    context.strokeStyle = '#fff';
    context.lineWidth = 3 / scale;
    context.strokeRect(-viewport.w / 2, -viewport.h / 2, viewport.w, viewport.h);
  }
}

/** The middle of the fingers, and how far they are apart. */
function gripOf(fingers: PointerEvent[]): { x: number; y: number; spread: number } {
  const [first, last] = [fingers[0], fingers.at(-1)!];
  return {
    x: (first.clientX + last.clientX) / 2,
    y: (first.clientY + last.clientY) / 2,
    spread: Math.hypot(first.clientX - last.clientX, first.clientY - last.clientY) || 1,
  };
}

import { DialogRef } from '@angular/cdk/dialog';
import {
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toBase64 } from '#core/base64';
import { MediaService } from '#core/clients/media.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { MediaAttachment } from '#model/media';
import { EmptyComponent } from '../controls/empty.component';
import { DialogService } from '../dialog/dialog.service';
import { IconComponent } from '../icon/icon.component';
import { LeaveDialogComponent } from '../leaving/leave-dialog.component';
import { calculateAspectRatioFit, type Click, drawLines, sizeToSave } from './drawing';
import { fileUrl } from './media-list';
import { toJpeg } from './to-jpeg';

const WIDEST = 500;

/** Lines drawn on a picture, which are part of it once it is saved. */
@Component({
  selector: 'kvx-drawing',
  imports: [EmptyComponent, IconComponent, TranslatePipe],
  templateUrl: './drawing.component.html',
  styleUrl: './drawing.component.scss',
})
export class DrawingComponent {
  readonly attachment = input.required<MediaAttachment>();
  readonly keyId = input<number | null>();

  protected readonly colors = [
    { value: '#0000ff', text: 'LBL.MEDIA.BLUE' },
    { value: '#df4b26', text: 'LBL.MEDIA.RED' },
    { value: '#ffef15', text: 'LBL.MEDIA.YELLOW' },
  ];
  protected readonly sizes = [
    { value: 2, text: 'LBL.MEDIA.SMALL' },
    { value: 5, text: 'LBL.MEDIA.NORMAL' },
    { value: 8, text: 'LBL.MEDIA.LARGE' },
  ];
  protected readonly currentColor = signal(this.colors[0].value);
  protected readonly currentSize = signal(this.sizes[0].value);

  private readonly service = inject(MediaService);
  private readonly toast = inject(ToastService);
  private readonly dialogs = inject(DialogService);
  private readonly dialog = inject(DialogRef);
  private readonly task = injectTask((error) => {
    this.toast.errorPopupApi(error);
    // The list then has the picture as it is now.
    if (error.code === 'DRAWN_MEANWHILE') this.service.emitUpdateMedia();
  });
  protected readonly saving = this.task.loading;
  /** How much of the saved picture has been sent, from 0 to 1. */
  protected readonly progress = signal(0);

  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>('canvas');
  protected readonly picture = signal<HTMLImageElement | undefined>(undefined);
  protected readonly failed = signal(false);
  protected readonly fit = computed(() => {
    const picture = this.picture();
    return picture && calculateAspectRatioFit(sizeOf(picture), WIDEST, WIDEST);
  });
  private clicks: Click[] = [];
  private paint = false;
  /** The file that the server has, as far as is known here. */
  private stored = '';
  /** So many of the first points are part of it. */
  private savedClicks = 0;
  /** Something was drawn that isn't saved. */
  isChanged = false;

  constructor() {
    effect(() => {
      const { fileLocation } = this.attachment();
      if (fileLocation !== this.stored) untracked(() => this.load());
    });
    effect(() => this.redraw());
    // The cross, Escape and a click beside the dialog.
    this.dialog.config.closePredicate = () => {
      if (!this.isChanged || !this.dialog.overlayRef.hasAttached()) return true;
      void this.mayLeave().then((isLeft) => isLeft && this.dialog.close());
      return false;
    };
    inject(DestroyRef).onDestroy(() => {
      this.dialog.config.closePredicate = undefined;
      // The browser's way back asks nobody.
      if (this.isChanged) void this.saveImage();
    });
  }

  /** Asks before it drops what was drawn. */
  async mayLeave(): Promise<boolean> {
    if (this.isChanged) {
      const isDropped = await this.dialogs.open<unknown, boolean>(() => Promise.resolve(LeaveDialogComponent));
      if (isDropped) this.isChanged = false;
    }
    return !this.isChanged;
  }

  protected load(): void {
    const { fileLocation } = this.attachment();
    this.read(fileLocation, (picture) => {
      if (fileLocation !== this.attachment().fileLocation) return;
      // Somebody else has drawn on it: what isn't saved yet stays, above theirs.
      this.clicks = this.clicks.slice(this.savedClicks);
      this.savedClicks = 0;
      this.stored = fileLocation;
      this.picture.set(picture);
    });
  }

  private read(fileLocation: string, show: (picture: HTMLImageElement) => void): void {
    this.failed.set(false);
    const picture = new Image();
    // Else what is drawn on it can't be read out again.
    picture.crossOrigin = 'anonymous';
    picture.onload = () => show(picture);
    picture.onerror = () => this.failed.set(true);
    picture.src = fileUrl(fileLocation);
  }

  /** Sharp screens have more pixels than the tool is wide. */
  private redraw(): void {
    const fit = this.fit();
    if (!fit) return;
    const canvas = this.canvas().nativeElement;
    canvas.width = Math.round(fit.width * devicePixelRatio);
    canvas.height = Math.round(fit.height * devicePixelRatio);
    this.draw(canvas);
  }

  private draw(canvas: HTMLCanvasElement): void {
    const context = canvas.getContext('2d')!;
    context.imageSmoothingQuality = 'high';
    // What is transparent would turn black in a photo.
    context.fillStyle = '#fff';
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.drawImage(this.picture()!, 0, 0, canvas.width, canvas.height);
    drawLines(context, this.clicks, canvas.width / this.fit()!.width);
  }

  // The pointer: a mouse, a finger or a pen

  protected press(event: PointerEvent): void {
    if (!event.isPrimary || event.button !== 0 || !this.fit()) return;
    this.paint = true;
    this.addClick(event, false);
  }

  protected move(event: PointerEvent): void {
    if (!this.paint || !event.isPrimary) return;
    const passed = event.getCoalescedEvents?.() ?? [];
    for (const point of passed.length ? passed : [event]) this.addClick(point, true);
  }

  protected release(): void {
    this.paint = false;
  }

  /** However the page is zoomed or the picture scaled, the point is where the picture was touched. */
  private addClick({ clientX, clientY }: PointerEvent, drag: boolean): void {
    const canvas = this.canvas().nativeElement;
    const { left, top, width, height } = canvas.getBoundingClientRect();
    const fit = this.fit()!;
    this.isChanged = true;
    this.clicks.push({
      x: ((clientX - left) / width) * fit.width,
      y: ((clientY - top) / height) * fit.height,
      drag,
      color: this.currentColor(),
      size: this.currentSize(),
    });
    drawLines(canvas.getContext('2d')!, this.clicks, canvas.width / fit.width, this.clicks.length - 1);
  }

  /** Also of what was saved: the picture is as it was taken. */
  protected clear(): void {
    const { takenLocation } = this.attachment();
    // What is saved without them is a change, too.
    this.isChanged = this.savedClicks > 0;
    this.savedClicks = 0;
    this.clicks = [];
    this.paint = false;
    if (!takenLocation) return this.draw(this.canvas().nativeElement);
    // Until it is there, nothing can be saved.
    this.picture.set(undefined);
    this.read(takenLocation, (picture) => {
      this.isChanged = true;
      this.picture.set(picture);
    });
  }

  protected async saveImage(): Promise<void> {
    const { id, finishedId } = this.attachment();
    this.progress.set(0);
    const onProgress = (sent: number) => this.progress.set(sent);
    const { clicks } = this;
    const { length } = clicks;
    const address = await this.task.run(async () => {
      const picture = await toBase64(await this.toFile());
      return this.service.updateMediaRequest(String(id), picture, String(this.keyId()), {
        drawnOn: this.stored,
        finishedId,
        onProgress,
      });
    });
    if (!address) return;
    this.stored = address;
    // Unless they were cleared meanwhile.
    const isSame = clicks === this.clicks;
    this.savedClicks = isSame ? length : 0;
    this.isChanged = !isSame || clicks.length > length;
    this.service.emitUpdateMedia();
    this.toast.successPopup('LBL.MEDIA.SAVED');
  }

  /** At the picture's own size, and in the best quality that isn't larger than an upload may be. */
  private async toFile(): Promise<Blob> {
    const canvas = document.createElement('canvas');
    Object.assign(canvas, sizeToSave(sizeOf(this.picture()!)));
    this.draw(canvas);
    return toJpeg(canvas);
  }
}

const sizeOf = ({ naturalWidth, naturalHeight }: HTMLImageElement) => ({ width: naturalWidth, height: naturalHeight });

import { createDragRef, createDropListRef, type DragRef, moveItemInArray } from '@angular/cdk/drag-drop';
import { DestroyRef, Directive, ElementRef, inject, Injector, input, output } from '@angular/core';
import { PlatformService } from '#core/device/platform.service';

/** A mouse that moves so far is no longer clicking. */
const CLICK = 5;
/** In pixels a frame: a hundred lines pass in some seconds. */
const SCROLL = 10;

/**
 * Rows that are dragged into another order. They are only made ready when one is taken hold of: a hundred rows that
 * always are would take as long as drawing them.
 */
@Directive({ selector: 'tbody[kvxLineDrag]' })
export class LineDragDirective {
  readonly isDraggable = input.required<boolean>();
  /** The ids of the rows as they stand now. */
  readonly dropped = output<number[]>();
  private readonly body = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly list = createDropListRef(this.injector, this.body);
  /** A finger that doesn't rest is about to scroll. */
  private readonly delay = { mouse: 0, touch: inject(PlatformService).isIos() ? 500 : 200 };
  private rows: DragRef[] = [];

  constructor() {
    this.list.lockAxis = 'y';
    this.list.autoScrollStep = SCROLL;
    this.list.dropped.subscribe(({ previousIndex, currentIndex }) => {
      const ids = this.rows.map((row) => Number(row.getRootElement().dataset['id']));
      moveItemInArray(ids, previousIndex, currentIndex);
      if (previousIndex !== currentIndex) this.dropped.emit(ids);
    });
    // Before the row itself hears of it.
    for (const name of ['mousedown', 'touchstart']) {
      this.body.addEventListener(name, ({ target }) => this.prepare(target as Element), {
        capture: true,
        passive: true,
      });
    }
    inject(DestroyRef).onDestroy(() => {
      this.release();
      this.list.dispose();
    });
  }

  private prepare(target: Element): void {
    if (this.list.isDragging()) return;
    this.release();
    if (!this.isDraggable() || target.closest('button, a, input')) return;
    this.rows = Array.from(this.body.querySelectorAll<HTMLElement>('tr[data-id]'), (element) => {
      const row = createDragRef(this.injector, element, {
        dragStartThreshold: CLICK,
        pointerDirectionChangeThreshold: CLICK,
      });
      row.dragStartDelay = this.delay;
      // Where the styles of a row reach it.
      return row.withPreviewContainer('parent');
    });
    this.list.withItems(this.rows);
  }

  private release(): void {
    for (const row of this.rows) row.dispose();
    this.rows = [];
  }
}

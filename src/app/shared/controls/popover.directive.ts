import { FocusTrapFactory } from '@angular/cdk/a11y';
import {
  createFlexibleConnectedPositionStrategy,
  createOverlayRef,
  type ConnectedPosition,
  createRepositionScrollStrategy,
  type OverlayRef,
  STANDARD_DROPDOWN_BELOW_POSITIONS,
} from '@angular/cdk/overlay';
import { TemplatePortal } from '@angular/cdk/portal';
import {
  afterEveryRender,
  booleanAttribute,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
  type TemplateRef,
  ViewContainerRef,
} from '@angular/core';

const BESIDE: ConnectedPosition = {
  originX: 'end',
  originY: 'center',
  overlayX: 'start',
  overlayY: 'center',
  offsetX: 4,
  offsetY: 0,
};
/** Narrower screens have more room below. */
const DESKTOP = '(min-width: 1000px)';

/**
 * A button that opens a template below itself. Escape, a click elsewhere and `close()` shut it, and give the
 * focus back to the button.
 */
@Directive({
  selector: 'button[kvxPopover]',
  exportAs: 'kvxPopover',
  host: { 'aria-haspopup': 'dialog', '[attr.aria-expanded]': 'isOpen()', '(click)': 'toggle($event)' },
})
export class PopoverDirective {
  readonly kvxPopover = input.required<TemplateRef<unknown>>();
  /** Asked at each click; it tells itself why not. */
  readonly kvxPopoverIf = input<() => boolean>(() => true);
  /** To the right of the button, where there is room. */
  readonly kvxPopoverBeside = input(false, { transform: booleanAttribute });
  readonly closed = output();
  readonly isOpen = signal(false);
  private readonly button = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly injector = inject(Injector);
  private readonly view = inject(ViewContainerRef);
  private readonly focusTraps = inject(FocusTrapFactory);
  private overlay?: OverlayRef;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.overlay?.dispose());
  }

  toggle(click?: MouseEvent): void {
    // The second half of a double click has nothing more to say.
    if (click && click.detail > 1) return;
    if (this.isOpen()) this.close();
    else if (this.kvxPopoverIf()()) this.open();
  }

  open(): void {
    if (this.overlay) return;
    const isBeside = this.kvxPopoverBeside() && matchMedia(DESKTOP).matches;
    const overlay = createOverlayRef(this.injector, {
      panelClass: 'kvx-popover',
      disposeOnNavigation: true,
      scrollStrategy: createRepositionScrollStrategy(this.injector),
      positionStrategy: createFlexibleConnectedPositionStrategy(this.injector, this.button)
        .withPositions([...(isBeside ? [BESIDE] : []), ...STANDARD_DROPDOWN_BELOW_POSITIONS])
        .withDefaultOffsetY(4)
        .withViewportMargin(8)
        .withFlexibleDimensions(false)
        .withPush(),
    });
    this.overlay = overlay;
    const pane = overlay.overlayElement;
    pane.setAttribute('role', 'dialog');
    pane.setAttribute('aria-label', this.button.getAttribute('aria-label') ?? this.button.innerText);
    overlay.attach(new TemplatePortal(this.kvxPopover(), this.view));
    const focusTrap = this.focusTraps.create(pane);
    void focusTrap.focusInitialElementWhenReady();
    overlay.outsidePointerEvents().subscribe(({ target }) => {
      // What it opened itself, such as a question or a list of suggestions, lies over it.
      const isAbove = !!(target as Element).closest('.cdk-overlay-container');
      if (!isAbove && !this.button.contains(target as Node)) this.close();
    });
    overlay.keydownEvents().subscribe((event) => {
      if (event.key !== 'Escape') return;
      event.preventDefault();
      this.close();
    });
    // What it shows may come later, and need more room than there is below.
    const placing = afterEveryRender({ write: () => overlay.updatePosition() }, { injector: this.injector });
    overlay.detachments().subscribe(() => {
      placing.destroy();
      focusTrap.destroy();
      this.overlay = undefined;
      this.isOpen.set(false);
      this.closed.emit();
    });
    this.isOpen.set(true);
  }

  close(): void {
    // Its host holds the ends of the focus trap, too: where nothing else takes the focus, they do.
    const hasFocus = this.overlay?.hostElement.contains(document.activeElement);
    this.overlay?.dispose();
    if (hasFocus) this.button.focus();
  }
}

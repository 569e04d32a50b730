import { CdkConnectedOverlay, type ConnectedPosition } from '@angular/cdk/overlay';
import { afterRenderEffect, Component, computed, type ElementRef, input, output, viewChild } from '@angular/core';

const below: ConnectedPosition = { originX: 'start', originY: 'bottom', overlayX: 'start', overlayY: 'top' };
const above: ConnectedPosition = { originX: 'start', originY: 'top', overlayX: 'start', overlayY: 'bottom' };

/** What a typeahead offers, under its field or above it. The focus stays in the field. */
@Component({
  selector: 'kvx-typeahead-list',
  imports: [CdkConnectedOverlay],
  template: `
    <ng-template
      cdkConnectedOverlay
      cdkConnectedOverlayPush
      [cdkConnectedOverlayOpen]="suggestions().length > 0"
      [cdkConnectedOverlayOrigin]="origin()"
      [cdkConnectedOverlayMinWidth]="origin().offsetWidth"
      [cdkConnectedOverlayPositions]="places()"
      [cdkConnectedOverlayViewportMargin]="8"
    >
      <div #list role="listbox" [id]="id()" [attr.aria-label]="origin().placeholder" (mousedown)="keepFocus($event)">
        @for (text of suggestions(); track $index) {
          <button
            type="button"
            role="option"
            tabindex="-1"
            [id]="id() + '-' + $index"
            [attr.aria-selected]="$index === active()"
            (click)="choose.emit(text)"
          >
            <span>
              @for (piece of pieces(text); track $index) {
                <span [class.marked]="$odd" [textContent]="piece"></span>
              }
            </span>
            @if (stars(); as stars) {
              <span class="stars" [attr.aria-label]="stars(text) + ' / 5'">{{ '★'.repeat(stars(text)) }}</span>
            }
          </button>
        }
      </div>
    </ng-template>
  `,
  styles: `
    :host {
      position: absolute;
    }
    /* Side by side, their texts would make it as wide as the page. */
    div {
      display: grid;
      width: 100%;
      max-width: min(420px, calc(100vw - 16px));
      max-height: min(320px, 50dvh);
      margin: 4px 0;
      padding: 4px;
      overflow: auto;
      background: var(--surf);
      border: 1px solid var(--line);
      border-radius: var(--r);
      box-shadow: var(--shadow);
    }
    button {
      justify-content: flex-start;
      width: 100%;
      min-height: var(--control);
      padding: 4px 10px;
      font-weight: 450;
      text-align: left;
      overflow-wrap: anywhere;

      &[aria-selected='true'] {
        background: var(--p-c);
        color: var(--on-p-c);
      }
    }
    .marked {
      font-weight: 700;
    }
    .stars {
      margin-left: auto;
      color: var(--warn);
      white-space: nowrap;
    }
  `,
})
export class TypeaheadListComponent {
  readonly origin = input.required<HTMLInputElement>();
  readonly id = input.required<string>();
  readonly suggestions = input.required<string[]>();
  readonly active = input.required<number>();
  readonly stars = input<(text: string) => number>();
  /** Stands out wherever it occurs. */
  readonly marked = input('');
  readonly isAbove = input(false);
  readonly choose = output<string>();
  protected readonly places = computed(() => (this.isAbove() ? [above, below] : [below, above]));
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');

  constructor() {
    afterRenderEffect(() => this.list()?.nativeElement.children[this.active()]?.scrollIntoView({ block: 'nearest' }));
  }

  /** Each second piece is the marked text. */
  protected pieces(text: string): string[] {
    const marked = this.marked();
    return marked ? text.split(marked).flatMap((piece, place) => (place ? [marked, piece] : [piece])) : [text];
  }

  protected keepFocus(event: Event): void {
    event.preventDefault();
  }
}

import { afterNextRender, Directive, ElementRef, inject, input } from '@angular/core';
import { readNumber } from '#shared/lines/rules/line-numbers';

export const pointsText = (points: number | null | undefined): string => String(points ?? '');
/** With the minus sign of prices, which is as wide as a digit. */
export const shownPoints = (points: number): string => String(points).replace('-', '−');
/** An empty field is no number, not 0. */
export const typedPoints = (text: string): number | null => readNumber(text, true);

/** A count of points that is typed over; what has been spent is below 0. */
@Directive({
  selector: 'input[kvxPoints]',
  host: { class: 'num', autocomplete: 'off', '(focus)': 'field.select()', '(beforeinput)': 'filter($event)' },
})
export class PointsFieldDirective {
  /** "start" takes the cursor: somebody has opened the row to type here. */
  readonly kvxPoints = input<'' | 'start'>('');
  protected readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  constructor() {
    afterNextRender(() => {
      if (this.kvxPoints()) this.field.focus();
    });
  }

  protected filter(event: InputEvent): void {
    if (/[^\d.,\s-]/.test(event.data ?? '')) event.preventDefault();
  }
}

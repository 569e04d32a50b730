import { Directive, ElementRef, inject, input } from '@angular/core';

/**
 * What is typed into a filled field mostly replaces it: entering it selects all, and so does the first click after that or
 * after its text was taken with Enter. The next click places the cursor.
 */
@Directive({
  selector: 'input[kvxSelectsAll]',
  host: {
    '(focus)': 'begin()',
    '(keydown.enter)': "kvxSelectsAll() === 'search' ? (isBegun = true) : begin()",
    '(input)': 'isBegun = false',
    '(mousedown)': 'press()',
    '(click)': 'selectOnce()',
  },
})
export class SelectsAllDirective {
  /** In a search one may type on after Enter. */
  readonly kvxSelectsAll = input<'' | 'search'>('');
  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  protected isBegun = false;

  protected begin(): void {
    this.isBegun = true;
    this.field.select();
  }

  /** A press on a selected text would place the cursor only after the click. */
  protected press(): void {
    if (this.isBegun) this.field.setSelectionRange(0, 0);
  }

  /** Whoever has marked some of it wants that. */
  protected selectOnce(): void {
    if (this.isBegun && this.field.selectionStart === this.field.selectionEnd) this.field.select();
    this.isBegun = false;
  }
}

import { Directive, ElementRef, inject } from '@angular/core';

/** Blanks copied along with a VIN would push its end out of the field. */
@Directive({ selector: 'input[kvxTrimPaste]', host: { '(paste)': 'paste($event)' } })
export class TrimPasteDirective {
  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  protected paste(event: ClipboardEvent): void {
    const text = event.clipboardData?.getData('text/plain') ?? '';
    const trimmed = text.replace(/\s/g, '');
    if (trimmed === text) return;
    event.preventDefault();
    const { selectionStart, selectionEnd, value, maxLength } = this.field;
    const room = maxLength < 0 ? trimmed.length : maxLength - value.length + (selectionEnd! - selectionStart!);
    this.field.setRangeText(trimmed.slice(0, Math.max(room, 0)), selectionStart!, selectionEnd!, 'end');
    this.field.dispatchEvent(new Event('input', { bubbles: true }));
  }
}

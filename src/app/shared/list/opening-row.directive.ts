import { Directive, ElementRef, inject } from '@angular/core';

/** A click anywhere in the table row does what the row's first link or button does; a link opens beside as usual. */
@Directive({
  selector: 'tr[openingRow]',
  host: {
    '(click)': 'open($event)',
    '(auxclick)': 'open($event)',
    // Else the middle button begins to scroll.
    '(mousedown)': '$event.button !== 1',
  },
})
export class OpeningRowDirective {
  private readonly row = inject<ElementRef<HTMLTableRowElement>>(ElementRef).nativeElement;

  protected open({ target, button, ctrlKey, metaKey }: MouseEvent): void {
    const isOwnClick = (target as Element).closest('a, button');
    // Somebody who marks a text to copy it wants to stay.
    if (isOwnClick || getSelection()?.toString()) return;
    const opener = this.row.querySelector<HTMLElement>('a, button');
    const isBeside = button === 1 || ctrlKey || metaKey;
    if (isBeside && opener instanceof HTMLAnchorElement) window.open(opener.href, '_blank', 'noopener');
    else if (!button) opener?.click();
  }
}

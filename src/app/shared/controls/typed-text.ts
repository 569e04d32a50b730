import { ElementRef, inject } from '@angular/core';
import { decimalMark, withoutPoints } from '#model/amounts';
import { LocalStorageService } from '#core/storage/local-storage.service';

/**
 * Gives what stands in the field after an input. In a field of figures, points may part thousands in the shop's
 * country; but one that the field wrote itself begins the decimals, whatever digits are changed beside it.
 */
export function injectTypedText(): (event: Event) => string {
  const field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  const storage = inject(LocalStorageService);
  /** What the user has typed, with each point in it. */
  let typed: string | undefined;
  let isTyping = false;
  field.addEventListener('beforeinput', () => {
    const { value, selectionStart, selectionEnd } = field;
    const kept = value.slice(0, selectionStart ?? 0) + value.slice(selectionEnd ?? 0);
    isTyping = value === typed || !kept.includes('.');
  });
  return (event) => {
    // A key that was refused has left its mark, and fields also tell what they write themselves.
    typed = isTyping && event instanceof InputEvent ? field.value : undefined;
    isTyping = false;
    const isFigure = typed !== undefined && field.classList.contains('num');
    return isFigure ? withoutPoints(field.value, decimalMark(storage.getCountry())) : field.value;
  };
}

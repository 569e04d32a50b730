import { Directive, input } from '@angular/core';

const editing = ['Delete', 'Backspace', 'Tab', 'Escape', 'Enter', 'End', 'Home', 'ArrowLeft', 'ArrowUp', 'ArrowRight'];
const shortcuts = ['a', 'c', 'v', 'x'];

/** Refuses every key but digits, the full stop and those for editing. */
@Directive({ selector: '[onlyNumbersAllowed]', host: { '(keydown)': 'filter($event)' } })
export class NumberOnlyDirective {
  /** Refuses the full stop too. */
  readonly onlyNumber = input(false);

  protected filter(event: KeyboardEvent): void {
    const { key, code } = event;
    const isShortcut = (event.ctrlKey || event.metaKey) && shortcuts.includes(key.toLowerCase());
    const isPoint = key === '.' && code !== 'NumpadDecimal' && !this.onlyNumber();
    if (!editing.includes(key) && !isShortcut && !isPoint && !/^[0-9]$/.test(key)) event.preventDefault();
  }
}

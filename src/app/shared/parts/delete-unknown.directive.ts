import { afterEveryRender, Directive, ElementRef, inject } from '@angular/core';

/** Shows nothing where a part number or maker is not known. The field behind the input keeps its word for that. */
@Directive({ selector: 'input[delete-unknown]' })
export class DeleteUnknownDirective {
  constructor() {
    const input = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
    afterEveryRender(() => {
      if (input.value.includes('UNKNOWN')) input.value = '';
    });
  }
}

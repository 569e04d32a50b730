import { Component, output } from '@angular/core';
import { IconButtonComponent } from '../icon/icon-button.component';

/** At the end of the filters of a list, in whose form they stand: the first one sends it. */
@Component({
  selector: 'kvx-filter-commands',
  imports: [IconButtonComponent],
  template: `
    <button kvx-icon-button type="submit" class="sm on" icon="search" label="LBL.AUTOPART.APPLY_SEARCH"></button>
    <button
      kvx-icon-button
      class="sm"
      icon="ink_eraser"
      label="LBL.AUTOPART.CLEAN_FILTER"
      (click)="clean.emit()"
    ></button>
  `,
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class FilterCommandsComponent {
  readonly clean = output();
}

import { Component, input, model } from '@angular/core';
import { IconComponent } from '#shared/icon/icon.component';

const MOST = 5;

/** From no star to five: pressed with a finger, or counted up and down with the arrow keys. */
@Component({
  selector: 'kvx-stars',
  imports: [IconComponent],
  template: `
    @for (star of stars; track star) {
      <span><kvx-icon [name]="star <= value() ? 'star_filled' : 'star'" /></span>
    }
  `,
  styles: `
    :host {
      display: inline-flex;
      border-radius: 8px;
      color: var(--warn-sign);
    }
    span {
      display: grid;
      place-items: center;
      width: 48px;
      height: 48px;
      cursor: pointer;
    }
    kvx-icon {
      width: 40px;
      height: 40px;
    }
  `,
  host: {
    role: 'slider',
    tabindex: '0',
    'aria-valuemin': '0',
    '[attr.aria-valuemax]': 'stars.length',
    '[attr.aria-valuenow]': 'value()',
    '[attr.aria-label]': 'label()',
    '(click)': 'choose($event)',
    '(keydown)': 'press($event)',
  },
})
export class StarsComponent {
  readonly value = model.required<number>();
  readonly label = input.required<string>();
  protected readonly stars = Array.from({ length: MOST }, (_, place) => place + 1);

  protected choose({ currentTarget, target }: Event): void {
    const star = (target as Element).closest('span');
    const place = [...(currentTarget as Element).children].indexOf(star!);
    if (place >= 0) this.value.set(this.stars[place]);
  }

  protected press(event: KeyboardEvent): void {
    const step = { ArrowRight: 1, ArrowUp: 1, ArrowLeft: -1, ArrowDown: -1 }[event.key];
    if (!step) return;
    event.preventDefault();
    this.value.update((stars) => Math.min(MOST, Math.max(0, stars + step)));
  }
}

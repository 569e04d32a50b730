import { Component, input, output } from '@angular/core';

/** An on/off switch. The host holds the state and hands it back as `value`. */
@Component({
  selector: 'checkbox-slider',
  template: `<input
    #box
    type="checkbox"
    role="switch"
    [attr.aria-label]="label() || null"
    [checked]="value()"
    [disabled]="disabled()"
    (change)="flip(box)"
  />`,
  styleUrl: './checkbox-slider.component.scss',
})
export class CheckboxSliderComponent {
  readonly value = input(false);
  readonly disabled = input(false);
  /** Names the switch to screen readers where no label surrounds it. */
  readonly label = input('');
  readonly onChange = output<boolean>();

  protected flip(box: HTMLInputElement): void {
    const isOn = box.checked;
    // A host that refuses the change leaves the switch as it was.
    box.checked = this.value();
    this.onChange.emit(isOn);
  }
}

import { afterRenderEffect, Component, computed, contentChildren, input, signal } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { LabelEditComponent } from '../label-edit/label-edit.component';
import type { Refusal } from './mark-refused';

const messages: Record<string, string> = {
  required: 'LBL.SHARED.FIELD_REQUIRED',
  email: 'LBL.SHARED.FIELD_EMAIL',
};
let fields = 0;

/**
 * An input or more of a signal form under their label. One that was left in a wrong state is marked, and what
 * is wrong stands below: the message of the form's rule, or a general one.
 */
@Component({
  selector: 'kvx-field',
  imports: [LabelEditComponent, TranslatePipe],
  template: `
    <label [htmlFor]="inputId()">
      <kvx-label-edit [ref]="label()" />
      @if (isRequired()) {
        <span class="required" aria-hidden="true">*</span>
      }
      <ng-content select="[labelEnd]" />
    </label>
    <ng-content />
    @if (error(); as text) {
      <span class="error" [id]="errorId">{{ text | translate }}</span>
    }
  `,
  host: { class: 'field' },
})
export class FieldComponent {
  readonly label = input.required<string>();
  protected readonly errorId = `field-${++fields}-error`;
  protected readonly inputId = signal('');
  private readonly inputs = contentChildren(FormField, { descendants: true });

  protected readonly isRequired = computed(() => this.inputs().some(({ state }) => state().required()));
  protected readonly error = computed(() => {
    const wrong = this.inputs().find(isWrong);
    const first = wrong?.state().errors()[0];
    if (!first) return undefined;
    const message = first.message ?? messages[first.kind] ?? 'LBL.SHARED.FIELD_WRONG';
    const theirs = wordsFor(wrong!.element, (first as Partial<Refusal>).theirs);
    return theirs ? `${message}: ${theirs}` : message;
  });

  constructor() {
    afterRenderEffect(() => {
      this.inputs().forEach((field, index) => {
        const control = controlOf(field.element);
        if (!control) return;
        if (index === 0) {
          control.id ||= this.errorId.replace('error', 'input');
          this.inputId.set(control.id);
        }
        if (isWrong(field)) {
          control.setAttribute('aria-invalid', 'true');
          control.setAttribute('aria-describedby', this.errorId);
        } else {
          control.removeAttribute('aria-invalid');
          control.removeAttribute('aria-describedby');
        }
      });
    });
  }
}

function isWrong({ state }: FormField<unknown>): boolean {
  const isRefused = () =>
    state()
      .errors()
      .some(({ kind }) => kind === 'refused');
  return state().invalid() && (state().touched() || isRefused());
}

/** A component that is bound to a form has its input inside. */
function controlOf(element: HTMLElement): HTMLElement | null {
  const controls = 'input, select, textarea';
  return element.matches(controls) ? element : element.querySelector(controls);
}

/** As the field would show it: of a choice not its code. */
function wordsFor(element: HTMLElement, value: unknown): string {
  const control = controlOf(element);
  const text = String(value ?? '');
  if (!(control instanceof HTMLSelectElement)) return text;
  return [...control.options].find((option) => option.value === text)?.text ?? '';
}

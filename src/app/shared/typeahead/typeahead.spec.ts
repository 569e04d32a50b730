import { ApplicationRef, Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form, FormField } from '@angular/forms/signals';
import { firstHighlight } from './first-highlight';
import { TypeaheadDirective } from './typeahead.directive';

@Component({
  imports: [FormField, TypeaheadDirective],
  template: `<form (submit)="submit($event)">
    <input
      [formField]="form.make"
      [typeahead]="source"
      [typeaheadMinLength]="minLength()"
      [typeaheadLimit]="2"
      [typeaheadCompletes]="completes()"
      (typeaheadSelect)="chosen = $event + '/' + model().make"
    />
  </form>`,
})
class HostComponent {
  readonly model = signal({ make: '' });
  readonly form = form(this.model);
  readonly minLength = signal(2);
  readonly completes = signal(false);
  readonly source = vi.fn((): Promise<string[]> => Promise.resolve(['Honda', 'Hyundai', 'Hummer']));
  readonly submit = vi.fn((event: Event) => event.preventDefault());
  chosen = '';
}

const options = () => [...document.querySelectorAll('[role=option]')].map(({ textContent }) => textContent.trim());

/** Lets an answer that came reach the screen, if it does. */
async function settle(): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve));
  await TestBed.inject(ApplicationRef).whenStable();
}

async function render() {
  const fixture = TestBed.createComponent(HostComponent);
  document.body.append(fixture.nativeElement);
  await fixture.whenStable();
  const field: HTMLInputElement = fixture.nativeElement.querySelector('input');
  return {
    fixture,
    field,
    host: fixture.componentInstance,
    type: (text: string) => {
      field.value = text;
      field.dispatchEvent(new Event('input'));
    },
    /** False when the browser's own answer to the key was prevented. */
    press: (key: string) => field.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })),
  };
}

describe('TypeaheadDirective', () => {
  beforeAll(() => (Element.prototype.scrollIntoView ??= () => {}));

  it('hands a chosen text over like a typed one, by key and by mouse', async () => {
    const { host, type, press, field } = await render();
    type('h');
    type('ho');
    await vi.waitUntil(() => options().length);
    expect(options()).toEqual(['Honda', 'Hyundai']);
    expect(host.source).toHaveBeenCalledExactlyOnceWith('ho');
    press('ArrowDown');
    expect(press('Enter')).toBe(false);
    expect([host.model().make, host.chosen]).toEqual(['Honda', 'Honda/Honda']);
    await vi.waitUntil(() => !options().length);

    type('hy');
    await vi.waitUntil(() => options().length);
    document.querySelectorAll<HTMLElement>('[role=option]')[1].click();
    expect([field.value, host.chosen]).toEqual(['Hyundai', 'Hyundai/Hyundai']);
  });

  it('leaves the typed text alone while nothing is highlighted', async () => {
    const { host, type, press } = await render();
    type('ho');
    await vi.waitUntil(() => options().length);
    expect(press('Enter')).toBe(true);
    await vi.waitUntil(() => !options().length);
    expect(host.model().make).toBe('ho');
  });

  it('shows only the answer to the latest request, and none that failed or came too late', async () => {
    const { host, type, press, field } = await render();
    const answers: ((texts: string[]) => void)[] = [];
    host.source.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
    type('ho');
    await vi.waitUntil(() => answers.length === 1);
    type('hon');
    await vi.waitUntil(() => answers.length === 2);
    answers[1](['Honda']);
    await vi.waitUntil(() => options().length);
    answers[0](['Holden']);
    await settle();
    expect(options()).toEqual(['Honda']);

    host.source.mockRejectedValueOnce(new Error('down'));
    type('hond');
    await vi.waitUntil(() => !options().length);
    type('honda');
    await vi.waitUntil(() => answers.length === 3);
    press('Escape');
    field.dispatchEvent(new Event('blur'));
    answers[2](['Honda']);
    await settle();
    expect(options()).toEqual([]);
  });

  it('completes the text as it stands, not as it was when the list came', async () => {
    const { fixture, host, type, press, field } = await render();
    host.completes.set(true);
    await fixture.whenStable();
    host.source.mockResolvedValueOnce(['2014', '2015']);
    type('201');
    await vi.waitUntil(() => options().length);
    type('2015');
    expect(press('Tab')).toBe(true);
    expect([field.value, host.chosen]).toEqual(['2015', '2015/2015']);

    host.source.mockResolvedValueOnce(['Honda']);
    type('hon');
    await vi.waitUntil(() => options().join() === 'Honda');
    press('ArrowDown');
    press('Enter');
    expect(field.value).toBe('Honda');
  });

  it('completes a field that was left before its answer came, unless somebody has returned to it', async () => {
    const { fixture, host, type, press, field } = await render();
    host.completes.set(true);
    await fixture.whenStable();
    for (const [isBack, expected] of [
      [false, 'Honda'],
      [true, 'hon'],
    ] as const) {
      let answer!: (texts: string[]) => void;
      host.source.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
      field.focus();
      type('hon');
      await vi.waitUntil(() => answer);
      press('Tab');
      field.blur();
      if (isBack) field.focus();
      answer(['Honda']);
      await settle();
      expect(host.model().make).toBe(expected);
    }
  });

  it('opens an empty field that asks for no letters', async () => {
    const { fixture, host, field } = await render();
    host.minLength.set(0);
    await fixture.whenStable();
    field.focus();
    await vi.waitUntil(() => options().length);
    expect(field.getAttribute('aria-controls')).toBe(document.querySelector('[role=listbox]')!.id);

    // A dialog gives the focus back: then nobody has asked for it.
    const dialog = document.createElement('cdk-dialog-container');
    dialog.append(document.createElement('button'));
    document.body.append(dialog);
    dialog.querySelector('button')!.focus();
    field.focus();
    dialog.remove();
    await settle();
    expect(options()).toEqual([]);
  });
});

it.each([
  ['completes what was typed', 'ho', true, 1],
  ['prefers the text itself', 'civic', true, 3],
  ['keeps a text that the list does not continue', 'x', true, -1],
  ['completes nothing in a field that was only entered', 'ho', false, -1],
  ['chooses nothing for an empty field', ' ', true, -1],
  ['finds a phone number by its digits', '707555', true, 4],
  ['finds one that was typed as it is dialled at home', '0707 555', true, 4],
  ['finds a name without its accents', 'ana pe', true, 5],
])('%s', (_, text, isTyped, place) => {
  expect(firstHighlight(['Acura', 'Honda', 'Civic Si', 'Civic', '+1 (707) 555-0110', 'Ana Pérez'], text, isTyped)).toBe(
    place,
  );
});

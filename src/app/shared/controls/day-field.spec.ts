import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DayFieldComponent } from './day-field.component';

@Component({
  imports: [DayFieldComponent],
  template: '<form><kvx-day-field label="Done on" [day]="day()" (picked)="day.set($event)" /></form>',
})
class HostComponent {
  readonly day = signal('01-02-2027');
}

it('takes and shows the day before its month where people write it so, and names it', async () => {
  localStorage.setItem('country', 'CL');
  document.documentElement.lang = 'es';
  const fixture = TestBed.createComponent(HostComponent);
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  const field = element.querySelector('input')!;
  expect(field.value).toBe('02-01-2027');
  field.value = '6/1/2027';
  field.dispatchEvent(new Event('input'));
  await fixture.whenStable();
  expect(element.textContent).toContain('6 de enero');
  field.dispatchEvent(new Event('change'));
  expect([field.value, fixture.componentInstance.day()]).toEqual(['06-01-2027', '01-06-2027']);
  document.documentElement.lang = 'en';
  localStorage.clear();
});

it('keeps what is no day in its place, and its form from being saved', async () => {
  const fixture = TestBed.createComponent(HostComponent);
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  const field = element.querySelector('input')!;
  const type = async (text: string) => {
    field.value = text;
    field.dispatchEvent(new Event('change'));
    await fixture.whenStable();
    const told = element.querySelector('[role=alert]') !== null;
    return [field.value, fixture.componentInstance.day(), element.querySelector('form')!.checkValidity(), told];
  };
  expect(await type('15-11-2026')).toEqual(['15-11-2026', '01-02-2027', false, true]);
  expect(await type('11/15/26')).toEqual(['11-15-2026', '11-15-2026', true, false]);
  // Back to the day that stands there.
  expect((await type('tomorrow'))[2]).toBe(false);
  expect(await type('11-15-2026')).toEqual(['11-15-2026', '11-15-2026', true, false]);
  // Nobody is corrected in the midst of the next one.
  field.dispatchEvent(new Event('focus'));
  field.value = '1';
  field.dispatchEvent(new Event('input'));
  await fixture.whenStable();
  expect(element.querySelector('[role=alert]')).toBeNull();
});

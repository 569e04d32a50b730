import { ApplicationRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { ConfirmService } from './confirm.service';
import { MessageModalEventsService } from './message-modal-events.service';
import { MessageModalService } from './message-modal.service';

const button = (text: string): HTMLElement =>
  [...document.querySelectorAll<HTMLElement>('.kvx-dialog button')].find((one) => one.textContent!.trim() === text)!;

const dialog = (part = 'footer'): Promise<HTMLElement> =>
  vi.waitUntil(() => document.querySelector<HTMLElement>(`.kvx-dialog ${part}`));

beforeEach(() => {
  localStorage.clear();
  localStorage.setItem('language', 'EN');
  localStorage.setItem('languageEN', '{"LBL":{"DIALOGS":{"OK":"OK","CLOSE":"Close"}}}');
});

describe('ConfirmService', () => {
  it.each([
    ['OK', true, () => button('OK').click()],
    ['Close', false, () => button('Close').click()],
    ['the cross', null, () => document.querySelector<HTMLElement>('.kvx-dialog [aria-label=Close]')!.click()],
    ['a click beside the dialog', null, () => document.querySelector<HTMLElement>('.kvx-backdrop')!.click()],
  ])('answers %s with %s', async (_, expected, answer) => {
    const asked = TestBed.inject(ConfirmService).confirm('Warning', 'Delete <b>it</b>?<img src=x onerror="alert()">');
    await dialog();
    const body = document.querySelector('.kvx-dialog .body')!;
    expect(body.querySelector('b')!.textContent).toBe('it');
    expect(body.innerHTML).not.toContain('onerror');
    answer();
    expect(await asked).toBe(expected);
    expect(document.querySelector('.kvx-dialog')).toBeNull();
  });
});

it('a double click asks once, and does not answer', async () => {
  const confirmations = TestBed.inject(ConfirmService);
  const asked = confirmations.confirm('Warning', 'Delete it?');
  // The button may call again before the dialog is there.
  expect(await confirmations.confirm('Warning', 'Delete it?')).toBeNull();
  await dialog();
  expect(document.querySelectorAll('.kvx-dialog')).toHaveLength(1);
  button('OK').dispatchEvent(new MouseEvent('click', { detail: 2, bubbles: true, cancelable: true }));
  expect(document.querySelectorAll('.kvx-dialog')).toHaveLength(1);
  button('Close').click();
  expect(await asked).toBe(false);
});

it.each([
  ['gives the cursor back to a button that is off when it asks', true, true],
  ['gives the cursor back to a button that was off until then', true, false],
  ['gives no cursor to a button that was left before', false, false],
])('%s', async (_, wasOff, isOff) => {
  const confirmations = TestBed.inject(ConfirmService);
  const asking = document.body.appendChild(document.createElement('button'));
  asking.focus();
  // Browsers take the cursor from what is switched off.
  if (wasOff) asking.onblur = () => (asking.disabled = true);
  asking.blur();
  asking.disabled = isOff;
  const asked = confirmations.confirm('Warning', 'Delete it?');
  await dialog();
  asking.disabled = false;
  button('Close').click();
  await asked;
  await TestBed.inject(ApplicationRef).whenStable();
  expect(document.activeElement).toBe(wasOff ? asking : document.body);
  asking.remove();
});

describe('MessageModalService', () => {
  it('keeps the wish not to see a message again, and tells when it is closed', async () => {
    const messages = TestBed.inject(MessageModalService);
    const closed = vi.fn();
    TestBed.inject(MessageModalEventsService).onClose.subscribe(closed);
    messages.info('Info', 'The item is gone', 'itemRemoved', true);
    const box = await dialog('input');
    box.click();
    expect(messages.dontShowDialog('itemRemoved')).toBe(true);
    box.click();
    expect(messages.dontShowDialog('itemRemoved')).toBe(false);
    expect(closed).not.toHaveBeenCalled();
    button('Close').click();
    expect(closed).toHaveBeenCalledOnce();
  });

  it('shows the message of a failure that has no label', async () => {
    TestBed.inject(MessageModalService).errorApi('Error', {
      status: 'ERROR',
      type: '',
      code: '',
      message: 'Printer is off',
    });
    await dialog();
    expect(document.querySelector('.kvx-dialog .body')!.textContent).toContain('Printer is off');
    expect(document.querySelector('.kvx-dialog input')).toBeNull();
  });
});

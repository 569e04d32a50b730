import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { StepsService } from './steps.service';

afterEach(() => document.body.replaceChildren());

it.each([
  ['where the user has got to alone', 'kvx-item-part', ['partNumber'], 'kvx-item-part #partNumber'],
  ['where the user has gone back to', 'kvx-menu', ['main-menu-tour-auto-parts'], '#main-menu-tour-auto-parts'],
  [
    'where it was left, when nothing of it is on the screen',
    'kvx-order-part',
    ['context-footer-help-button', 'partNumber'],
    '#add-new-inventory',
  ],
])('takes a tour up again %s', async (_case, screen, ids, expected) => {
  const router = TestBed.inject(Router);
  const url = vi.spyOn(router, 'url', 'get').mockReturnValue('/main/inventoryHistory');
  const go = vi.spyOn(router, 'navigateByUrl').mockResolvedValue(true);
  const steps = TestBed.inject(StepsService);
  await steps.initiateTour('tourAddPartInventory');
  steps.step.update((step) => ({ ...step!, step: 3 }));
  steps.noteSeen();

  url.mockReturnValue('/main/elsewhere');
  const shown = document.body.appendChild(document.createElement(screen));
  for (const id of ids) shown.append(Object.assign(document.createElement('p'), { id }));
  vi.spyOn(HTMLElement.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 10, 10));
  await steps.recoverTour();
  expect(steps.step()!.selectorOfEl).toBe(expected);
  expect(go.mock.calls).toEqual(expected === '#add-new-inventory' ? [['/main/inventoryHistory']] : []);
});

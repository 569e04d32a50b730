import { TestBed } from '@angular/core/testing';
import { ApplicationRef } from '@angular/core';
import { injectRead } from './read';

it('keeps the former value when a later request fails, and says so until one is answered', async () => {
  const load = vi.fn<() => Promise<string[]>>().mockResolvedValueOnce(['a']);
  load.mockRejectedValueOnce({ status: 'ERROR', type: 'X', code: 'X', message: 'No' }).mockResolvedValueOnce([]);
  const read = TestBed.runInInjectionContext(() => injectRead({ params: () => 1, load, initial: [] as string[] }));
  const states = [];
  for (let turn = 0; turn < 3; turn++) {
    await TestBed.inject(ApplicationRef).whenStable();
    states.push([read.value(), read.failed()]);
    read.reload();
  }
  expect(states).toEqual([
    [['a'], false],
    [['a'], true],
    [[], false],
  ]);
});

it('asks again for what has changed while an answer was on its way', async () => {
  let stored = 'former';
  const load = vi.fn(async () => stored);
  const read = TestBed.runInInjectionContext(() => injectRead({ params: () => 1, load, initial: '' }));
  TestBed.tick();
  stored = 'changed';
  read.reload();
  await TestBed.inject(ApplicationRef).whenStable();
  expect(read.value()).toBe('changed');
  expect(load).toHaveBeenCalledTimes(2);
});

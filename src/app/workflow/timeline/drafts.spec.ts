import { signal } from '@angular/core';
import { Drafts } from './drafts';

it('goes over what its user saw, whatever was read since or came while the page was closed', () => {
  const answer = signal({});
  const open = () => new Drafts<{ hours?: string }, { timeDone: number }>(answer);
  let hours = open();
  hours.type(5, { hours: '3' }, { timeDone: 1 });
  answer.set({});
  hours.type(5, { hours: '3.5' }, { timeDone: 2 });
  const kept = JSON.stringify(hours.kept());
  hours = open();
  hours.resume(JSON.parse(kept));
  expect([hours.of(5), hours.seen(5)]).toEqual([{ hours: '3.5' }, { timeDone: 1 }]);

  // What is corrected while it is saved goes over the answer.
  hours.settle(5, hours.of(5)!);
  hours.type(5, { hours: '4' }, { timeDone: 1 });
  expect(hours.seen(5)).toBeUndefined();
});

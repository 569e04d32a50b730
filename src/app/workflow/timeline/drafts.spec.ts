import { signal } from '@angular/core';
import { Drafts } from './drafts';

it('goes over what its user saw or has sent, whatever was read since or came while the page was closed', () => {
  const answer = signal({});
  const open = () => new Drafts<{ hours?: string; name?: string }, { timeDone: number }>(answer);
  let hours = open();
  hours.type(5, { hours: '3' }, { timeDone: 1 });
  answer.set({});
  hours.type(5, { hours: '3.5' }, { timeDone: 2 });
  const kept = JSON.stringify(hours.kept());
  hours = open();
  hours.resume(JSON.parse(kept));
  expect([hours.of(5), hours.seen(5)]).toEqual([{ hours: '3.5' }, { timeDone: 1 }]);

  // What is corrected while it is on its way is another change, and both show.
  const { settle } = hours.send(5, hours.typedInto(5)!);
  hours.type(5, { hours: '4' }, { timeDone: 3.5 });
  const later = hours.send(5, hours.typedInto(5)!);
  hours.type(5, { name: 'Ana' }, { timeDone: 4 });
  expect([hours.of(5), hours.typedInto(5), hours.seen(5)]).toEqual([
    { hours: '4', name: 'Ana' },
    { name: 'Ana' },
    { timeDone: 4 },
  ]);
  settle();
  answer.set({});
  expect(hours.sentTo(5)).toEqual({ hours: '4' });

  // A refused one is back to be mended.
  later.takeBack();
  expect([hours.typedInto(5), hours.sentTo(5)]).toEqual([{ hours: '4', name: 'Ana' }, undefined]);
});

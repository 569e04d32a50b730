import { isFinished } from '#model/repair-status';
import { effect, inject, signal, untracked } from '@angular/core';
import { RepairItemService } from '#core/clients/repair-item.service';
import { pause } from '#core/pause';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { RepairStore } from '../repair-store';
import type { Answer, AskBefore, Question } from './question';

/** In milliseconds. */
const PATIENCE = 3000;
/** On this device: the page may be closed before the server answers. */
const UNASKED = 'never bought ';

/** The lines of a repair. */
interface Found {
  id: number;
  lines: number[];
}

/**
 * Parts that leave with the car though nobody has bought them, as far as their orders tell. `askLate`: on the finished
 * order, where the server took too long; gives whether its user has answered.
 */
export function injectNeverBought(askLate: (question: Question) => Promise<boolean | undefined>): AskBefore {
  const store = inject(RepairStore);
  const items = inject(RepairItemService);
  const storage = inject(LocalStorageService);
  const unasked = signal(storage.keys(UNASKED));

  const answer = (label: string, isBought: boolean): Answer => ({
    label,
    run: (line) => store.write(() => items.markBought(line, isBought)),
  });
  const questionAbout = (ids: number[]): Question | undefined => {
    const lines = () => store.items().filter(({ id }) => ids.includes(id));
    if (!lines().length) return undefined;
    return {
      title: 'LBL.REPAIR.WAS_IT_BOUGHT',
      text: ['LBL.REPAIR.NO_PURCHASE'],
      lines,
      answers: [answer('LBL.DIALOGS.YES', true), answer('LBL.DIALOGS.NO', false)],
    };
  };

  const note = (id: number, isUnasked: boolean) => {
    if (isUnasked) storage.save(UNASKED + id, true);
    else storage.remove(UNASKED + id);
    unasked.set(storage.keys(UNASKED));
  };
  const late = injectRead({
    params: () => {
      const repair = store.repair();
      return isFinished(repair) && unasked().includes(UNASKED + repair.id) ? repair.id : undefined;
    },
    load: async (id): Promise<Found | undefined> => ({ id, lines: await items.neverBought(id) }),
    initial: undefined,
    tell: () => undefined,
  });
  effect(() => {
    const found = late.value();
    if (!found) return;
    void untracked(async () => {
      const question = questionAbout(found.lines);
      if (!question || (await askLate(question))) note(found.id, false);
    });
  });

  return async (to) => {
    if (!isFinished({ status: to }) || !store.items().some(({ orderId }) => orderId)) return undefined;
    const { id } = store.repair()!;
    const ids = await Promise.race([items.neverBought(id), pause(PATIENCE)]).catch(() => undefined);
    note(id, !ids);
    return ids ? questionAbout(ids) : undefined;
  };
}

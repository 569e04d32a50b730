import { inject, Injectable } from '@angular/core';
import type { AboutHours } from '#core/clients/repair-item.service';
import { asMarkup } from '#core/plain-text';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslateService } from '#core/translate/translate.service';
import { isLabor } from '#model/line-kinds';
import { nameAmong } from '#model/names';
import type { RepairItem, WorkerHours } from '#model/repair';
import type { Worker } from '#model/worker';
import { ConfirmService } from '../message/confirm.service';

type Share = Pick<WorkerHours, 'workerId' | 'hours'>;
type Name = number | null | undefined;
export type MayAsk = () => Promise<boolean>;

const exact = (hours: number) => Math.round(hours * 1_000_000) / 1_000_000;
const sumOf = (shares: readonly Share[]) => exact(shares.reduce((sum, { hours }) => sum + hours, 0));

/** What tells whose the hours of a line are; one that is only being typed has no entries. */
export type Worked = Pick<RepairItem, 'workerId' | 'timeDone' | 'worked'>;

/** Who is responsible for a line. The page may know a newer technician of the line, or of the repair, than its entries. */
export function nameOn({ worked, workerId }: Worked, repairWorkerId: Name): Name {
  const isRepairs = worked?.place === 'order' && worked.workerId === workerId;
  if (workerId && !isRepairs) return workerId;
  return worked?.place === 'step' ? worked.workerId : repairWorkerId;
}

const othersOn = ({ worked }: Worked, workerId: Name): Share[] =>
  worked?.shares.filter((share) => share.workerId !== workerId && share.hours) ?? [];

/** Hours under a name that stands on the line; what was typed just now may not have been answered yet. */
function hoursUnder(line: RepairItem, workerId: Name): number {
  const { timeDone, status, workHours, worked } = line;
  const whole = timeDone ?? (status === 'CM' ? workHours : null) ?? sumOf(worked?.shares ?? []);
  return isLabor(line) ? exact(whole - sumOf(othersOn(line, workerId))) : 0;
}

/** How the hours are shared out once that many are typed. */
export function sharesWith(line: Worked, hours: number, workerId: Name): { others: Share[]; own: number } {
  const others = othersOn(line, workerId);
  return { others, own: exact(hours - sumOf(others)) };
}

/** Others have more of them. */
export function isTooLittle(line: Worked, hours: number | null, workerId: Name): boolean {
  const ofOthers = sumOf(othersOn(line, workerId));
  return ofOthers > 0 && (hours ?? 0) < ofOthers;
}

/** They have no name of their own, nor has their step one. */
export const isRepairWorkers = ({ worked, workerId }: RepairItem) => (worked ? worked.place === 'order' : !workerId);

/** Of several lines, one share for each. */
function sharesOn(lines: readonly RepairItem[]): Share[] {
  const sums = new Map<number | null, number>();
  for (const { workerId, hours } of lines.flatMap(({ worked }) => worked?.shares ?? [])) {
    sums.set(workerId, exact((sums.get(workerId) ?? 0) + hours));
  }
  return [...sums].map(([workerId, hours]) => ({ workerId, hours })).filter(({ hours }) => hours);
}

const called = (workerId: Name, workers: readonly Worker[]) =>
  nameAmong(
    workers.find(({ id }) => id === workerId),
    workers,
  );

/** "Ana 2 h, Dan 3 h" */
export const sharesText = (shares: readonly Share[], workers: readonly Worker[]): string =>
  shares.map(({ workerId, hours }) => `${called(workerId, workers)} ${hours} h`.trim()).join(', ');

/** People are paid by their hours: nobody gets those of another by a change of names alone. */
@Injectable({ providedIn: 'root' })
export class WhoseHours {
  private readonly confirmation = inject(ConfirmService);
  private readonly translate = inject(TranslateService);
  private readonly storage = inject(LocalStorageService);

  constructor() {
    this.confirmation.prepare();
  }

  /** Whom the field of a line's hours names. On a line that is nobody's, a technician types what they did themselves. */
  typedFor(line: Worked, repairWorkerId: Name): Name {
    return (!line.workerId && this.technicianId()) || nameOn(line, repairWorkerId);
  }

  /** The same once the line is given to the next one: what was typed for whoever had it goes along, nobody's own does. */
  passedOn(line: Worked, typedFor: Name, next: number, repairWorkerId: Name): Name {
    const isFollowing = typedFor === nameOn(line, repairWorkerId) && typedFor !== this.technicianId();
    return isFollowing ? next : typedFor;
  }

  private technicianId(): number | undefined {
    const worker = this.storage.getWorker();
    return worker?.role === 'TECHNICIAN' ? worker.id : undefined;
  }

  /** Before a line is changed. `typedFor`: whom the field of its hours named. */
  async ask(
    line: RepairItem,
    { workerId, timeDone }: Partial<RepairItem>,
    typedFor: Name,
    repairWorkerId: Name,
    workers: readonly Worker[],
    mayAsk?: MayAsk,
  ): Promise<AboutHours> {
    const next = workerId === null ? repairWorkerId : workerId;
    const hoursOf = await this.givenAway([line], nameOn(line, repairWorkerId), next, workers, mayAsk);
    if (timeDone === undefined) return { hoursOf };
    return { hoursOf, typedFor: typedFor || undefined, ofOthers: sumOf(othersOn(line, typedFor)) };
  }

  /**
   * The name that is replaced if what stands under it on these lines is the next one's. Asked only where there is any.
   * `mayAsk` waits for somebody who has begun to type.
   */
  async givenAway(
    lines: readonly RepairItem[],
    former: Name,
    next: Name,
    workers: readonly Worker[],
    mayAsk: MayAsk = async () => true,
  ): Promise<number | undefined> {
    const hours = exact(lines.reduce((sum, line) => sum + hoursUnder(line, former), 0));
    if (!former || !next || former === next || hours <= 0 || !(await mayAsk())) return undefined;
    const question = this.fill('LBL.LINES.WHOSE_HOURS', {
      hours,
      name: asMarkup(called(former, workers)),
      next: asMarkup(called(next, workers)),
    });
    return (await this.confirmation.decide('Confirmation', question, true)) ? former : undefined;
  }

  /** What is wrong with fewer hours than others have. */
  ofOthers(others: readonly Share[], workers: readonly Worker[]): string {
    const name = others.map(({ workerId }) => called(workerId, workers)).join(', ');
    return this.fill('LBL.LINES.HOURS_OF_OTHERS', { hours: sumOf(others), name });
  }

  /** What is to be told before these lines are deleted: nothing where nobody has worked. */
  leftOf(lines: readonly RepairItem[], workers: readonly Worker[]): string {
    const hours = asMarkup(sharesText(sharesOn(lines), workers));
    return hours && this.fill('LBL.REPAIR.DELETE_HOURS', { hours });
  }

  private fill(key: string, values: Record<string, string | number>): string {
    return this.translate.translateRef(key).replace(/{(\w+)}/g, (_, name: string) => String(values[name]));
  }
}

import type { TechDocResult, TroubleCodeRecord } from '#model/techdoc';

/** The entry that was clicked when the very code was searched for, else the one that tells the most about the repair. */
export function chooseDtc(result: TechDocResult[], index: number, isWanted: boolean): TroubleCodeRecord | undefined {
  if (isWanted) return result[index]?.dtc;
  let chosen = result[0]?.dtc;
  for (const { dtc } of result) {
    if (chosen?.repair && dtc?.repair && dtc.repair.length > chosen.repair.length) chosen = dtc;
  }
  return chosen;
}

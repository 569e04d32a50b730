import type { DtcCode } from '#model/diagnostic';

/** What was read after the codes of a list had been cleared in the car: those that came back, then those that stayed away. */
export function mergeCodes(cleared: readonly DtcCode[], read: readonly DtcCode[]): DtcCode[] {
  const isIn = (list: readonly DtcCode[], { code }: DtcCode) => list.some((other) => other.code === code);
  return [
    ...read.map((code) => (isIn(cleared, code) ? { ...code, cleanedFlag: 'R' as const } : code)),
    ...cleared.filter((code) => !isIn(read, code)).map((code) => ({ ...code, cleanedFlag: 'C' as const })),
  ];
}

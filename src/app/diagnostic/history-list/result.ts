import type { DiagnosticHistoryEntry, StoredCode } from '#model/diagnostic';

/** With a value the label only says what it is; without one it is all there is to say. */
export interface ResultPart {
  label: string;
  value?: string | number;
  isLight?: boolean;
}

const LABELS = 'LBL.DIAGNOSTIC_HISTORY';
const NO_PROBLEMS = { label: `${LABELS}.NO_PROBLEMS` };

function codesText(codes: StoredCode[], cleared: string): string {
  return codes.map(({ code, cleanedFlag }) => (cleanedFlag ? `${code}: ${cleared}` : code)).join(', ');
}

/** A reading in one line. `cleared` is how a code is marked that was cleared in the car. */
export function resultOf(entry: DiagnosticHistoryEntry, cleared: string): ResultPart[] {
  const { type, status, smog, diagnosticPids, current, pending, paramCount } = entry;
  const named = (label: string, names: string[]) =>
    names.length ? [{ label: `${LABELS}.${label}`, value: names.join(', ') }] : [];
  switch (type) {
    case 'SMOG_CHECK': {
      const monitors = smog?.availableMonitors ?? [];
      const left = monitors.filter(({ available, complete }) => available && !complete);
      const missing = monitors.filter(({ available }) => !available);
      const isFine = !smog?.mil && !left.length && !missing.length;
      return [
        { label: `${LABELS}.PASSED`, value: smog?.passed ?? 0 },
        ...(smog?.mil ? [{ label: `${LABELS}.MIL`, isLight: true }] : []),
        ...named(
          'NOT_PASSED',
          left.map(({ name }) => name),
        ),
        ...named(
          'NOT_AVAILABLE',
          missing.map(({ name }) => name),
        ),
        ...(isFine ? [NO_PROBLEMS] : []),
      ];
    }
    case 'SNAPSHOT':
    case 'FREEZE': {
      const failed = diagnosticPids.filter((value) => !value.status).map(({ description }) => description);
      return [
        { label: `${LABELS}.PASSED`, value: diagnosticPids.length - failed.length },
        ...(failed.length ? named('NOT_PASSED', failed) : [NO_PROBLEMS]),
      ];
    }
    case 'DTC':
      return [
        ...(current.length ? named('CURRENT', [codesText(current, cleared)]) : []),
        ...(pending.length ? named('PENDING', [codesText(pending, cleared)]) : []),
        ...(current.length ? [] : [NO_PROBLEMS]),
      ];
    case 'GRAPH':
      return [
        { label: `${LABELS}.PARAMETERS`, value: paramCount },
        status === 'R' ? { label: `${LABELS}.CRITICAL_VALUE` } : NO_PROBLEMS,
      ];
  }
}

/*
 * Translates between an adapter's raw answers and measured values with a name, a unit and a
 * verdict. The parameters table drives it: valuesOf looks up the number that was asked for, joins
 * the bytes into one integer, and applies that row's formula and limits. Formulas and limits are
 * metric, and scaleOf converts to American units only at the end, for commandsFor and valuesOf
 * alike. Named replaces just the descriptions of values that were read before.
 */
import type { DiagnosticPid, ObdCommand } from '#model/diagnostic';
import type { Translate } from '../frame/labels.ts';
import { answerOf } from './obd-answers.ts';

type Unit = '%' | '°C' | 'km/h' | 'km' | 'kPa' | 'rpm' | '°' | 'g/s' | 's' | 'V';

/**
 * One row of the table below; min, max and sound are in the metric unit that read gives, before
 * any conversion.
 */
interface Parameter {
  pid: string;
  units: Unit;
  min: number;
  max: number;
  /** How many bytes it has. */
  size: 1 | 2;
  /**
   * Gets the bytes as one integer, the high byte first: 0B 20 arrives as 11 * 256 + 32 = 2848,
   * which the engine speed divides by 4 to 712.
   */
  read: (number: number) => number;
  decimals?: number;
  /** Beyond these something is wrong. */
  sound?: [from: number, to: number];
}

const same = (number: number) => number;
const percent = (number: number) => (number * 100) / 255;
const celsius = (number: number) => number - 40;
/**
 * A byte of 128 means no correction: 132 gives 3.125, 0 gives -100, and 255 stays just below 100.
 */
const trim = (number: number) => ((number - 128) * 100) / 128;

/** What nearly every car since 1996 tells. */
export const parameters: Parameter[] = [
  { pid: '04', units: '%', min: 0, max: 100, size: 1, read: percent, decimals: 1 },
  { pid: '05', units: '°C', min: -40, max: 140, size: 1, read: celsius, sound: [-40, 112] },
  { pid: '06', units: '%', min: -100, max: 100, size: 1, read: trim, decimals: 1, sound: [-10, 10] },
  { pid: '07', units: '%', min: -100, max: 100, size: 1, read: trim, decimals: 1, sound: [-10, 10] },
  { pid: '0B', units: 'kPa', min: 0, max: 255, size: 1, read: same },
  { pid: '0C', units: 'rpm', min: 0, max: 8000, size: 2, read: (number) => number / 4 },
  { pid: '0D', units: 'km/h', min: 0, max: 200, size: 1, read: same },
  { pid: '0E', units: '°', min: -64, max: 64, size: 1, read: (number) => number / 2 - 64, decimals: 1 },
  { pid: '0F', units: '°C', min: -40, max: 140, size: 1, read: celsius },
  { pid: '10', units: 'g/s', min: 0, max: 400, size: 2, read: (number) => number / 100, decimals: 2 },
  { pid: '11', units: '%', min: 0, max: 100, size: 1, read: percent, decimals: 1 },
  { pid: '1F', units: 's', min: 0, max: 65535, size: 2, read: same },
  { pid: '21', units: 'km', min: 0, max: 65535, size: 2, read: same },
  { pid: '2F', units: '%', min: 0, max: 100, size: 1, read: percent, decimals: 1 },
  { pid: '31', units: 'km', min: 0, max: 65535, size: 2, read: same },
  { pid: '33', units: 'kPa', min: 0, max: 255, size: 1, read: same },
  {
    pid: '42',
    units: 'V',
    min: 0,
    max: 20,
    size: 2,
    // Counted in thousandths: 37 78 is 14200, so 14.2 V.
    read: (number) => number / 1000,
    decimals: 1,
    sound: [11.5, 15.5],
  },
  { pid: '46', units: '°C', min: -40, max: 60, size: 1, read: celsius },
  { pid: '5C', units: '°C', min: -40, max: 160, size: 1, read: celsius, sound: [-40, 135] },
];

/**
 * Serves speed as well as distance, since the hour is the same in both units.
 */
const miles = (kilometres: number) => kilometres / 1.609344;
/** As American shops read them. */
const american: Partial<Record<Unit, [units: string, convert: (value: number) => number]>> = {
  '°C': ['°F', (value) => value * 1.8 + 32],
  'km/h': ['mph', miles],
  km: ['mi', miles],
};

/** How a shop wants to read the values. */
export interface Reader {
  language?: string;
  text: Translate;
  isAmerican: boolean;
}

const nameOf = (pid: string, { text }: Reader) => text(`LBL.DIAGNOSTIC_PID.${pid}`);

/**
 * Units without an American counterpart, such as kPa, keep their own name and number even for an
 * American reader.
 */
function scaleOf({ units, min, max, decimals = 0 }: Parameter, { isAmerican }: Reader) {
  const [own, convert] = (isAmerican && american[units]) || [units, same];
  // Converts first and rounds afterwards, so that no error of rounding is multiplied: 3.125 with
  // one decimal becomes 31.25, then 31, then 3.1.
  const round = (value: number) => Math.round(convert(value) * 10 ** decimals) / 10 ** decimals;
  // The ends of the scale are whole numbers whatever the decimals of the value: 200 km/h becomes
  // 124 mph.
  return { units: own, min: Math.round(convert(min)), max: Math.round(convert(max)), round };
}

export function commandsFor(reader: Reader): ObdCommand[] {
  return parameters.map((parameter) => {
    const { min, max } = scaleOf(parameter, reader);
    return { pid: parameter.pid, description: nameOf(parameter.pid, reader), min, max };
  });
}

/** In the language of whoever reads them now. */
export function named(values: DiagnosticPid[], reader: Reader): DiagnosticPid[] {
  // A value whose number isn't in the table keeps the description it was stored with.
  const isKnown = (value: DiagnosticPid) => parameters.some(({ pid }) => pid === value.pid);
  return values.map((value) => (isKnown(value) ? { ...value, description: nameOf(value.pid, reader) } : value));
}

/** In a frozen answer its number stands before the value. */
const modes = { present: { mode: 1, before: 1 }, frozen: { mode: 2, before: 2 } };

/**
 * One value an answer. The request stands in it, which tells what was asked for even when the car said nothing; an
 * answer that tells neither is left out.
 */
export function valuesOf(answers: string[], time: keyof typeof modes, reader: Reader): DiagnosticPid[] {
  const { mode, before } = modes[time];
  return answers.flatMap((answer) => {
    const { data } = answerOf(answer, mode);
    // Undefined when the adapter doesn't repeat the request. With 010C in front this gives 0C, in
    // capitals to match the table.
    const asked = new RegExp(`^[\\s>]*0${mode} ?([0-9A-F]{2})`, 'i').exec(answer)?.[1].toUpperCase();
    // Without a number it gives 00, which no row of the table has, so an answer with neither
    // request nor data is dropped below.
    const hexOf = (pid = 0) => pid.toString(16).toUpperCase().padStart(2, '0');
    // An answer to another request doesn't count: where 0D was asked and 05 came, the value is
    // missing and not that of 05.
    const said = data.find(([pid]) => !asked || hexOf(pid) === asked);
    const parameter = parameters.find(({ pid }) => pid === (asked ?? hexOf(said?.[0])));
    if (!parameter) return [];
    const { pid, size, read, sound: [from, to] = [-Infinity, Infinity] } = parameter;
    // Skips the parameter's number and, in a frozen answer, the frame number too: 0C 00 0B 20
    // leaves 0B 20.
    const bytes = said?.slice(before, before + size) ?? [];
    // Too few bytes give null, as half of a two-byte number would look like a real but wrong
    // value.
    const number = bytes.length === size ? read(bytes.reduce((sum, byte) => sum * 256 + byte, 0)) : null;
    const { round, ...scale } = scaleOf(parameter, reader);
    // Judged on the metric value before rounding, so the verdict doesn't depend on the reader's
    // units. A missing value counts as not sound.
    const status = number !== null && number >= from && number <= to;
    return { pid, description: nameOf(pid, reader), value: number === null ? null : round(number), ...scale, status };
  });
}

import type { SmogCheckResult } from '#model/diagnostic';
import type { Translate } from '../frame/labels.ts';
import { answerOf } from './obd-answers.ts';

/** Watched all the time, by their bits in the second byte. */
const constant = ['MISFIRE', 'FUEL', 'COMPONENTS'];
/** Tested now and then, by their bits in the last two bytes. */
const gasoline = ['CATALYST', 'HEATED_CATALYST', 'EVAPORATION', 'SECONDARY_AIR', '', 'OXYGEN', 'OXYGEN_HEATER', 'EGR'];
const diesel = ['HYDROCARBON_CATALYST', 'NITROGEN', '', 'BOOST', '', 'EXHAUST_SENSOR', 'PARTICLE_FILTER', 'EGR'];

const MIL = 0x80;
const IS_DIESEL = 0x08;

/** What the car says of its check engine light and its own emission tests. */
export function readinessOf(answer: string, text: Translate): SmogCheckResult {
  const units = answerOf(answer, 1).data.filter(([pid, ...data]) => pid === 1 && data.length === 4);
  // The transmission answers too, but tests nothing.
  const engine = units.find(([, , always, tested]) => (always & 7) | tested) ?? units[0] ?? [1, 0, 0, 0, 0];
  const [, , always, tested, left] = engine;
  const isDiesel = !!(always & IS_DIESEL);
  const monitorsOf = (names: string[], has: number, waits: number) =>
    names.flatMap((name, bit) => {
      if (!name) return [];
      const available = !!((has >> bit) & 1);
      const complete = available && !((waits >> bit) & 1);
      return { name: text(`LBL.DIAGNOSTIC_MONITOR.${name}`), available, complete };
    });
  const availableMonitors = [
    ...monitorsOf(constant, always, always >> 4),
    ...monitorsOf(isDiesel ? diesel : gasoline, tested, left),
  ];
  const available = availableMonitors.filter((monitor) => monitor.available).length;
  const passed = availableMonitors.filter(({ complete }) => complete).length;
  return {
    mil: units.some(([, light]) => light & MIL),
    engine: units.length ? text(`LBL.DIAGNOSTIC_MONITOR.${isDiesel ? 'DIESEL_ENGINE' : 'GASOLINE_ENGINE'}`) : '',
    available,
    passed,
    notPassed: available - passed,
    notAvailable: availableMonitors.length - available,
    availableMonitors,
  };
}

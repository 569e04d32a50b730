import { format } from 'date-fns/format';
import { type DayForm, patternIn } from '#model/days';

export type Moment = Date | number | string;

export const dayText = (time: Moment, country: string | null | undefined, form: DayForm = 'day'): string =>
  format(time, patternIn(country, form));

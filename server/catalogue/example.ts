import { labels } from '../frame/labels.ts';

const EXAMPLE = 'LBL.CATALOGUE.EXAMPLE';

/** Stands on everything that is made from the catalogue: nobody may mistake it for the car maker's word. */
export const exampleNote = (language = 'EN'): string => (labels[language.toUpperCase()] ?? labels.EN)[EXAMPLE];

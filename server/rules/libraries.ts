/*
 * Holds a fixed list of libraries and finds the one that a card belongs to by its first digits.
 * The list is built once, when the module loads.
 */
import type { LocResource } from '#model/location';

interface Library extends LocResource {
  /**
   * The place in the list, counted from one: an entry put in the middle would shift the ids of
   * those after it.
   */
  id: number;
  addressCity: string;
  /** The digits that its cards begin with. */
  cards: string;
}

/** Public libraries whose cards open repair documentation. */
export const libraries: readonly Library[] = [
  ['Sacramento Public Library', 'Sacramento', 'Sacramento', 'CA', '21180'],
  ['Alameda County Library', 'Fremont', 'Alameda', 'CA', '21951'],
  ['Los Angeles Public Library', 'Los Angeles', 'Los Angeles', 'CA', '27244'],
  ['OC Public Libraries', 'Santa Ana', 'Orange', 'CA', '21994'],
  ['San Diego County Library', 'San Diego', 'San Diego', 'CA', '23336'],
  ['San Francisco Public Library', 'San Francisco', 'San Francisco', 'CA', '21223'],
  ['Santa Clara County Library District', 'Campbell', 'Santa Clara', 'CA', '21305'],
  ['Maricopa County Library District', 'Phoenix', 'Maricopa', 'AZ', '25052'],
  ['Orange County Library System', 'Orlando', 'Orange', 'FL', '23500'],
  ['Miami-Dade Public Library System', 'Miami', 'Miami-Dade', 'FL', '21972'],
  ['Washoe County Library System', 'Reno', 'Washoe', 'NV', '21235'],
  ['Multnomah County Library', 'Portland', 'Multnomah', 'OR', '21168'],
  ['Harris County Public Library', 'Houston', 'Harris', 'TX', '24028'],
  ['King County Library System', 'Issaquah', 'King', 'WA', '28022'],
].map(([resourseName, addressCity, addressCounty, addressState, cards], place) => ({
  id: place + 1,
  resourseName,
  addressCity,
  addressCounty,
  addressState,
  cards,
}));

const CARD = /^\d{10,14}$/;

/** The card alone tells whose it is. */
export function libraryOf(card: string | null | undefined): Library | undefined {
  // A missing card becomes empty text and fails the pattern. Spaces may stand anywhere, so "21223
  // 0000 00000" is found under 21223, but a hyphen stays and rules the card out.
  const digits = (card ?? '').replace(/\s/g, '');
  // The prefixes are all different and five digits long, so no more than one can match.
  return CARD.test(digits) ? libraries.find(({ cards }) => digits.startsWith(cards)) : undefined;
}

/** Stands in an address for a maker that nobody knows. */
export const ANY = '*';

const isMissing = (text: string | null | undefined) => !text?.trim() || text.includes('UNKNOWN');

/** As people see a part number or a maker: one that is missing has a mark in its place. */
export const known = (text: string | null | undefined): string => (isMissing(text) ? '' : text!);

/** The end of an address that names a part, to be given to the router piece by piece: either may hold a slash. */
export const partAddress = (partNumber: string, manufacturer: string | null | undefined): string[] => [
  partNumber,
  manufacturer || ANY,
];

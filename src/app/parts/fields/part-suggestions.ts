import { inject } from '@angular/core';
import { PartsService } from '#core/clients/parts.service';
import type { ExtendedRecord, PartSpec } from '#model/part';
import type { SuggestionSource } from '#shared/typeahead/typeahead.directive';

const BARCODE = /^\d{8,14}$/;

/**
 * The catalogue's parts that go on from a typed number, named for people; `partOf` tells which one was chosen. They may
 * be those that the shop's own suppliers sell.
 */
export function injectPartSuggestions(activeSuppliers: () => boolean | undefined): {
  suggest: SuggestionSource;
  partOf: (name: string) => ExtendedRecord<PartSpec>;
  /** The part in a box whose code was typed, by a scanner mostly. */
  inBox: (code: string) => Promise<ExtendedRecord<PartSpec> | undefined>;
} {
  const parts = inject(PartsService);
  // All of a visit: an answer may come after that to a later text.
  const offered = new Map<string, ExtendedRecord<PartSpec>>();
  const nameOf = ({ data, extra }: ExtendedRecord<PartSpec>) =>
    [data.partNumber, data.description, extra.manufacturerNameFull].join(' - ');
  return {
    suggest: async (typed) => {
      const found = await parts.getSpecExtended({
        partNumber: `${typed.trim()}*`,
        activeSuppliers: activeSuppliers(),
      });
      for (const part of found) offered.set(nameOf(part), part);
      return [...new Set(found.map(nameOf))];
    },
    partOf: (name) => offered.get(name)!,
    inBox: async (code) => {
      if (!BARCODE.test(code)) return undefined;
      const found = await parts.getSpecExtended({ partNumber: code });
      // Some scanners put zeros in front.
      return found.find(({ data }) => data.barcode?.some((known) => code.endsWith(known)));
    },
  };
}

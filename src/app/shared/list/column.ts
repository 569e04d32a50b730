import type { SuggestionSource } from '../typeahead/typeahead.directive';

/** A column of a list, told once. `Filter` is what the list is searched by. */
export interface Column<Row, Filter> {
  /** The class of its cells, their place on a phone, and the name of its slots. */
  name: string;
  label?: string;
  /** In percent of the whole table; columns without one share the rest. */
  width?: string;
  /** In pixels: it gets no narrower than this, where the others have room to give. */
  least?: number;
  /** Further classes of its cells: `num` for figures, `side` for what stands at the right on a phone. */
  look?: string;
  /** The cell's text. The slot of the column's name shows anything else; without either there stands an arrow. */
  cell?: (row: Row) => string | number | null | undefined;
  /** Its cell names the row, and is the button that opens it. */
  opens?: boolean;
  filter?: FilterField<Filter>;
  /** What the filter in a slot of its own holds. */
  filterText?: (filter: Filter) => string;
}

export interface FilterField<Filter> {
  name: keyof Filter & string;
  /** Where the heading doesn't say it. */
  label?: string;
  keypad?: 'numeric' | 'tel';
  maxLength?: number;
  disabled?: boolean;
  /** Offers texts from so many letters on. */
  suggest?: SuggestionSource;
  minLength?: number;
  /** Makes it a choice, which searches at once. */
  options?: () => readonly FilterOption[];
}

export interface FilterOption {
  value: string | number;
  /** Leaves everything in: folded filters don't tell of it. */
  isAll?: boolean;
  /** The list begins with it, and comes back to it when the filters are cleared. */
  isUsual?: boolean;
  label: string;
  /** The heading that it stands under, after those without one. */
  group?: string;
}

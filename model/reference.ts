/** One entry of a code list as the server keeps it. */
export interface ReferenceEntry {
  id: number | null;
  /** The list: a label-key path such as 'LBL.CUSTOM.LANGUAGES'. */
  type: string;
  code: string;
  label: string;
  language: string;
  /** On a shop's own entries. */
  shopId?: number;
}

export interface CodeListItem {
  code: string;
  label: string;
}

/** Label texts by the parts of their keys; an inner group is also a code list. */
export interface Dictionary {
  [part: string]: string | Dictionary;
}

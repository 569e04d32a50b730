/** A repair manual of the library. */
export interface ServiceManual {
  displayName: string;
  procedures: ServiceProcedure[];
}

export interface ServiceProcedure {
  /** Pictures: `id` fetches one, `code` is what steps name. */
  documents: { id: string; code: string; caption: string }[];
  data: {
    intro: string;
    steps: {
      number: number;
      text: string;
      /** The codes of its figures, by the number under each. */
      documentLinkCodes: Record<string, string>;
    }[];
    outro: string;
  };
}

import type { ServiceProcedure } from '#model/techdoc';

export interface Figure {
  /** As it stands under the figure. */
  key: string;
  /** Of its picture. */
  id: string;
}

type Step = ServiceProcedure['data']['steps'][number];

/** Codes mean a picture only within their own procedure. */
export function figuresOf(step: Step, { documents }: ServiceProcedure): Figure[] {
  return Object.entries(step.documentLinkCodes ?? {})
    .sort(([one], [other]) => (one < other ? -1 : 1))
    .flatMap(([key, code]) => {
      const document = documents?.find((candidate) => candidate.code === code);
      return document ? [{ key, id: document.id }] : [];
    });
}

/** The pictures that no step speaks of. */
export function leftPictures({ documents, data }: ServiceProcedure): string[] {
  const linked = new Set((data.steps ?? []).flatMap((step) => Object.values(step.documentLinkCodes ?? {})));
  return (documents ?? []).filter(({ code }) => !linked.has(code)).map(({ id }) => id);
}

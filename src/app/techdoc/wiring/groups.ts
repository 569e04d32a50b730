import type { TechDocResult, WiringDiagram } from '#model/techdoc';
import { groupBy } from '../group-by';

export interface WiringRow {
  applicationId: number;
  title: string;
  qualifier: string;
  part: string;
  /** Submodel and engine, where these differ. */
  car: string;
}

export interface WiringGroup {
  name: string;
  rows: WiringRow[];
}

const byCode = (one: string, other: string) => (one < other ? -1 : one > other ? 1 : 0);

/** By the names of their groups, in the order of the alphabet. */
export function groupDiagrams(diagrams: WiringDiagram[]): WiringGroup[] {
  const hideSubmodel = diagrams.every(({ subModel }) => subModel === diagrams[0].subModel);
  const hideEngine = diagrams.every(({ engine }) => engine === diagrams[0].engine);
  const rows = diagrams.map(({ applicationId, category: [category], qualifier = '', part, subModel, engine }) => ({
    group: category?.name ?? '',
    applicationId,
    title: (category?.subcategory ?? []).join(', '),
    qualifier,
    part: part ? `(Part ${part})` : '',
    car: [hideSubmodel ? '' : subModel, hideEngine ? '' : engine].filter(Boolean).join(' '),
  }));
  rows.sort((one, other) => byCode(`${one.title}; ${one.qualifier}`, `${other.title}; ${other.qualifier}`));
  const groups = groupBy(rows, ({ group }) => group);
  return [...groups].map(([name, rows]) => ({ name, rows })).sort((one, other) => byCode(one.name, other.name));
}

/** One row for each part of a document. */
export function handleResultForChilton(entries: TechDocResult[]): TechDocResult[] {
  return entries.flatMap((entry) => {
    const { previewPathArray: paths = [], category = [], title = '' } = entry;
    if (!paths.length) return [entry];
    const name = `${category.at(-1) ?? ''} / ${title}`;
    return paths.map((previewPath, place) => ({
      ...entry,
      category: category.slice(0, -1),
      title: paths.length > 1 ? `${name} (Part ${place + 1})` : name,
      previewPath,
    }));
  });
}

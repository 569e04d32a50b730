import type { CodeListItem } from '#model/reference';
import type { TechDocType } from '#model/techdoc';

export const titles: Partial<Record<TechDocType, string>> = {
  REPAIR_MANUAL: 'LBL.DOCS.REPAIR_DOCS',
  BULLETIN: 'LBL.DOCS.TSB',
  OBD: 'LBL.DOCS.OBD',
  COMPONENT_LOCATION: 'LBL.DOCS.LOCATION',
};

const withoutSource: Partial<Record<TechDocType, string[]>> = {
  REPAIR_MANUAL: ['CMD'],
  BULLETIN: ['MOTOR', 'HN', 'CD'],
};

/** The sources that have documents of the kind. */
export function sourcesFor(all: CodeListItem[], type: TechDocType, isShowMotor: boolean): CodeListItem[] {
  const isOffered = ({ code }: CodeListItem) =>
    (isShowMotor || code !== 'MOTOR') && !withoutSource[type]?.includes(code);
  const offered = all.filter(isOffered);
  if (type !== 'OBD') return offered;
  return [...offered.filter(({ code }) => code === 'MOTOR'), { code: 'OTHER', label: 'LBL.TECH_DOC.OTHER_SOURCE' }];
}

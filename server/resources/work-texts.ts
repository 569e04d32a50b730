/*
 * Answers two look-ups with endings for the words typed so far, one for labor and one for parts.
 */
import type { Resource } from '../frame/resource.ts';
import { READ_REPAIRS } from '../frame/rights.ts';
import { unescaped } from '../frame/texts.ts';
import { laborEndings, partEndings } from '../rules/work-texts.ts';

/** Suggestions while a line is typed. */
const resource: Resource = ({ get }) => {
  // A missing term is searched as an empty one, and a missing language counts as EN.
  get('/estimate/catalog/searchCatalogsDescription', READ_REPAIRS, ({ query }) =>
    laborEndings(unescaped(query.searchTerm ?? ''), query.language ?? 'EN'),
  );
  get('/parts/searchDescription/:text', READ_REPAIRS, ({ params }) => partEndings(params.text));
};
export default resource;

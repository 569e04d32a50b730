import type { Manufacturer } from '#model/part';
import { manufacturers } from '../catalogue/part-spec.ts';
import { denied, invalid, notFound } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { CREATE_ORDERS, UPDATE_STOCK } from '../frame/rights.ts';
import { fold } from '../frame/texts.ts';
import { manufacturerFields, manufacturerTable, type OwnManufacturer } from '../tables/manufacturer.ts';

const shown = ({ key, shopId: _shopId, ...manufacturer }: OwnManufacturer): Manufacturer => ({
  ...manufacturer,
  id: key,
});

/** Those of the catalogue, which are the same for all shops, and what a shop has added for itself. */
const resource: Resource = ({ get, post, put, store }) => {
  const added = store.open(manufacturerTable);

  const inCatalogue = (key: unknown) => manufacturers.find(({ id }) => id === key);
  const ownOf = ({ shopId }: Call, key: string) => added.first({ shopId, key });

  get('/parts/manufacturer/byName/:name', 'ANY_WORKER', ({ shopId, params }) => {
    const typed = fold(params.name);
    return [...manufacturers, ...added.find({ shopId }).map(shown)].filter(({ nameFull }) =>
      fold(nameFull).startsWith(typed),
    );
  });

  get('/parts/manufacturer/:id', 'ANY_WORKER', (call) => {
    const own = ownOf(call, call.params.id);
    const found = inCatalogue(call.params.id) ?? (own && shown(own));
    if (!found) throw notFound();
    return found;
  });

  post('/parts/manufacturer', CREATE_ORDERS, (call) => {
    const key = String(call.body<Manufacturer>().id ?? '').trim();
    if (!key) throw invalid('It needs an id.');
    // Two devices may both find it missing.
    const known = inCatalogue(key);
    if (known) return known;
    return shown(ownOf(call, key) ?? added.insert({ ...call.record(manufacturerFields), key, shopId: call.shopId }));
  });

  put('/parts/manufacturer/:id', UPDATE_STOCK, (call) => {
    if (inCatalogue(call.params.id)) throw denied();
    const former = ownOf(call, call.params.id);
    if (!former) throw notFound();
    return shown(added.merge({ ...call.changes(manufacturerFields, former), id: former.id }));
  });
};
export default resource;

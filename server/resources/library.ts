/*
 * Answers lookups in a list of libraries that is filtered anew at each request: by typed county,
 * card number, city, county or id. Most answers are cut down to four fields by shown. Lists are
 * empty where nothing fits, an unknown card number gives an id of null, and an unknown id ends in
 * notFound.
 */
import type { LocResource } from '#model/location';
import { denied, notFound } from '../frame/failure.ts';
import type { Resource } from '../frame/resource.ts';
import { fold } from '../frame/texts.ts';
import { libraries, libraryOf } from '../rules/libraries.ts';
import { shopTable } from '../tables/shop.ts';

const resource: Resource = ({ get, post, put, delete: remove, store }) => {
  /** The first letters could mean too many counties, so they are looked for in the shop's state alone. */
  get('/locresource/chilton/counties', 'ANY_WORKER', (call) => {
    const { addressState } = store.open(shopTable).get(call.shopId)!;
    // Nothing typed becomes an empty text, with which all names start.
    const typed = (call.query.county ?? '').trim().toLowerCase();
    // Query values are texts, so anything but 'true' lets all states through.
    const isNear = (state: string) => call.query.filterState !== 'true' || state === addressState;
    return libraries
      .filter((library) => isNear(library.addressState) && nameOf(library).toLowerCase().startsWith(typed))
      .map(({ addressCounty, addressState: state }) => ({ addressCounty, addressState: state }));
  });

  get('/locresource/number', 'ANY_WORKER', (call) => {
    const library = libraryOf(call.query.libraryCardNumber);
    return library ? shown(library) : { id: null };
  });

  // The whole name must match once both sides are folded, unlike the beginnings above.
  const listBy = (field: 'addressCity' | 'addressCounty', wanted: string) =>
    libraries.filter((library) => fold(library[field]) === fold(wanted).trim()).map(shown);
  get('/locresource/city/:city', 'ANY_WORKER', ({ params }) => listBy('addressCity', params.city));
  get('/locresource/county/:county', 'ANY_WORKER', ({ params }) => listBy('addressCounty', params.county));

  get('/locresource/:id', 'ANY_WORKER', (call) => {
    const id = call.id();
    const library = libraries.find((one) => one.id === id);
    if (!library) throw notFound();
    return shown(library);
  });

  // All shops have the same register: none of them changes it.
  const refuse = () => {
    throw denied();
  };
  post('/locresource', 'ANY_WORKER', refuse);
  put('/locresource', 'ANY_WORKER', refuse);
  remove('/locresource/:id', 'ANY_WORKER', refuse);
};
export default resource;

/**
 * It may stand below its users, as they run at a request, after the module is loaded.
 */
const shown = ({ id, resourseName, addressCounty, addressState }: (typeof libraries)[number]): LocResource => ({
  id,
  resourseName,
  addressCounty,
  addressState,
});

function nameOf({ addressCounty, addressState }: (typeof libraries)[number]): string {
  // The state behind the comma lets somebody type on: 'king, w' still finds 'King, WA'.
  return `${addressCounty}, ${addressState}`;
}

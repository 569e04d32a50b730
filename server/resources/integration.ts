/*
 * Keeps a shop's links to outside services, with the account each uses and whether it is in force.
 * A link is known by its shop, service and package together, which linkOf looks up. Creating and
 * editing both end in change, which works out the status from the account, while the CARFAX route
 * sets the status straight from its query.
 */
import type { Integration, IntegrationPackages } from '#model/integration';
import { invalid } from '../frame/failure.ts';
import { type Fields, optionalText } from '../frame/fields.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { DELETE_SETTINGS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { libraryOf } from '../rules/libraries.ts';
import { integrationTable, type StoredLink } from '../tables/integration.ts';

/**
 * The pairs of service and package that a post may create. The type holds each list to the
 * packages of its own service.
 */
const packages: { [Service in keyof IntegrationPackages]: IntegrationPackages[Service][] } = {
  CARFAX: ['CARFAX_PACKAGE'],
  TECHDOC: ['CHILTON', 'HAYNES'],
  ACCNT: ['CHIMP'],
};

/** Whether a link is in force says its service alone. */
const accountFields: Fields<Omit<Integration, 'id' | 'status'>> = {
  username: optionalText,
  accountId: optionalText,
  serviceUrl: optionalText,
  metaData: optionalText,
};
const noAccount = { username: null, accountId: null, serviceUrl: null, metaData: null };

const resource: Resource = ({ get, getAndChange, post, put, delete: remove, store }) => {
  const links = store.open(integrationTable);

  // Gives undefined when the shop has no such link. Callers answer that with null or with an
  // insert.
  const linkOf = (shopId: number, service: string, packageName: string) =>
    links.find({ shopId, service }).find((link) => link.packageName === packageName);

  get('/shop/:shopId/integration/:service/:package', 'ANY_WORKER', (call) => {
    const { service, package: packageName } = call.params;
    return linkOf(call.ownShop(), service, packageName) ?? null;
  });

  get('/integration/:id', UPDATE_SETTINGS, (call) => call.own(integrationTable, call.id()));

  function change(call: Call, former: StoredLink): StoredLink {
    const link = { ...former, ...call.changes(accountFields, former) };
    const isSame = link.username === former.username && link.accountId === former.accountId;
    // A card is checked here; other services ask for consent on a page of their own.
    const isKnown = link.packageName === 'CHILTON' && !!libraryOf(link.username);
    // An ACTIVE link stays so when just its metaData changes. With another username a CHILTON link
    // is ACTIVE if libraryOf knows the card, else NOT_YET; other packages go back to NOT_YET with
    // any new account.
    return links.merge({ ...link, status: isSame ? former.status : isKnown ? 'ACTIVE' : 'NOT_YET' });
  }

  post('/integration', UPDATE_SETTINGS, (call) => {
    const { shopId } = call;
    const sent = call.body<StoredLink>();
    // A missing value becomes the text "undefined", which matches no package and is refused below.
    const [service, packageName] = [String(sent.service), String(sent.packageName)];
    const isOffered = Object.entries(packages).some(
      ([name, all]) => name === service && all.some((one) => one === packageName),
    );
    if (!isOffered) throw invalid('There is no such service.');
    const link = { ...noAccount, shopId, service, packageName, status: 'NOT_YET' } as const;
    // A second post for the same package edits the link that is there. A new one is first inserted
    // without an account, so that change has a former state to compare with.
    return change(call, linkOf(shopId, service, packageName) ?? links.insert(link));
  });

  put('/integration', UPDATE_SETTINGS, (call) => change(call, call.own(integrationTable, call.body<Integration>().id)));

  remove('/integration/:id', DELETE_SETTINGS, (call) => {
    links.remove(call.own(integrationTable, call.id()).id);
    return true;
  });

  getAndChange('/carfax/activate/account', UPDATE_SETTINGS, (call) => {
    const { shopId } = call;
    // Anything but the exact text "true" activates, a missing parameter included.
    const status = call.query.deactivate === 'true' ? 'NOT_YET' : 'ACTIVE';
    const known = linkOf(shopId, 'CARFAX', 'CARFAX_PACKAGE');
    if (known) links.merge({ id: known.id, status });
    else links.insert({ ...noAccount, shopId, service: 'CARFAX', packageName: 'CARFAX_PACKAGE', status });
    return true;
  });
};
export default resource;

import {
  type PriceCalc,
  type PriceCalcMatrix,
  type PriceCalcScope,
  priceRoundings,
  type ShopRate,
} from '#model/price-calc';
import { AppSection } from '#model/worker';
import { amount, type Fields, grouped, number, oneOf, text } from '../frame/fields.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { DELETE_SETTINGS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { remove as removeRecord } from '../rules/removal.ts';
import { noteRuledPrices } from '../rules/sell-prices.ts';
import { Stock } from '../rules/stock.ts';
import { matrixTable, priceCalcTable, shopRateTable } from '../tables/price-calc.ts';
import { serveList } from './settings-list.ts';

const scopes: PriceCalcScope[] = ['D', 'C', 'S'];
const calcFields: Fields<Omit<PriceCalc, 'id' | 'shopId'>> = {
  relatedTo: oneOf(scopes, 'D'),
  nameShort: text,
  supplierId: text,
};
const rangeFields: Fields<Omit<PriceCalcMatrix, 'id' | 'pricecalcId'>> = {
  priceFrom: grouped(amount),
  priceTo: grouped({ ...amount, empty: -1 }),
  mackupPercentage: amount,
  round: oneOf(priceRoundings, 'none'),
};
const rateFields: Fields<Omit<ShopRate, 'id' | 'shopId'>> = {
  customerGroup: { ...text, empty: 'Fleet' },
  rateStandard: grouped(number),
  rateDiagnostic: grouped(number),
  rateOvertime: grouped(number),
};

const resource: Resource = (api) => {
  const { get, post, put, delete: remove, store } = api;
  const calcs = store.open(priceCalcTable);
  const ranges = store.open(matrixTable);

  /** Parts on the shelf keep the prices that somebody has typed, and follow the rules with the others. */
  function change<R>({ shopId }: Call, work: () => R): R {
    noteRuledPrices(store, shopId);
    const result = work();
    new Stock(store).priceAnew(shopId);
    return result;
  }

  // Ranges of costs

  const rangesOf = (pricecalcId: number) =>
    ranges.find({ pricecalcId }).sort((one, other) => one.priceFrom - other.priceFrom);

  get('/pricecalc/matrix/:id', 'ANY_WORKER', (call) => call.own(matrixTable, call.id()));

  post('/pricecalc/matrix', 'BY_RECORD', (call) => {
    const pricecalcId = call.own(priceCalcTable, call.body<Partial<PriceCalcMatrix>>().pricecalcId).id;
    const range = call.record(rangeFields);
    const { priceFrom, priceTo } = range;
    const same = ranges.first({ pricecalcId, priceFrom, priceTo });
    if (same) return same;
    if (ranges.first({ pricecalcId })) call.demand(AppSection.CONFIGURATIONS, 'myCreate');
    return change(call, () => ranges.insert({ ...range, pricecalcId }));
  });

  put('/pricecalc/matrix', UPDATE_SETTINGS, (call) => {
    const former = call.own(matrixTable, call.body<Partial<PriceCalcMatrix>>().id);
    return change(call, () => ranges.merge({ ...call.changes(rangeFields, former), id: former.id }));
  });

  remove('/pricecalc/matrix/:id', DELETE_SETTINGS, (call) => {
    const { id } = call.own(matrixTable, call.id());
    change(call, () => ranges.remove(id));
    return true;
  });

  // Price calculations

  get('/shop/:shopId/pricecalcs', 'ANY_WORKER', (call) => calcs.find({ shopId: call.ownShop() }));
  get('/pricecalc/:id', 'ANY_WORKER', (call) => call.own(priceCalcTable, call.id()));
  get('/pricecalc/:id/matrices', 'ANY_WORKER', (call) => rangesOf(call.own(priceCalcTable, call.id()).id));

  post('/pricecalc', 'BY_RECORD', (call) => {
    const { shopId } = call;
    const calc = call.record(calcFields);
    // Whoever first opens a customer gives a new shop its default calculation, without knowing it, and so may two at once.
    const usual = calc.relatedTo === 'D' && calcs.first({ shopId, relatedTo: 'D' });
    if (usual) return usual;
    if (calcs.first({ shopId })) call.demand(AppSection.CONFIGURATIONS, 'myCreate');
    return calcs.insert({ ...calc, shopId });
  });

  put('/pricecalc', UPDATE_SETTINGS, (call) => {
    const former = call.own(priceCalcTable, call.body<Partial<PriceCalc>>().id);
    return change(call, () => calcs.merge({ ...call.changes(calcFields, former), id: former.id }));
  });

  remove('/pricecalc/:id', DELETE_SETTINGS, (call) => {
    const { id } = call.own(priceCalcTable, call.id());
    change(call, () => removeRecord(store, priceCalcTable, id));
    return true;
  });

  // Labor rates of customer groups

  serveList(api, { all: '/shop/:shopId/laborRates', one: '/shop/rate', table: shopRateTable, fields: rateFields });
  get('/shop/rate/:id', 'ANY_WORKER', (call) => call.own(shopRateTable, call.id()));
};
export default resource;

import {
  type PriceCalc,
  type PriceCalcMatrix,
  type PriceCalcScope,
  priceRoundings,
  type ShopRate,
} from '#model/price-calc';
import { AppSection } from '#model/worker';
import { Access } from '../frame/access.ts';
import { amount, type Fields, number, oneOf, readFields, readRecord, text } from '../frame/fields.ts';
import type { Call, OfShop, Resource } from '../frame/resource.ts';
import { type Store, table } from '../frame/store.ts';
import { connectionTable } from './owner.ts';

export const priceCalcTable = table<OfShop<PriceCalc>>('price_calc', ['shopId']);
export const matrixTable = table<PriceCalcMatrix>('price_calc_matrix', ['pricecalcId']);
export const shopRateTable = table<OfShop<ShopRate>>('shop_rate', ['shopId']);

const scopes: PriceCalcScope[] = ['D', 'C', 'S'];
const calcFields: Fields<Omit<PriceCalc, 'id' | 'shopId'>> = {
  relatedTo: oneOf(scopes, 'D'),
  nameShort: text,
  supplierId: text,
};
const rangeFields: Fields<Omit<PriceCalcMatrix, 'id' | 'pricecalcId'>> = {
  priceFrom: amount,
  priceTo: { ...amount, empty: -1 },
  mackupPercentage: amount,
  round: oneOf(priceRoundings, 'none'),
};
const rateFields: Fields<Omit<ShopRate, 'id' | 'shopId'>> = {
  customerGroup: { ...text, empty: 'Fleet' },
  rateStandard: number,
  rateDiagnostic: number,
  rateOvertime: number,
};

/** The shop's own calculation, which its customers start with. */
export function defaultPriceCalc(store: Store, shopId: number): number | null {
  return store.open(priceCalcTable).first({ shopId, relatedTo: 'D' })?.id ?? null;
}

const resource: Resource = ({ get, post, put, delete: remove, store }) => {
  const access = new Access(store);
  const calcs = store.open(priceCalcTable);
  const ranges = store.open(matrixTable);
  const rates = store.open(shopRateTable);
  const connections = store.open(connectionTable);
  const { CONFIGURATIONS } = AppSection;

  // Ranges of costs

  const ownRange = (call: Call, id: unknown) => {
    const range = ranges.get(Number(id));
    call.own(calcs, range?.pricecalcId);
    return range!;
  };
  const rangesOf = (pricecalcId: number) =>
    ranges.find({ pricecalcId }).sort((one, other) => one.priceFrom - other.priceFrom);

  get('/pricecalc/matrix/:id', (call) => ownRange(call, call.id()));

  post('/pricecalc/matrix', (call) => {
    const body = call.body<Partial<PriceCalcMatrix>>();
    const pricecalcId = call.own(calcs, body.pricecalcId).id;
    if (ranges.first({ pricecalcId })) access.demand(call.worker, CONFIGURATIONS, 'myCreate');
    return ranges.insert({ ...readRecord(rangeFields, body), pricecalcId });
  });

  put('/pricecalc/matrix', { right: [CONFIGURATIONS, 'myUpdate'] }, (call) => {
    const body = call.body<Partial<PriceCalcMatrix>>();
    return ranges.merge({ ...readFields(rangeFields, body), id: ownRange(call, body.id).id });
  });

  remove('/pricecalc/matrix/:id', { right: [CONFIGURATIONS, 'myDelete'] }, (call) => {
    ranges.remove(ownRange(call, call.id()).id);
    return true;
  });

  // Price calculations

  get('/shop/:shopId/pricecalcs', (call) => calcs.find({ shopId: call.ownShop() }));
  get('/pricecalc/:id', (call) => call.own(calcs, call.id()));
  get('/pricecalc/:id/matrices', (call) => rangesOf(call.own(calcs, call.id()).id));

  post('/pricecalc', (call) => {
    const { shopId } = call;
    // Whoever first opens a customer gives a new shop its default calculation, without knowing it.
    if (calcs.first({ shopId })) access.demand(call.worker, CONFIGURATIONS, 'myCreate');
    return calcs.insert({ ...readRecord(calcFields, call.body()), shopId });
  });

  put('/pricecalc', { right: [CONFIGURATIONS, 'myUpdate'] }, (call) => {
    const body = call.body<Partial<PriceCalc>>();
    return calcs.merge({ ...readFields(calcFields, body), id: call.own(calcs, body.id).id });
  });

  remove('/pricecalc/:id', { right: [CONFIGURATIONS, 'myDelete'] }, (call) => {
    const { id, shopId } = call.own(calcs, call.id());
    store.transaction(() => {
      calcs.remove(id);
      for (const range of rangesOf(id)) ranges.remove(range.id);
      for (const connection of connections.find({ pricecalcId: id })) {
        connections.merge({ id: connection.id, pricecalcId: defaultPriceCalc(store, shopId) });
      }
    });
    return true;
  });

  // Labor rates of customer groups

  get('/shop/:shopId/laborRates', (call) => rates.find({ shopId: call.ownShop() }));
  get('/shop/rate/:id', (call) => call.own(rates, call.id()));

  post('/shop/rate', { right: [CONFIGURATIONS, 'myCreate'] }, (call) =>
    rates.insert({ ...readRecord(rateFields, call.body()), shopId: call.shopId }),
  );

  put('/shop/rate', { right: [CONFIGURATIONS, 'myUpdate'] }, (call) => {
    const body = call.body<Partial<ShopRate>>();
    return rates.merge({ ...readFields(rateFields, body), id: call.own(rates, body.id).id });
  });

  remove('/shop/rate/:id', { right: [CONFIGURATIONS, 'myDelete'] }, (call) => {
    const { id } = call.own(rates, call.id());
    store.transaction(() => {
      rates.remove(id);
      for (const connection of connections.find({ shopRateId: id })) {
        connections.merge({ id: connection.id, shopRateId: null });
      }
    });
    return true;
  });
};
export default resource;

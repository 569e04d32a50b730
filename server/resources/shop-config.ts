/*
 * Reads and writes the settings of a shop, which are texts found by area and name. Both ways of
 * reading go through areaOf, which asks for a further right where an area holds secrets. Writing
 * turns the value into text, checks it and leaves the storing to ShopConfigs; a new tax algorithm
 * also has the open repairs added up again.
 */
import type { ShopConfig, ShopConfigAnswer, ShopConfigInput, ShopConfigRequest } from '#model/shop-config';
import { AppSection } from '#model/worker';
import { invalid } from '../frame/failure.ts';
import { checkLengths, long, optionalText, texts } from '../frame/fields.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_TEMPLATES } from '../frame/rights.ts';
import { Repairs } from '../rules/repairs.ts';
import { holdsSecrets, ShopConfigs } from '../rules/shop-configs.ts';

/** Numbers that the daily work counts on; whoever may order parts moves them. */
const dailyAreas = ['LAST_ORDER_NUMBER', 'LAST_TRACKING_NUMBER'];

const resource: Resource = ({ get, post, put, store, secrets }) => {
  const configs = new ShopConfigs({ store, secrets });
  const repairs = new Repairs({ store, secrets });

  /** Card payments are taken on repairs and set up in the settings. */
  function areaOf(call: Call, appArea: string): ShopConfig[] {
    if (holdsSecrets(appArea)) call.demandRight(READ_TEMPLATES);
    return configs.area(call.shopId, appArea);
  }

  get('/shop/config/findByAppArea', 'BY_RECORD', (call) => areaOf(call, call.query.appArea ?? ''));

  post('/shop/config/findByAppsAreaAndParams', 'BY_RECORD', (call) => {
    const { shopId } = call;
    const wanted = Object.entries(call.body<ShopConfigRequest>());
    const answer: ShopConfigAnswer = Object.fromEntries(
      wanted.map(([appArea, names]) => {
        const known = areaOf(call, appArea);
        // A setting that was never saved is answered with null for its id and value, so each name
        // asked for has its entry, in the order asked.
        const missing = { id: null, shopId, appArea, paramValue: null };
        return [
          appArea,
          texts
            .read(names, appArea)
            .map((name) => known.find((config) => config.paramName === name) ?? { ...missing, paramName: name }),
        ];
      }),
    );
    return answer;
  });

  // Two devices may both find a setting missing and create it: the second one only changes it.
  for (const method of [post, put]) {
    method('/shop/config', 'BY_RECORD', (call) => {
      const { appArea, paramName, paramValue } = call.body<Partial<ShopConfigInput>>();
      if (typeof appArea !== 'string' || !appArea || typeof paramName !== 'string') {
        throw invalid('A setting needs its area and name.');
      }
      const isDaily = dailyAreas.includes(appArea);
      call.demand(isDaily ? AppSection.ORDER_AND_INVENTORY : AppSection.CONFIGURATIONS, 'myUpdate');
      const text = toText(paramValue);
      // A text equal to the stored one skips the check of its length, so that a client can send
      // back unchanged what is already there, however long.
      const isStored = text === configs.get(call.shopId, appArea, paramName)?.paramValue;
      if (text && !isStored) checkLengths({ text: long(optionalText) }, { text });
      const config = configs.set(call.shopId, appArea, paramName, text);
      // Has to follow the saving, as the sums are to be made with the new setting.
      if (appArea === 'TAX_ALGORITHM') repairs.addUpOpen(call.shopId);
      return config;
    });
  }
};
export default resource;

/**
 * Keeps null and undefined apart and leaves them as they are. Objects become JSON, the rest plain
 * text: true gives 'true' and 0.5 gives '0.5'.
 */
function toText(value: unknown): string | null | undefined {
  if (value === null || value === undefined) return value;
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

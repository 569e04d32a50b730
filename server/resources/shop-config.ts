import type { ShopConfig, ShopConfigAnswer, ShopConfigInput, ShopConfigRequest } from '#model/shop-config';
import { AppSection, type PermissionAction } from '#model/worker';
import { Access } from '../frame/access.ts';
import { invalid } from '../frame/failure.ts';
import type { OfShop, Resource } from '../frame/resource.ts';
import type { Secrets } from '../frame/secrets.ts';
import { type HasId, type Store, table } from '../frame/store.ts';

type Stored = OfShop<ShopConfig & HasId>;
const configTable = table<Stored>('shop_config', ['shopId', 'appArea']);

/** Numbers that the daily work counts on; whoever may order parts moves them. */
const rights: Record<string, [AppSection, PermissionAction]> = {
  LAST_ORDER_NUMBER: [AppSection.ORDER_AND_INVENTORY, 'myUpdate'],
  LAST_TRACKING_NUMBER: [AppSection.ORDER_AND_INVENTORY, 'myUpdate'],
};

const CARD_READER = 'CREADER.1';
/** Every repair order reads them, also for workers who may not change a setting. */
const cardReaderDefaults = {
  MODEL_PAYMENT_TYPE: 'NULL',
  SQUARE: JSON.stringify({ access_token: '', token_type: '', expires_at: '', merchant_id: '' }),
  CLOVER: JSON.stringify({ clientAPIKey: '' }),
};
/** They hold the keys to the shop's money. */
const isSecret = (config: Pick<ShopConfig, 'appArea' | 'paramName'>) =>
  config.appArea === CARD_READER && config.paramName !== 'MODEL_PAYMENT_TYPE';

/** The shops' settings: one record an area and parameter, its value a text. */
export class ShopConfigs {
  private readonly configs;
  private readonly secrets: Secrets;

  constructor(store: Store, secrets: Secrets) {
    this.configs = store.open(configTable);
    this.secrets = secrets;
  }

  area(shopId: number, appArea: string): ShopConfig[] {
    const stored = this.configs.find({ shopId, appArea });
    const missing = Object.entries(appArea === CARD_READER ? cardReaderDefaults : {}).filter(
      ([name]) => !stored.some((config) => config.paramName === name),
    );
    return [
      ...stored.map((config) => this.opened(config)),
      ...missing.map(([name, value]) => this.set(shopId, appArea, name, value)),
    ];
  }

  get(shopId: number, appArea: string, paramName: string): ShopConfig | undefined {
    return this.area(shopId, appArea).find((config) => config.paramName === paramName);
  }

  /** Without a value the stored one stays. */
  set(shopId: number, appArea: string, paramName: string, value?: string | null): ShopConfig {
    const key = { shopId, appArea, paramName };
    const former = this.configs.first(key);
    const paramValue = value && isSecret(key) ? this.secrets.encrypt(value) : value;
    return this.opened(
      former
        ? this.configs.merge({ id: former.id, paramValue })
        : this.configs.insert({ ...key, paramValue: paramValue ?? null }),
    );
  }

  private opened(config: Stored): ShopConfig {
    const { paramValue } = config;
    return paramValue && isSecret(config) ? { ...config, paramValue: this.secrets.decrypt(paramValue) } : config;
  }
}

const resource: Resource = ({ get, post, put, store, secrets }) => {
  const access = new Access(store);
  const configs = new ShopConfigs(store, secrets);

  get('/shop/config/findByAppArea', (call) => configs.area(call.shopId, call.query.appArea ?? ''));

  post('/shop/config/findByAppsAreaAndParams', (call) => {
    const { shopId } = call;
    const wanted = Object.entries(call.body<ShopConfigRequest>());
    if (wanted.some(([, names]) => !Array.isArray(names))) throw invalid('Each area needs a list of parameters.');
    const answer: ShopConfigAnswer = Object.fromEntries(
      wanted.map(([appArea, names]) => {
        const known = configs.area(shopId, appArea);
        const missing = { id: null, shopId, appArea, paramValue: null };
        return [
          appArea,
          names.map((name) => known.find((config) => config.paramName === name) ?? { ...missing, paramName: name }),
        ];
      }),
    );
    return answer;
  });

  // Two devices may both find a setting missing and create it: the second one only changes it.
  for (const method of [post, put]) {
    method('/shop/config', (call) => {
      const { appArea, paramName, paramValue } = call.body<Partial<ShopConfigInput>>();
      if (typeof appArea !== 'string' || !appArea || typeof paramName !== 'string') {
        throw invalid('A setting needs its area and name.');
      }
      access.demand(call.worker, ...(rights[appArea] ?? [AppSection.CONFIGURATIONS, 'myUpdate']));
      return configs.set(call.shopId, appArea, paramName, toText(paramValue));
    });
  }
};
export default resource;

function toText(value: unknown): string | null | undefined {
  if (value === null || value === undefined) return value;
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

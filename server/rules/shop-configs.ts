import {
  type SettingArea,
  type SettingName,
  settingOf,
  type SettingValue,
  type ShopConfig,
  shopSettings,
} from '#model/shop-config';
import type { Api, OfShop } from '../frame/resource.ts';
import type { Secrets } from '../frame/secrets.ts';
import { type HasId, table } from '../frame/store.ts';

type Stored = OfShop<ShopConfig & HasId>;
export const configTable = table<Stored>('shop_config', ['shopId', 'appArea'], { kept: true });

const CARD_READER = 'CREADER.1';
/** Stored when they are first read: screens count on them, also for workers who may not change a setting. */
const defaults: Record<string, Record<string, string | number | boolean>> = {
  [CARD_READER]: {
    MODEL_PAYMENT_TYPE: 'NULL',
    SQUARE: JSON.stringify({ access_token: '', token_type: '', expires_at: '', merchant_id: '' }),
    CLOVER: JSON.stringify({ clientAPIKey: '' }),
  },
  CUSTOMIZATION: shopSettings.CUSTOMIZATION,
  NOTES_PRINT: shopSettings.NOTES_PRINT,
  QUOTA_REPAIR: shopSettings.QUOTA_REPAIR,
  MANAGE_REPAIR: shopSettings.MANAGE_REPAIR,
  SUPPLIER_AVAIL: shopSettings.SUPPLIER_AVAIL,
};
/** The keys to the shop's money. */
export const holdsSecrets = (appArea: string) => appArea === CARD_READER;
const isSecret = (config: Pick<ShopConfig, 'appArea' | 'paramName'>) =>
  holdsSecrets(config.appArea) && config.paramName !== 'MODEL_PAYMENT_TYPE';

/** How long quotes lived that were written before somebody chose otherwise. */
const FORMER_LIVES = 'FORMER_QUOTA_REPAIR';
interface FormerLife {
  until: number;
  life: number;
}
/** In milliseconds: a wrong choice that is corrected so soon has promised nobody anything. */
const SOON = 60_000;
const lifeOf = (config: Pick<ShopConfig, 'paramValue'> | undefined) => Number(config?.paramValue) || 0;

/** The shops' settings: one record an area and parameter, its value a text. */
export class ShopConfigs {
  private readonly store;
  private readonly configs;
  private readonly secrets: Secrets;

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.store = store;
    this.configs = store.open(configTable);
    this.secrets = secrets;
  }

  area(shopId: number, appArea: string): ShopConfig[] {
    const stored = this.configs.find({ shopId, appArea });
    const missing = Object.entries(Object.hasOwn(defaults, appArea) ? defaults[appArea] : {}).filter(
      ([name]) => !stored.some((config) => config.paramName === name),
    );
    return [
      ...stored.map((config) => this.opened(config)),
      ...missing.map(([name, value]) => this.set(shopId, appArea, name, String(value))),
    ];
  }

  get(shopId: number, appArea: string, paramName: string): ShopConfig | undefined {
    return this.area(shopId, appArea).find((config) => config.paramName === paramName);
  }

  /** What counts, whether the shop has chosen it or not. */
  setting<Area extends SettingArea, Name extends SettingName<Area>>(
    shopId: number,
    area: Area,
    name: Name,
  ): SettingValue<Area, Name> {
    return settingOf(area, name, this.get(shopId, area, name)?.paramValue);
  }

  /**
   * In milliseconds; none where somebody has emptied it: those quotes are kept. A longer one than today's holds for quotes
   * that were `written` under it.
   */
  quoteLifetime(shopId: number, written: number | null = Infinity): number {
    const promised = this.formerLives(shopId).filter(({ until }) => until > (written ?? 0));
    const lives = [lifeOf(this.get(shopId, 'QUOTA_REPAIR', 'TIME_TO_LIVE')), ...promised.map(({ life }) => life)];
    return lives.includes(0) ? 0 : Math.max(...lives);
  }

  private formerLives(shopId: number): FormerLife[] {
    const stored = this.configs.first({ shopId, appArea: FORMER_LIVES, paramName: '' });
    return JSON.parse(stored?.paramValue ?? '[]') as FormerLife[];
  }

  private keepLife(shopId: number, life: number): void {
    const [former, until] = [this.formerLives(shopId), this.store.now];
    if (until - (former.at(-1)?.until ?? 0) < SOON) return;
    this.set(shopId, FORMER_LIVES, '', JSON.stringify([...former, { until, life }]));
  }

  /** Without a value the stored one stays. */
  set(shopId: number, appArea: string, paramName: string, value?: string | null): ShopConfig {
    const key = { shopId, appArea, paramName };
    const former = this.configs.first(key);
    const paramValue = value && isSecret(key) ? this.secrets.encrypt(value) : value;
    if (former && paramName === 'TIME_TO_LIVE' && appArea === 'QUOTA_REPAIR' && value !== undefined) {
      const [life, next] = [lifeOf(former), lifeOf({ paramValue: value })];
      if (life !== next) this.keepLife(shopId, life);
    }
    return this.opened(
      former
        ? this.configs.merge({ id: former.id, paramValue })
        : this.configs.insert({ ...key, paramValue: paramValue ?? null }),
    );
  }

  private opened(config: Stored): ShopConfig {
    const { paramValue } = config;
    return paramValue && isSecret(config)
      ? { ...config, paramValue: this.secrets.decrypt(paramValue) ?? null }
      : config;
  }
}

/** One setting of a shop, filed under an area and a parameter. */
export interface ShopConfig {
  id: number | null;
  shopId: number;
  appArea: string;
  paramName: string;
  /** Always read back as text. */
  paramValue: string | null;
}

/** A setting on its way to the server, which turns switches and numbers into text. */
export interface ShopConfigInput {
  id?: number | null;
  shopId?: number | null;
  appArea: string;
  paramName: string;
  paramValue: string | number | boolean | null;
}

/** Wanted parameters by area. */
export type ShopConfigRequest = Record<string, string[]>;

/** By area, one entry for each parameter asked for; with a null id or value it is not stored yet. */
export type ShopConfigAnswer = Record<string, ShopConfig[]>;

/** What a shop chooses on its settings pages, by area and parameter: as it is until then. */
export const shopSettings = {
  'SH.APP-CUSTOMER': { sendInvitation: false },
  CUSTOMIZATION: { PREFERRED_LANGUAGE: 'EN' },
  ESTIMATE: { LABOR_ESTIMATE: '85', MIN_TIME_UNIT: '0.1', OVER_HOURS: '0.05', OEM: 'OFF' },
  INVOICE: { SEND_CONCERN_IMAGE: false },
  MAINTENANCE_TIME: { ADD_METHOD: 'INCLUDE', ADD_TEXT: '' },
  MANAGE_REPAIR: { COPY_PREV_REJECT_ITEMS: 'DONT_COPY', COPY_NOT_CLOSED_CONCERN: 'DONT_COPY' },
  /** What somebody has said of a shop without them. */
  NEW_SHOP: { HAS_NO_MARKUP: false, HAS_NO_TAX: false },
  NOTES_PRINT: { REPAIR: 'T', REP_ITEM: 'F' },
  /** In milliseconds. */
  QUOTA_REPAIR: { TIME_TO_LIVE: 30 * 86_400_000 },
  /** Whether the menu of line types opens by itself in a new repair. */
  REPAIR: { NEWRO: false },
  SUPPLIER_AVAIL: { NAPA: '1' },
  TAX_ALGORITHM: { BEFORE_DISCOUNT: false },
};
export type SettingArea = keyof typeof shopSettings;
export type SettingName<Area extends SettingArea> = keyof (typeof shopSettings)[Area] & string;

type Value = string | number | boolean;
/** As code gets it: kept texts are always true, so a yes or no is none. */
export type Read<Usual> = Usual extends boolean ? boolean : string;
export type SettingValue<Area extends SettingArea, Name extends SettingName<Area>> = Read<
  (typeof shopSettings)[Area][Name]
>;

export const readAs = <Usual extends Value>(usual: Usual, stored: string): Read<Usual> =>
  (typeof usual === 'boolean' ? stored === 'true' : stored) as Read<Usual>;

/** What counts, whether the shop has chosen it or not. */
export function settingOf<Area extends SettingArea, Name extends SettingName<Area>>(
  area: Area,
  name: Name,
  stored?: string | null,
): SettingValue<Area, Name> {
  const usual = shopSettings[area][name] as Value;
  return readAs(usual, stored ?? String(usual)) as SettingValue<Area, Name>;
}

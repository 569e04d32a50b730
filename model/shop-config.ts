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

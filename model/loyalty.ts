/** How a shop's customers collect and spend points. */
export interface LoyaltyConfig {
  id: number;
  shopId: number;
  /** Points a unit of currency. */
  costPoints: number | null;
  /** The most that points can buy. */
  maxDiscount: number | null;
  /** 'A' while points can be spent. */
  redeemerActive: 'A' | null;
  /** Without them the default texts are shown. */
  textIntroduction: string | null;
  textStatus: string | null;
}

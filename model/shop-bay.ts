export interface ShopBay {
  id?: number | null;
  shopId: number;
  /** Short, for column heads. */
  title: string;
  desc: string | null;
  /** A code of the list APPOINTMENT.BAY_TYPE. */
  type: string;
  /** What was booked there keeps its name. */
  isGone?: boolean;
}

/** A public library, through whose cards a shop reads repair documentation. */
export interface LocResource {
  /** Absent when no library has the card that was asked for. */
  id?: number | null;
  /** The name; spelled so in every stored record. */
  resourseName: string;
  addressCounty: string;
  addressState: string;
}

/** Which rows of a list are asked for: those after the last one seen, which keeps its place whatever others do. */
export type PageQuery = {
  /** How many pages there are already, for a server that doesn't know `after`. */
  page: number;
  pageSize: number;
  /** The `place` of the last row seen. */
  after?: string;
};

/** Only the last row of a page has it. */
export interface PageEnd {
  place?: string;
}

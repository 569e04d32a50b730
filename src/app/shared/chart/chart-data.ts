export interface ChartSeries {
  name: string;
  /** One for each label; null leaves a gap. */
  values: (number | null)[];
  kind: 'line' | 'bar' | 'area';
  /** Needed where several series must be told apart. */
  colour?: string;
}

/** Lines, bars, or both over the same labels. */
export interface SeriesChart {
  labels: string[];
  series: ChartSeries[];
  /** Fills its whole box and has no texts but those of the pointer. */
  isBare?: boolean;
  /** Writes a value, such as an amount of money. */
  format?: (value: number) => string;
}

export interface GaugeChart {
  value: number;
  min: number;
  max: number;
  colour: string;
}

export type ChartData = SeriesChart | GaugeChart;

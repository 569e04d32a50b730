import type { EChartsCoreOption } from 'echarts/core';
import type { ChartData, ChartSeries, GaugeChart, SeriesChart } from './chart-data';

/** About a digit, and what the axis takes. */
const [DIGIT, AXIS] = [7, 60];
const FONT = "'Inter Variable', system-ui, sans-serif";

/** The app's own colours; a drawing can't name them. */
const colour = (name: string) => getComputedStyle(document.documentElement).getPropertyValue(`--${name}`).trim();

/** `marked` is the place that stands out. */
export function chartOption(data: ChartData, marked: number, width: number): EChartsCoreOption {
  return {
    animation: false,
    textStyle: { fontFamily: FONT, color: colour('tx') },
    ...('series' in data ? seriesOption(data, marked, width) : gaugeOption(data)),
  };
}

function seriesOption(
  { labels, series, isBare, format = plain }: SeriesChart,
  marked: number,
  width: number,
): EChartsCoreOption {
  const text = { color: colour('mute'), fontSize: 12 };
  const [first, ...others] = series;
  const longest = Math.max(...(first?.values ?? []).map((value) => format(value ?? 0).length));
  // A text wider than its column would run into the next one.
  const hasTexts = !isBare && !others.length && longest * DIGIT < (width - AXIS) / labels.length;
  return {
    grid: isBare
      ? { top: 12, right: 12, bottom: 0, left: 12 }
      : { top: 28, right: 12, bottom: 4, left: 4, outerBoundsMode: 'same' },
    legend: { show: !isBare && !!others.length, top: 0, right: 12, selectedMode: false, textStyle: text },
    // Where each value has its text, the pointer tells nothing new.
    tooltip: {
      showContent: !hasTexts,
      trigger: 'axis',
      confine: true,
      textStyle: { fontSize: 14, fontWeight: 'bold', color: colour('tx') },
      valueFormatter: (value: unknown) => (typeof value === 'number' ? format(value) : ''),
    },
    xAxis: {
      type: 'category',
      boundaryGap: !isBare,
      data: labels.map((value, place) =>
        place === marked && !isBare ? { value, textStyle: { color: colour('tx'), fontWeight: 'bold' } } : value,
      ),
      axisLabel: { ...text, show: !isBare, hideOverlap: true, showMaxLabel: true },
      axisTick: { show: false },
      axisLine: { show: !isBare, lineStyle: { color: colour('field-line') } },
    },
    yAxis: {
      type: 'value',
      splitNumber: 4,
      // There is no half repair.
      minInterval: series.every(({ values }) => values.every(Number.isInteger)) ? 1 : undefined,
      axisLabel: { ...text, show: !isBare, formatter: format },
      splitLine: { lineStyle: { color: colour('line') } },
    },
    series: series.map((one) => drawn(one, marked, hasTexts, format)),
  };
}

function drawn(series: ChartSeries, marked: number, hasTexts: boolean, format: (value: number) => string) {
  const { name, kind, values } = series;
  const main = series.colour ?? colour('p');
  // Of a single row of bars one is looked at, and the others stand back.
  const others = series.colour ?? `color-mix(in srgb, ${main}, #fff 60%)`;
  return {
    name,
    type: kind === 'bar' ? 'bar' : 'line',
    color: main,
    barMaxWidth: 56,
    barCategoryGap: '30%',
    lineStyle: { width: 2 },
    symbol: 'circle',
    symbolSize: 6,
    showSymbol: values.length <= 100,
    areaStyle: kind === 'area' ? { opacity: 0.2 } : undefined,
    emphasis: { disabled: true },
    labelLayout: { hideOverlap: true },
    label: {
      show: hasTexts,
      position: 'top',
      color: colour('mute'),
      fontSize: 12,
      formatter: ({ value }: { value: unknown }) => (typeof value === 'number' ? format(value) : ''),
    },
    data: values.map((value, place) => {
      if (place === marked) return { value, label: { color: colour('tx'), fontWeight: 'bold' } };
      return kind === 'bar' ? { value, itemStyle: { color: others } } : value;
    }),
  };
}

function gaugeOption({ value, min, max, colour: main }: GaugeChart): EChartsCoreOption {
  const end = (side: 'left' | 'right', text: number) => ({
    type: 'text',
    [side]: '12%',
    bottom: '11%',
    style: { text: plain(text), fill: colour('mute'), font: `12px ${FONT}` },
  });
  return {
    graphic: [end('left', min), end('right', max)],
    series: {
      type: 'gauge',
      min,
      max,
      startAngle: 210,
      endAngle: -30,
      radius: '86%',
      center: ['50%', '52%'],
      axisLine: { roundCap: true, lineStyle: { width: 11, color: [[1, colour('line')]] } },
      progress: { show: true, roundCap: true, width: 11, itemStyle: { color: main } },
      pointer: { show: false },
      axisTick: { show: false },
      splitLine: { show: false },
      axisLabel: { show: false },
      detail: {
        offsetCenter: [0, 0],
        color: colour('tx'),
        fontSize: 28,
        fontWeight: 600,
        fontFamily: FONT,
        formatter: plain,
      },
      data: [{ value }],
    },
  };
}

const plain = (value: number) => value.toLocaleString('en-US', { maximumFractionDigits: 2 });

import { BarChart, GaugeChart, LineChart } from 'echarts/charts';
import { GraphicComponent, GridComponent, LegendComponent, TooltipComponent } from 'echarts/components';
import { init, use } from 'echarts/core';
import { LabelLayout } from 'echarts/features';
import { SVGRenderer } from 'echarts/renderers';

use([
  BarChart,
  GaugeChart,
  GraphicComponent,
  GridComponent,
  LabelLayout,
  LegendComponent,
  LineChart,
  SVGRenderer,
  TooltipComponent,
]);

/** Drawn as SVG, charts print as sharply as the texts around them. */
export const createChart = (element: HTMLElement) => init(element, null, { renderer: 'svg' });

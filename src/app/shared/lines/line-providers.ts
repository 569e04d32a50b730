import { ConcernGroups } from './concern-groups.service';
import { Discounts } from './discounts';
import { InspectionChoice } from './inspection-choice';
import { LineOrders } from './line-orders';
import { LineRecords } from './line-records';
import { LineRoads } from './line-roads';
import { LineStore } from './line-store';
import { NewLineStore } from './new-line-store';

/** For the component of a page that shows lines, beside its `RepairStore`. */
export const lineProviders = [
  ConcernGroups,
  Discounts,
  InspectionChoice,
  LineOrders,
  LineRecords,
  LineRoads,
  LineStore,
  NewLineStore,
];

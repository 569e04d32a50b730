/*
 * Tells what still depends on a worker or a bay before it is removed: unfinished orders, coming
 * bookings and workflow steps. Both routes only read, and ask for the right to delete settings.
 * They share the search for bookings, which is all that a bay can have.
 */
import { isCalledOff } from '#model/appointment';
import type { OpenWork } from '#model/worker';
import { workerTable } from '../frame/access.ts';
import { FIRST_ID, type HasId } from '../frame/store.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { DELETE_SETTINGS } from '../frame/rights.ts';
import { dayOf } from '../rules/report-periods.ts';
import { startOfDay } from '../rules/time-zones.ts';
import { appointmentTable } from '../tables/appointment.ts';
import { IS_ORDINARY, IS_QUOTE, repairTable, UNFINISHED } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { shopBayTable } from '../tables/shop-bay.ts';
import { stepConfigTable } from '../tables/workflow.ts';

/** What somebody else has to take over before a worker or a bay is removed. */
const resource: Resource = ({ get, store }) => {
  /** Those that are still to come, by the shop's clock. */
  function bookingsOf({ shopId }: Call, field: 'workerId' | 'bayId', { id }: HasId): number[] {
    const timeZone = store.open(shopTable).get(shopId)!.timezone ?? undefined;
    const today = dayOf(Date.now(), timeZone);
    // The present time on the shop's clock, written as if it were UTC. At 23:00 UTC in a shop
    // eight hours behind, its day began at 08:00 UTC, so 15 hours are added to midnight and the
    // result reads 15:00.
    const now = Date.parse(today) + Date.now() - startOfDay(timeZone, today);
    // The field name becomes part of the query's text and can be one of two words, while the
    // values are bound. Comparing the end and not the start keeps a booking that is under way.
    const isBooked = `shopId = ? AND timeEnd >= ? AND data ->> '$.${field}' = ? ORDER BY data ->> '$.timeStart'`;
    return store
      .open(appointmentTable)
      .query(isBooked, [shopId, now, id])
      .filter((appointment) => !isCalledOff(appointment))
      .map(({ timeStart }) => timeStart);
  }

  get('/worker/:id/openWork', DELETE_SETTINGS, (call): OpenWork => {
    const worker = call.own(workerTable, call.id());
    const isTheirs = `= ${worker.id}`;
    // With the plus the indexes of lines and steps are used, whose numbers have no type.
    const hasLine = `EXISTS (SELECT 1 FROM repair_item AS line WHERE line.repairId = +repair.id
                             AND line.data ->> '$.workerId' ${isTheirs} AND line.data ->> '$.status' NOT IN ('CM', 'RJ'))`;
    const hasStep = `EXISTS (SELECT 1 FROM workflow_step AS step WHERE step.repairId = +repair.id
                             AND step.data ->> '$.workerId' ${isTheirs} AND step.data ->> '$.timeDone' IS NULL)`;
    // Nobody works on templates and on what left the stock: they have no car.
    const isOpen = `${UNFINISHED} AND NOT ${IS_QUOTE} AND vehicleId >= ${FIRST_ID} AND ${IS_ORDINARY}
                    AND (workerId ${isTheirs} OR ${hasLine} OR ${hasStep})`;
    // An order counts once, whether the worker has the order itself, an unfinished line of it or
    // an open step.
    const orders = store.open(repairTable).query(isOpen, [call.shopId]);
    const steps = store.open(stepConfigTable).find({ shopId: call.shopId });
    // An order is named by its invoice number, or by its id while it has none.
    return {
      orders: orders.map(({ id, invoice }) => invoice || id),
      bookings: bookingsOf(call, 'workerId', worker),
      steps: steps.filter(({ defaultWorker }) => Number(defaultWorker) === worker.id).map(({ stepName }) => stepName),
    };
  });

  get('/shopBay/:id/openWork', DELETE_SETTINGS, (call): OpenWork => {
    const bookings = bookingsOf(call, 'bayId', call.own(shopBayTable, call.id()));
    return { orders: [], bookings, steps: [] };
  });
};
export default resource;

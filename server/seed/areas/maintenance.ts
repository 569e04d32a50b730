import { repairTable } from '../../tables/repair.ts';
import type { Seed } from '../seed.ts';

const INTERVAL = 5000;
const DAY = 24 * 60 * 60_000;

/** Oil changes served the mileage that was due then; every third car had the one before that elsewhere. */
const seedMaintenance: Seed = (store, shopId) => {
  const repairs = store.open(repairTable);
  const served = repairs
    .find({ shopId, status: 'F' })
    .filter(({ description, odometer }) => description.includes('Oil change') && (odometer ?? 0) > INTERVAL);
  for (const repair of served) {
    const mileage = Math.floor(repair.odometer! / INTERVAL) * INTERVAL;
    repairs.merge({ id: repair.id, maintenanceMileage: String(mileage) });
    if (repair.vehicleId % 3 || mileage === INTERVAL) continue;
    const { id: _id, ...elsewhere } = repair;
    const time = repair.timeStarted! - 150 * DAY;
    repairs.insert({
      ...elsewhere,
      invoice: null,
      maintenanceMileage: String(mileage - INTERVAL),
      maintenanceCorrection: true,
      timeStarted: time,
      timeEnded: time,
    });
  }
};
export default seedMaintenance;

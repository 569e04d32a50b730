import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import { openHouse } from '../documents/frame/document.ts';
import { DAYS_TO_READ, letterAddress, linkTo } from '../documents/frame/links.ts';
import { workerTable } from '../frame/access.ts';
import { Failure } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_REPAIRS } from '../frame/rights.ts';
import { inspectionLetter } from '../rules/letters.ts';
import { inspectedFor } from '../rules/owners.ts';
import { inspectionTable } from '../tables/inspection.ts';
import { repairItemTable, repairTable } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';

const noEmail = () => new Failure(400, 'OWNER.ERROR', 'NO_EMAIL', 'This customer has no e-mail address.');
const noOwnEmail = () => new Failure(400, 'WORKER.ERROR', 'NO_EMAIL', 'You have no e-mail address in your profile.');

/** E-mails about what an inspection has found. */
const resource: Resource = ({ getAndChange, store, secrets, files, outbox }) => {
  function send(call: Call, isForOwner: boolean): string {
    const { shopId, worker, query } = call;
    const inspection = call.own(inspectionTable, query.inspectionId);
    const vehicle = call.own(vehicleTable, inspection.vehicleId);
    const owner = inspectedFor(store, inspection);
    const to = isForOwner ? owner?.email : (technicianOf(inspection.repairItemId)?.email ?? worker.email);
    if (!to) throw isForOwner ? noEmail() : noOwnEmail();

    const language = ((isForOwner && owner?.language) || query.language || 'EN').toUpperCase();
    const asked = {
      path: '/worker/inspection/view',
      query: { ...query, language },
      shopId,
      workerId: worker.id,
      // A worker forwards it: that shows nobody else, either.
      ownerId: owner?.id ?? PLACEHOLDER_OWNER_ID,
    };
    const link = letterAddress(call.reply.request, linkTo(asked, secrets, DAYS_TO_READ));
    const name = isForOwner ? owner!.nameFirst : undefined;
    const house = openHouse({ store, secrets, files }, shopId, language);
    const letter = inspectionLetter(inspection, vehicle, name, link, house);
    outbox.send({ mediaType: 'EMAIL', to, ...letter });
    return 'OK';
  }

  /** Who works on the car. */
  function technicianOf(repairItemId: number) {
    const line = store.open(repairItemTable).get(repairItemId);
    const repair = line && store.open(repairTable).get(line.repairId);
    const technician = store.open(workerTable).get(line?.workerId || repair?.workerId || 0);
    return technician?.email ? technician : undefined;
  }

  getAndChange('/owner/inspection', READ_REPAIRS, (call) => send(call, true));
  getAndChange('/worker/inspection', READ_REPAIRS, (call) => send(call, false));
};
export default resource;

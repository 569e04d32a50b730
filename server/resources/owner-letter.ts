import type { Owner } from '#model/owner';
import { Failure } from '../frame/failure.ts';
import type { Resource } from '../frame/resource.ts';
import { inspectionLetter, invoiceLetter } from '../rules/letters.ts';
import { Repairs, repairTable } from '../rules/repairs.ts';
import { shopTable } from '../seed/shop.ts';
import { inspectionTable } from './inspection-template.ts';
import { ownerTable } from './owner.ts';
import { vehicleTable } from './vehicle.ts';

const noEmail = () => new Failure(400, 'OWNER.ERROR', 'NO_EMAIL', 'This customer has no e-mail address.');

/** E-mails to a customer about the work on a car. */
const resource: Resource = ({ get, store, secrets, outbox }) => {
  const repairs = new Repairs({ store, secrets });
  const shops = store.open(shopTable);

  function send(owner: Owner | null | undefined, letter: { subject: string; text: string }): string {
    if (!owner?.email) throw noEmail();
    outbox.send({ mediaType: 'EMAIL', to: owner.email, ...letter });
    return 'OK';
  }

  get('/owner/invoice', { changes: true }, (call) => {
    const repair = repairs.whole(call.own(store.open(repairTable), call.query.repairId));
    return send(repair.owner, invoiceLetter(repair, shops.get(call.shopId)!));
  });

  get('/owner/inspection', { changes: true }, (call) => {
    const inspection = call.own(store.open(inspectionTable), call.query.inspectionId);
    const vehicle = call.own(store.open(vehicleTable), inspection.vehicleId);
    const owner = store.open(ownerTable).get(vehicle.ownerId!);
    return send(owner, inspectionLetter(inspection, vehicle, owner?.nameFirst ?? '', shops.get(call.shopId)!));
  });
};
export default resource;

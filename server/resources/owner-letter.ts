import type { Owner } from '#model/owner';
import { Failure } from '../frame/failure.ts';
import { translator } from '../frame/labels.ts';
import type { Resource } from '../frame/resource.ts';
import { READ_REPAIRS } from '../frame/rights.ts';
import { inspectionLetter, invoiceLetter } from '../rules/letters.ts';
import { Repairs } from '../rules/repairs.ts';
import { inspectionTable } from '../tables/inspection.ts';
import { ownerTable } from '../tables/owner.ts';
import { repairTable } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';

const noEmail = () => new Failure(400, 'OWNER.ERROR', 'NO_EMAIL', 'This customer has no e-mail address.');

/** E-mails to a customer about the work on a car. */
const resource: Resource = ({ getAndChange, store, secrets, outbox }) => {
  const repairs = new Repairs({ store, secrets });
  const shops = store.open(shopTable);

  function send(owner: Owner | null | undefined, letter: { subject: string; text: string }): string {
    if (!owner?.email) throw noEmail();
    outbox.send({ mediaType: 'EMAIL', to: owner.email, ...letter });
    return 'OK';
  }

  getAndChange('/owner/invoice', READ_REPAIRS, (call) => {
    const repair = repairs.whole(call.own(repairTable, call.query.repairId));
    return send(repair.owner, invoiceLetter(repair, shops.get(call.shopId)!, translator(call.query.language)));
  });

  getAndChange('/owner/inspection', READ_REPAIRS, (call) => {
    const inspection = call.own(inspectionTable, call.query.inspectionId);
    const vehicle = call.own(vehicleTable, inspection.vehicleId);
    const owner = store.open(ownerTable).get(vehicle.ownerId!);
    const [shop, text] = [shops.get(call.shopId)!, translator(call.query.language)];
    return send(owner, inspectionLetter(inspection, vehicle, owner?.nameFirst, shop, text));
  });
};
export default resource;

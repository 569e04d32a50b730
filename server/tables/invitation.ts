import { type HasId, table } from '../frame/store.ts';
import { ownerTable } from './owner.ts';

/** To the customer app: for a new customer whose e-mail address nobody knows yet. */
interface OpenInvitation extends HasId {
  ownerId: number;
}
export const invitationTable = table<OpenInvitation>('invitation', ['ownerId'], { parent: ['ownerId', ownerTable] });

import type { MessageMediaType } from '#model/chat';
import { type HasId, type Store, table } from './store.ts';

export interface OutgoingMessage {
  mediaType: MessageMediaType;
  to: string;
  subject?: string;
  text: string;
  /** Addresses of the files that go with it. */
  attachments?: string[];
}

const KEPT = 200;

/** Phones and e-mail addresses that links were sent to, and the last time: whoever has them opens pages. */
const linkedTable = table<{ address: string; time: number } & HasId>('linked_address', ['address']);
const keyOf = (address: string) => address.trim().toLowerCase();
export const hasLinkSince = (store: Store, address: string, since: number): boolean =>
  (store.open(linkedTable).first({ address: keyOf(address) })?.time ?? -1) >= since;

/**
 * Messages that would leave the house. They are kept in memory only, since passcodes stand in them that are
 * nowhere else to be read.
 */
export class Outbox {
  private readonly store: Store;
  private messages: (OutgoingMessage & { time: number })[] = [];

  constructor(store: Store) {
    this.store = store;
  }

  /** Leaves once the request's changes are written. */
  send(message: OutgoingMessage): void {
    const hasLink = !!message.attachments?.length || /https?:\/\//.test(message.text);
    if (hasLink) {
      const linked = this.store.open(linkedTable);
      const address = keyOf(message.to);
      linked.removeAll({ address });
      linked.insert({ address, time: Date.now() });
    }
    this.store.afterwards(() => {
      this.messages = [{ ...message, time: Date.now() }, ...this.messages].slice(0, KEPT);
    });
  }

  /** The newest first. */
  get latest(): readonly (OutgoingMessage & { time: number })[] {
    return this.messages;
  }
}

export interface OutgoingMessage {
  mediaType: 'SMS' | 'EMAIL' | 'PUSH_NTF';
  to: string;
  subject?: string;
  text: string;
}

const KEPT = 200;

/**
 * Messages that would leave the house. They are kept in memory only, since passcodes stand in them that are
 * nowhere else to be read.
 */
export class Outbox {
  private messages: (OutgoingMessage & { time: number })[] = [];

  send(message: OutgoingMessage): void {
    this.messages = [{ ...message, time: Date.now() }, ...this.messages].slice(0, KEPT);
  }

  /** The newest first. */
  get latest(): readonly (OutgoingMessage & { time: number })[] {
    return this.messages;
  }
}

interface Message {
  /** The control unit, when the adapter names it. */
  sender: string;
  length: number;
  /** The number of the frame that comes next. */
  next: number;
  bytes: number[];
}

const SINGLE = 0;
const FIRST = 1;
const FOLLOWING = 2;
/** What an answer adds to the mode that was asked for. */
const ANSWER = 0x40;

const bytesOf = (digits: string) => (digits.match(/../g) ?? []).map((pair) => parseInt(pair, 16));

/** Two control units may answer at once: a frame belongs to the first message that waits for its number. */
function append(messages: Message[], sender: string, frame: number, bytes: number[]): void {
  const message = messages.find(
    (open) => open.sender === sender && open.next === frame && open.bytes.length < open.length,
  );
  if (!message) return;
  message.bytes.push(...bytes);
  message.next = (frame + 1) % 16;
}

/** With the control unit before it, each frame says itself what it is. */
function addFrame(messages: Message[], sender: string, digits: string): void {
  const bytes = bytesOf(digits);
  const [kind, low] = [bytes[0] >> 4, bytes[0] & 15];
  if (kind === SINGLE) messages.push({ sender, length: low, next: -1, bytes: bytes.slice(1) });
  else if (kind === FIRST) messages.push({ sender, length: low * 256 + bytes[1], next: 1, bytes: bytes.slice(2) });
  else if (kind === FOLLOWING) append(messages, sender, low, bytes.slice(1));
}

export interface CarAnswer {
  /** What each control unit said, without the mode. */
  data: number[][];
  /** Something was lost on the way: what is there doesn't tell all. */
  isCut: boolean;
}

/**
 * What the car answered to a request of that mode, however the adapter writes it: with or without blanks, the request
 * itself, control units and checksums, in one line or in several frames.
 */
export function answerOf(text: string, mode: number): CarAnswer {
  const messages: Message[] = [];
  let isCut = false;
  const lines = text
    .toUpperCase()
    .replace(/SEARCHING\.*/g, '\r')
    .split(/[\r\n>]+/);
  for (const line of lines) {
    const digits = line.replace(/\s/g, '');
    if (!digits) continue;
    const [, sender, framed] = /^(7E[89A-F]|18DAF1..)((?:..)+)$/.exec(digits) ?? [];
    const [, number, numbered] = /^([0-9A-F]):((?:..)+)$/.exec(digits) ?? [];
    if (/[^0-9A-F:]/.test(digits)) isCut ||= /ERROR|STOPPED|FULL/.test(digits);
    else if (sender) addFrame(messages, sender, framed);
    else if (numbered) append(messages, '', parseInt(number, 16), bytesOf(numbered));
    else if (digits.length === 3) messages.push({ sender: '', length: parseInt(digits, 16), next: 0, bytes: [] });
    else if (digits.length % 2) isCut = true;
    else {
      const bytes = bytesOf(digits);
      // Older cars: three bytes name sender and receiver, and the last one is a checksum.
      const data = bytes[0] !== mode + ANSWER && bytes[3] === mode + ANSWER ? bytes.slice(3, -1) : bytes;
      messages.push({ sender: '', length: data.length, next: -1, bytes: data });
    }
  }
  const whole = messages.filter(({ bytes, length }) => bytes.length >= length);
  return {
    data: whole
      .map(({ bytes, length }) => bytes.slice(0, length))
      .filter(([first]) => first === mode + ANSWER)
      .map(([, ...data]) => data),
    isCut: isCut || whole.length < messages.length,
  };
}

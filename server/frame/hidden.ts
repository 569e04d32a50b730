/** Under it a record carries what the server keeps to itself, wherever it goes: copies of the record have it, too. */
export const HIDDEN = Symbol('hidden');

/** A record with fields that no client gets. Its table names them. */
export type Stored<T, Hidden> = T & Hidden & { readonly [HIDDEN]?: Readonly<Record<keyof Hidden, true>> };

/** What goes out of an answer or a part of it, in which records may stand anywhere. */
export function withoutHidden<T>(answer: T): T {
  if (typeof answer !== 'object' || answer === null) return answer;
  if (Array.isArray(answer)) {
    const parts = answer.map(withoutHidden);
    return parts.some((part, place) => part !== answer[place]) ? (parts as T) : answer;
  }
  // A file or a stream goes out as it is.
  const kind: unknown = Object.getPrototypeOf(answer);
  if (kind !== Object.prototype && kind !== null) return answer;
  const record = answer as Record<string | typeof HIDDEN, unknown>;
  let shown = record;
  for (const name in record[HIDDEN] as object | undefined) {
    if (record[name] === undefined) continue;
    if (shown === record) shown = { ...record };
    shown[name] = undefined;
  }
  for (const name in shown) {
    const part = shown[name];
    if (typeof part !== 'object' || part === null) continue;
    const cleaned = withoutHidden(part);
    if (cleaned === part) continue;
    if (shown === record) shown = { ...record };
    shown[name] = cleaned;
  }
  return shown as T;
}

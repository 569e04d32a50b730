/** What has changed while a list was read: its answer may not know of it yet. */
export function changedSince<T>(before: ReadonlyMap<number, T>, changes: ReadonlyMap<number, T>): Map<number, T> {
  return new Map([...changes].filter(([id, change]) => before.get(id) !== change));
}

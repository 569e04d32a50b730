import { Pipe, type PipeTransform } from '@angular/core';

/** Sorts a list in place: by a numeric field, or with the entries of one value in front. */
@Pipe({ name: 'sort' })
export class SortPipe implements PipeTransform {
  transform<T extends object>(list: T[], [rule]: [field: keyof T & string, pinned?: unknown][]): T[] {
    if (!rule) return list;
    const [field, pinned] = rule;
    const place = (entry: T) =>
      pinned === undefined || pinned === null ? Number(entry[field]) : Number(entry[field] !== pinned);
    return list.sort((a, b) => place(a) - place(b));
  }
}

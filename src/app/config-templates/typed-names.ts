import { type SchemaPath, validate } from '@angular/forms/signals';
import { fold } from '#model/names';

/** Without a star: a template has no other fields than these. */
export function filled(path: SchemaPath<string>): void {
  validate(path, ({ value }) => (value().trim() ? null : { kind: 'required' }));
}

/** Those that have the typed text in them, each once. */
export function namesLike(typed: string, names: readonly (string | null)[]): string[] {
  const text = fold(typed).trim();
  return [...new Set(names)].filter((name): name is string => !!name && fold(name).includes(text));
}

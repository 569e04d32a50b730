import type { SQLInputValue } from 'node:sqlite';
import { fold } from './texts.ts';

/** A condition of a query with the value that it is asked with. What was typed only ever stands in the value. */
export type Condition = [sql: string, value: SQLInputValue];

/** `field` is a column or an expression, folded where it holds capitals or accents. */
export const beginsWith = (field: string, typed: unknown): Condition => [`instr(${field}, ?) = 1`, fold(typed).trim()];
export const contains = (field: string, typed: string): Condition => [`instr(${field}, ?) > 0`, typed];

/** The conditions that somebody has filled in, joined into one. */
export function all(conditions: Condition[]): { sql: string; values: SQLInputValue[] } {
  const asked = conditions.filter(([, value]) => value !== '');
  return { sql: asked.map(([sql]) => ` AND ${sql}`).join(''), values: asked.map(([, value]) => value) };
}

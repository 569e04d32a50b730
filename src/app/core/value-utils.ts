export function isNullish(value: unknown): value is null | undefined {
  return value === null || value === undefined;
}

export function isEmpty(value: unknown): value is null | undefined | '' {
  return isNullish(value) || value === '';
}

export function digitsOnly(value: unknown): string | undefined {
  return isEmpty(value) ? undefined : String(value).replace(/[^0-9]/g, '');
}

export function toCamelCase<T extends string | null | undefined>(text: T): T | string {
  return text ? text.replace(/[^A-Za-z0-9]+([A-Za-z0-9])/g, (_, next: string) => next.toUpperCase()) : text;
}

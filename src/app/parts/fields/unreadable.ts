import type { Unready } from '#core/saving';
import type { ApiError } from '#model/api-error';
import { readNumber } from '#shared/lines/rules/line-numbers';

const noNumber: ApiError = { status: 'WARNING', type: 'LBL.CONF_PRICE', code: 'NOT_A_NUMBER', message: '' };

/** Texts that should be numbers and aren't: they stay to be mended. */
export function unreadable<F extends object>(
  changes: Partial<F>,
  figures: readonly (keyof F)[],
): Unready<F> | undefined {
  const wrong = Object.entries(changes).filter(
    ([name, text]) => figures.includes(name as keyof F) && !!text && readNumber(String(text)) === null,
  );
  return wrong.length ? { fields: Object.fromEntries(wrong) as Partial<F>, reason: noNumber } : undefined;
}

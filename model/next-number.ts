/** The last run of digits without its leading zeros; of zeros alone the last one. */
const lastNumber = /(?:[1-9]\d*|0)(?=\D*$)/;

/** The order or tracking number after the given one. Such numbers can be longer than a `number` is exact. */
export function nextNumber(last: string | null | undefined): string {
  return last && lastNumber.test(last) ? last.replace(lastNumber, (digits) => String(BigInt(digits) + 1n)) : '1';
}

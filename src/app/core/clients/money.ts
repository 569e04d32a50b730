export { toCents } from '#model/money';

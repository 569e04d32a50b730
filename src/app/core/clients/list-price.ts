export { listPrice } from '#model/list-price';

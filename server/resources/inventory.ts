/*
 * Serves a shop's stock of parts: searching, listing and exporting it, editing items, their
 * movements, and their pictures and web pages. The list and the export build their SQL with
 * conditionsOf, so the same filter selects the same items in both. Amounts aren't taken from the
 * client: a new item starts at 0, and Stock recounts it after each insert or edit. Since a part is
 * recognised by its number in the form plateKey gives it, an item passes checkNew before it is
 * written, and a changed number goes through stock.rename before the recount.
 */
import type { InventoryFilter, InventoryItem, PartDetail } from '#model/inventory';
import { isComing, orderStatuses } from '#model/part-order';
import { nameIn } from '../catalogue/names.ts';
import { MOST_WORDS, withoutChange, withoutHeading, wordsIn } from '../catalogue/search.ts';
import { type Condition, folded } from '../frame/conditions.ts';
import { type Columns, streamCsv } from '../frame/csv.ts';
import { Failure } from '../frame/failure.ts';
import { translator } from '../frame/labels.ts';
import { everyPage, type Order, pageOf } from '../frame/pages.ts';
import type { Call, Resource, Sent } from '../frame/resource.ts';
import { DELETE_ORDERS, READ_ORDERS, UPDATE_STOCK } from '../frame/rights.ts';
import { fold, plateKey } from '../frame/texts.ts';
import { categoryOf, codesCalled, codesWithin, partsCalled } from '../rules/part-categories.ts';
import { unscanned } from '../rules/part-lookup.ts';
import { remove as removeRecord } from '../rules/removal.ts';
import { Stock } from '../rules/stock.ts';
import { movementsOf } from '../rules/stock-movements.ts';
import { numberTyped, partConditions } from '../rules/stock-parts.ts';
import {
  ALERT,
  CATEGORY,
  detailFields,
  inventoryFields,
  inventoryTable,
  LEFT,
  partDetailTable,
  stockToCountTable,
  type StoredInventoryItem,
} from '../tables/inventory.ts';
import { ORDERED, PART, partOrderTable, STATUS } from '../tables/part-order.ts';
import { shopTable } from '../tables/shop.ts';

/** Screens count the stock, and look for parts in all of it. */
const LARGEST_STOCK = 20_000;
/**
 * The id settles the order among equal descriptions, so that pages neither repeat nor skip an
 * item.
 */
const BY_DESCRIPTION: Order = [folded('description'), 'id'];
const SHORTEST_FIRST: Order = [LEFT, ...BY_DESCRIPTION];
const orderOf = ({ qtyStatus }: Sent<InventoryFilter>) => (qtyStatus === 'deficit' ? SHORTEST_FIRST : BY_DESCRIPTION);

const duplicate = () => new Failure(409, 'INVENTORY.ERROR', 'DUPLICATE', 'This part is already in your inventory.');
const inStock = () =>
  new Failure(409, 'INVENTORY.ERROR', 'IN_STOCK', 'There is still some of this part in stock. Take it out first.');

/**
 * Other values, such as "any", have no entry here and don't narrow the list.
 */
const quantities = new Map<unknown, string>([
  ['instock', `${LEFT} > 0`],
  // Whoever didn't ask to be told is not.
  ['deficit', `${LEFT} <= ${ALERT}`],
]);

/**
 * The space put before the description lets a word with a leading space match just where a word
 * begins: " tic" isn't in " aceite sintetico". Dashes are dropped here, so called drops them from
 * the typed text as well.
 */
const HOLDS = `instr(' ' || replace(${folded('description')}, '-', ''), ?) > 0`;
/**
 * The bound value is a list of codes with a space around each, so that a code matches as a whole:
 * " 1601 1602 " has " 1601 " but not " 160 ".
 */
const IS_WITHIN = `instr(?, ' ' || ${CATEGORY} || ' ') > 0`;
/**
 * The bound value is a JSON array of names, and the description has to begin with one of them.
 */
const IS_PART = `EXISTS (SELECT 1 FROM json_each(?) WHERE instr(${folded('description')}, value) = 1)`;

/**
 * Words are found by their beginnings in what the shop calls the part, or in what else it and its category are called. A
 * repair's part search has one field for words and numbers.
 */
const called = (typed: string): Condition[] =>
  wordsIn(typed).map((word) => {
    const asTyped = ` ${typed.replaceAll('-', '')}`;
    // What was typed is added just when the word isn't its beginning. If " brakes" was typed and
    // the word is " brake", whatever holds the former holds the latter too, and a second test
    // would find nothing more.
    const texts = asTyped.startsWith(word) ? [word] : [word, asTyped];
    const codes = ` ${codesCalled(word).join(' ')} `;
    const where = [...texts.map(() => HOLDS), IS_WITHIN, IS_PART, `${PART} = ?`].join(' OR ');
    // The values follow the question marks in the order of the line above: one for each text, then
    // the codes, the names and the number.
    return [`(${where})`, ...texts, codes, JSON.stringify(partsCalled(word)), numberTyped(typed)];
  });

/**
 * Each condition is a piece of SQL followed by the values for its question marks. The description
 * is cleaned as a whole before it is split, and just its first MOST_WORDS pieces are used, which
 * bounds the query for a long text. A category also stands for the codes within it, so 1600 finds
 * items of 1601.
 */
function conditionsOf(call: Call, filter: Sent<InventoryFilter>): Condition[] {
  // Holds the SQL text for the quantity, not a yes or no.
  const isQuantity = quantities.get(filter.qtyStatus);
  return [
    ['shopId = ?', call.shopId],
    ...partConditions(filter),
    ...withoutChange(fold(withoutHeading(String(filter.description ?? ''))))
      .split(/\s+/, MOST_WORDS)
      .flatMap(called),
    [`instr(?, ${CATEGORY}) > 0`, Number(filter.category) ? `${codesWithin(filter.category).join()},` : ''],
    [`${isQuantity} AND ?`, isQuantity ? 1 : ''],
  ];
}

/**
 * Taken from isComing, so that the query follows the model when a status is added there. The
 * quotes are for the IN list, into which they are put directly.
 */
const comingStatuses = orderStatuses.filter((status) => isComing({ status })).map((status) => `'${status}'`);
/** The numbers of parts on their way. In this order an index holds all that is asked. */
const COMING = `SELECT ${PART} AS part FROM part_order
                WHERE shopId = ? AND ${STATUS} IN (${comingStatuses.join()}) ORDER BY ${ORDERED}`;

const resource: Resource = ({ get, getAndChange, post, put, delete: remove, store }) => {
  const stock = new Stock(store);
  const items = store.open(inventoryTable);
  // The result isn't kept, as COMING reads part_order by SQL of its own.
  store.open(partOrderTable);
  const details = store.open(partDetailTable);
  const toCount = store.open(stockToCountTable);

  // Prepares the function that turns stored items into rows for the screen. One query collects the
  // numbers of all parts on their way, and stock.coming is then asked just for items whose number
  // is among them; with a list of thousands, asking for each would be slow.
  function rowsFor({ worker, shopId }: Call) {
    // Of most parts nothing is on its way.
    const bought = store.prepare(COMING).all(shopId);
    const coming = new Set(bought.map(({ part }) => part));
    return (item: StoredInventoryItem): InventoryItem => ({
      ...item,
      qtyComing: coming.has(plateKey(item.partNumber)) ? stock.coming(item) : 0,
      categoryName: nameIn(worker.language, categoryOf(item.category)?.name ?? ''),
    });
  }

  post('/parts/inventory/inventoryList', READ_ORDERS, (call) => {
    const filter = call.filter<InventoryFilter>();
    const where = conditionsOf(call, filter);
    return pageOf(call, items, { where, order: orderOf(filter), toRow: rowsFor(call), longest: LARGEST_STOCK });
  });

  get('/parts/inventory/inventoryList/export', READ_ORDERS, (call) => {
    // Named as the import knows them.
    const columns: Columns<StoredInventoryItem> = [
      ['Part number', ({ partNumber }) => partNumber],
      ['Manufacturer', ({ manufacturer }) => manufacturer],
      ['Description', ({ description }) => description],
      ['Category', ({ category }) => categoryOf(category)?.name],
      ['Quantity', ({ qtyCurrent }) => qtyCurrent],
      ['Unit', ({ qtyUnit }) => qtyUnit],
      ['Cost', ({ priceCost }) => priceCost],
      ['Price', ({ priceList }) => priceList],
      ['Alert at', ({ qtyNotification }) => qtyNotification],
    ];
    call.reply.header('content-disposition', 'attachment; filename="Inventory.csv"');
    // Filter and order come from the query here, but mean the same as in the list. All pages are
    // gone through, without the limit of LARGEST_STOCK.
    const pages = everyPage(items, conditionsOf(call, call.query), orderOf(call.query));
    return streamCsv(call, store.open(shopTable).get(call.shopId)!, (heading) => heading, columns, pages);
  });

  /** Whether it should be, since it may be wrong. */
  get('/parts/inventory/toCount', READ_ORDERS, ({ shopId }) => !!toCount.first({ shopId }));
  remove('/parts/inventory/toCount', UPDATE_STOCK, ({ shopId }) => {
    toCount.removeAll({ shopId });
    return true;
  });

  get('/parts/inventory/:id', READ_ORDERS, (call) => {
    const item = store.ofShop(call.shopId, inventoryTable, call.id());
    // Where no item is found, that empty result is the answer, and stock.coming isn't asked.
    return item && { ...item, qtyComing: stock.coming(item) };
  });

  get('/parts/inventory/:id/transactions', READ_ORDERS, (call) =>
    movementsOf(store, call.own(inventoryTable, call.id()), translator(call.worker.language)),
  );

  /** Two entries of one part would both claim all there is of it. A mere dash is no number. */
  function checkNew(item: Pick<StoredInventoryItem, 'shopId' | 'partNumber' | 'manufacturer'>, id?: number): void {
    // An item without a usable number is never a duplicate, since the empty key ends the test. An
    // edited item finds itself, which its id excuses; a new one has no id, so whatever is found
    // counts.
    const known = plateKey(item.partNumber) && stock.itemOf(item);
    if (known && known.id !== id) throw duplicate();
  }

  post('/parts/inventory', UPDATE_STOCK, (call) => {
    // unscanned comes before the check, so that a scanned barcode is compared as the part it
    // stands for.
    const item = { ...unscanned(call.record(inventoryFields)), shopId: call.shopId, qtyCurrent: 0 };
    checkNew(item);
    // Marks where the item's own purchases begin: when it is renamed later, orders up to this one
    // keep their number.
    const madeAfter = plateKey(item.partNumber) ? stock.lastOrderOf(item) : undefined;
    const { id, partNumber } = items.insert({ ...item, madeAfter });
    // What is in stock goes by its number; screens show none of these.
    if (!plateKey(partNumber)) items.merge({ id, partNumber: `UNKNOWN-${id}` });
    return stock.recountItem(items.get(id)!);
  });

  put('/parts/inventory/:id', UPDATE_STOCK, (call) => {
    const former = call.own(inventoryTable, call.id());
    const { partNumber, ...changes } = unscanned(call.changes(inventoryFields, former));
    // An emptied number or a lone dash doesn't replace the former one, so an item can't lose the
    // number that its stock goes by.
    const item = { ...former, ...changes, partNumber: plateKey(partNumber) ? partNumber! : former.partNumber };
    checkNew(item, former.id);
    // The movements have to carry the new number before the recount, which would otherwise miss
    // what came in under the old one.
    stock.rename(former, item);
    return stock.recountItem(items.merge(item));
  });

  getAndChange('/parts/inventory/:id/recalculateInventory', READ_ORDERS, (call) =>
    stock.recountAll(call.own(inventoryTable, call.id())),
  );

  remove('/parts/inventory/:id', DELETE_ORDERS, (call) => {
    const { id, qtyCurrent } = call.own(inventoryTable, call.id());
    // Any amount other than 0 refuses the removal, a negative one too.
    if (qtyCurrent) throw inStock();
    removeRecord(store, inventoryTable, id);
    return true;
  });

  // Pictures and web pages

  get('/parts/inventory/:id/details', READ_ORDERS, (call) =>
    details.find({ inventoryId: call.own(inventoryTable, call.id()).id }),
  );
  get('/parts/details/:id', READ_ORDERS, (call) => call.own(partDetailTable, call.id()));

  post('/parts/details', UPDATE_STOCK, (call) => {
    const inventoryId = call.own(inventoryTable, call.body<Partial<PartDetail>>().inventoryId).id;
    // The item and the shop are those checked above, and come after the fields so that they
    // prevail.
    return details.insert({ ...call.record(detailFields), inventoryId, shopId: call.shopId });
  });

  put('/parts/details', UPDATE_STOCK, (call) => {
    const former = call.own(partDetailTable, call.body<Partial<PartDetail>>().id);
    return details.merge({ ...call.changes(detailFields, former), id: former.id });
  });

  remove('/parts/details/:id', UPDATE_STOCK, (call) => {
    removeRecord(store, partDetailTable, call.own(partDetailTable, call.id()).id);
    return true;
  });
};
export default resource;

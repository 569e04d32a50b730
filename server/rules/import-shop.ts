import { customerName, fold, personName } from '#model/names';
import { type Owner, PLACEHOLDER_OWNER_ID, realPhone } from '#model/owner';
import type { ImportMode } from '#model/report';
import type { Shop } from '#model/shop';
import type { Vehicle } from '#model/vehicle';
import { figure } from '../frame/formats.ts';
import type { OfShop } from '../frame/resource.ts';
import type { Store } from '../frame/store.ts';
import { plateKey } from '../frame/texts.ts';
import { COMPANY, FIRST_NAME, NAME, OTHER_NAME, ownerTable, type StoredOwner } from '../tables/owner.ts';
import { shopTable } from '../tables/shop.ts';
import { PLATE, vehicleTable } from '../tables/vehicle.ts';
import { Cells, LineFault, type Spelling } from './import-cells.ts';
import type { Values } from './import-columns.ts';
import { isCalled, isCalledExactly, isSameCar, isSameCustomer, livesAlike, type Person } from './import-identity.ts';
import { habitsOf, type OldInvoice, settle } from './import-invoices.ts';
import { nameOn, partsOf } from './import-names.ts';
import { ImportNotes } from './import-notes.ts';
import { configTable } from './shop-configs.ts';
import { Stock } from './stock.ts';

/** So many of one name, number or plate are compared with a line. */
export const MOST_ALIKE = 50;
const MOST_NAMESAKES = 1000;
/** Of one person. */
const MOST_NAMES = 8;

/** What the lines of a file are compared with, and where they go. */
export class ImportingShop {
  readonly store: Store;
  readonly id: number;
  /** That customers are written to in. */
  readonly language: string;
  readonly cells: Cells;
  readonly stock: Stock;
  readonly newOwners: Owner[] = [];
  /** What earlier imports have written. */
  readonly written: ImportNotes;
  /** Records that lines of the file were about. */
  readonly met = new Set<number>();
  /** The line at work has completed or corrected what was there. */
  isCompleted = false;
  /** What is told of the line at work, although it is taken in. */
  notes: LineFault[] = [];
  habits = habitsOf({}, []);
  private readonly shop;
  private readonly owners;
  private readonly vehicles;

  constructor(store: Store, { id, mode, spelling }: { id: number; mode: ImportMode; spelling: Spelling }) {
    this.store = store;
    this.id = id;
    this.written = new ImportNotes(store, id, mode);
    this.shop = store.open(shopTable).get(id)!;
    this.cells = new Cells(this.shop, spelling);
    const setting = { shopId: id, appArea: 'CUSTOMIZATION', paramName: 'PREFERRED_LANGUAGE' };
    this.language = store.open(configTable).first(setting)?.paramValue || 'EN';
    this.stock = new Stock(store);
    this.owners = store.open(ownerTable);
    this.vehicles = store.open(vehicleTable);
  }

  /** With the cells of lines that belong together. */
  begin(lines: (string[] | undefined)[]): void {
    this.notes = [];
    this.isCompleted = false;
    this.written.begin(lines);
  }

  get taxes(): Pick<Shop, 'taxLabor' | 'taxParts'> {
    return this.shop;
  }

  learn(invoices: OldInvoice[]): void {
    this.habits = habitsOf(this.shop, invoices, this.shop.taxParts ?? 0);
  }

  /** One odd cell is named, and costs only itself. */
  orElse<T>(nothing: T, read: () => T): T {
    try {
      return read();
    } catch (error) {
      if (!(error instanceof LineFault)) throw error;
      this.notes.push(error);
      return nothing;
    }
  }

  /** An invoice that comes to something else than its file says is named with both sums. */
  settled(invoice: OldInvoice): ReturnType<typeof settle> {
    const settled = settle(this.shop, invoice, this.habits);
    const { stated, totals } = settled;
    const sums = [totals.totalAmount, stated ?? 0].map((sum) => figure(sum, this.shop));
    if (stated !== undefined) this.notes.push(new LineFault('IMP-26', sums.join(' / ')));
    return settled;
  }

  private ownersWhere(condition: string, values: string[], most = MOST_ALIKE): StoredOwner[] {
    return this.owners.query(`shopId = ? AND ${condition} ORDER BY id LIMIT ${most}`, [this.id, ...values]);
  }

  private ownersCalled(first: string, last: string, most?: number): StoredOwner[] {
    return this.ownersWhere(`${NAME} = ? AND ${FIRST_NAME} = ?`, [fold(last), fold(first)], most);
  }

  private ownersAt(phone: string): StoredOwner[] {
    return ['phone', 'otherPhone'].flatMap((field) => this.ownersWhere(`${field} = ?`, [phone]));
  }

  /** Others may be called there, too. */
  reachedAt(phone: string): StoredOwner | undefined {
    return phone ? this.ownersWhere('phone = ?', [phone])[0] : undefined;
  }

  /** The customer that a line is about, if the shop has him. */
  customerLike(line: Person): StoredOwner | undefined {
    const { phone, otherPhone, email, nameFirst = '', nameLast, companyName = '' } = line;
    const among = [
      ...[phone, otherPhone].flatMap((number) => (number ? this.ownersAt(number) : [])),
      ...(email ? this.ownersWhere('email = ?', [email]) : []),
      // Without either only the name leads to him.
      ...this.ownersCalled(nameFirst, nameLast || companyName, phone || email ? MOST_ALIKE : MOST_NAMESAKES),
    ];
    // Its first name may have ended elsewhere.
    const name = personName(line);
    if (!among.length && name.split(' ').length > 2) among.push(...this.ownersNamed(name));
    const alike = among.filter((owner) => isSameCustomer({ ...owner, isMet: this.met.has(owner.id) }, line));
    return alike.find((owner) => livesAlike(owner, line)) ?? alike[0];
  }

  /** Whom a line names by phone number, by name, or by both, or by a number of the former program. */
  customer(phone: string, line: Values): StoredOwner {
    const name = nameOn(line);
    const numbered = line.customernumber ? this.written.withNumber(line.customernumber) : [];
    const own = numbered.length === 1 ? this.owners.get(numbered[0]) : undefined;
    if (own && (!name || isCalled(own, name))) return own;
    // In a family only one has the number for himself.
    const isReached = (owner: StoredOwner) =>
      name ? isCalled(owner, name) : owner.phone === phone || !realPhone(owner.phone);
    const reached = phone ? this.ownersAt(phone).filter(isReached) : [];
    const among = reached.length
      ? reached
      : this.ownersNamed(name).filter((owner) => !phone || !(realPhone(owner.phone) || owner.otherPhone));
    const exact = among.filter((owner) => isCalledExactly(owner, name));
    const found = new Map((exact.length ? exact : among).map((owner) => [owner.id, owner]));
    if (found.size > 1) throw new LineFault('IMP-22', [...found.values()].slice(0, 3).map(customerName).join('; '));
    const [owner] = found.values();
    if (!owner) throw new LineFault('IMP-06', name || line.customernumber);
    return owner;
  }

  /** Whom an invoice names, where its car has been sold since; nobody if that isn't clear. */
  formerOwnerId({ ownerId }: Vehicle, line: Values): number | null {
    const name = nameOn(line);
    const owner = this.owners.get(ownerId ?? PLACEHOLDER_OWNER_ID);
    if (!(name || line.customernumber) || !owner || (name && isCalled(owner, name))) return null;
    try {
      const customer = this.customer(this.cells.phones('customerphone', line.customerphone)[0] ?? '', line);
      return customer.id === owner.id ? null : customer.id;
    } catch (error) {
      if (!(error instanceof LineFault)) throw error;
    }
    if (!name) return null;
    // Who shares the last name is of the family, or written another way.
    if (isCalled({ nameLast: owner.nameLast }, name)) return null;
    this.notes.push(new LineFault('IMP-24', name));
    return PLACEHOLDER_OWNER_ID;
  }

  /** Wherever the first name ends: "Ana de la Cruz", "de la Cruz, Ana". */
  private ownersNamed(name: string): StoredOwner[] {
    if (!name) return [];
    const words = name.split(/\s+/).slice(0, MOST_NAMES);
    const ways = [...words, ''].map((_, place) => [words.slice(0, place).join(' '), words.slice(place).join(' ')]);
    const people = [...ways, partsOf(name)].flatMap((way) => this.ownersCalled(way[0], way[1]));
    const found = [...people, ...this.ownersWhere(`${COMPANY} = ?`, [fold(name)])];
    return found.length ? found : this.ownersWhere(`${OTHER_NAME} = ?`, [fold(name)]).filter((one) => one.companyName);
  }

  /** Cars that may be the one of a line, those with its VIN first. */
  carsLike(line: Pick<Vehicle, 'vin' | 'licensePlate'> & Partial<Vehicle>): OfShop<Vehicle>[] {
    const find = (condition: string, value: string) =>
      value
        ? this.vehicles.query(`shopId = ? AND ${condition} = ? ORDER BY id LIMIT ${MOST_ALIKE}`, [this.id, value])
        : [];
    const among = [...find('vin', line.vin.toUpperCase()), ...find(PLATE, plateKey(line.licensePlate))];
    const alike = among.filter(
      (car, place) => isSameCar(car, line) && among.findIndex(({ id }) => id === car.id) === place,
    );
    const byVin = alike.filter(({ vin }) => vin && line.vin);
    return byVin.length ? byVin.slice(0, 1) : alike;
  }
}

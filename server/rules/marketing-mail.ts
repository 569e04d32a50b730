import { isCalledOff } from '#model/appointment';
import type { Integration } from '#model/integration';
import type { CampaignType } from '#model/marketing';
import { isFinished, isQuote } from '#model/repair-status';
import type { Vehicle } from '#model/vehicle';
import { randomText } from '../frame/access.ts';
import { folded } from '../frame/conditions.ts';
import { Failure, invalid } from '../frame/failure.ts';
import { translator } from '../frame/labels.ts';
import { reachableAt } from '../frame/network.ts';
import type { Api, OfShop } from '../frame/resource.ts';
import { fold } from '../frame/texts.ts';
import { appointmentTable } from '../tables/appointment.ts';
import { importNoteTables } from '../tables/import-note.ts';
import { integrationTable } from '../tables/integration.ts';
import { loyaltyRuleTable } from '../tables/loyalty.ts';
import {
  campaignTable,
  lookedAfterTable,
  mailAccountTable,
  scheduleTable,
  type SentLetter,
  sentLetterTable,
  settledOccasionTable,
  type StoredCampaign,
  type StoredSchedule,
} from '../tables/marketing.ts';
import { BIRTHDAY, connectionTable, ownerTable } from '../tables/owner.ts';
import { IS_ORDINARY, repairTable, type StoredRepair } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { carNames, greetingOf } from './letters.ts';
import { Loyalty } from './loyalty.ts';
import { customerOf, repairsFor } from './owners.ts';
import {
  BIRTHDAY as BIRTHDAY_LETTER,
  isBirthday,
  isSupplied,
  lookNamed,
  nextTime,
  suppliedCampaigns,
  suppliedType,
} from './marketing.ts';
import { remove as removeRecord } from './removal.ts';
import { dayOf, later } from './report-periods.ts';
import { timeZoneAt, todayAt } from './shop-day.ts';
import { wordingIn } from './shop-texts.ts';
import { startOfDay } from './time-zones.ts';

const DAY = 86_400_000;
const NOON = DAY / 2;
/** A server that was off doesn't write about what is long over. */
const TOO_LATE = 7 * DAY;
/** In days. */
const REMINDER_AFTER = 182;
/** Whoever has no address by then has heard otherwise that the car is ready. */
const FETCHED_AFTER = DAY / 24;
/** It needn't be noted each time that the server still runs. */
const NOTED_EVERY = 600_000;
/** Letters of a campaign in one go: the shop works meanwhile. */
const AT_ONCE = 200;

const noAccount = () =>
  new Failure(409, 'MARKETING.ERROR', 'NO_ACCOUNT', 'Mailchimp is not connected. Connect it first.');
const sentByItself = () => invalid('This campaign goes to each customer by itself, when it is time for it.');
const turnedOff = () => invalid('Turn this campaign on first.');

type Customer = Parameters<Loyalty['give']>[0];
interface Letter {
  campaign: StoredCampaign;
  customer: Customer;
  occasion: string;
  /** The code of its text, where that isn't the campaign's own. */
  content?: string;
  /** Those that it is about. */
  cars?: Vehicle[];
  asksReview?: boolean;
  /** Given for the occasion. */
  points?: number;
}

/** Some share one. */
const addressOf = ({ email }: Customer) => email.trim().toLowerCase();

/** People pay when they fetch their car. */
const isFetched = ({ timeEnded, amountPaid, totalAmount }: StoredRepair) =>
  Date.now() - timeEnded! > FETCHED_AFTER || Number(amountPaid) >= totalAmount;

/** How the customers are found who get one. */
const ways = {
  WELCOME_EMAIL: 'welcome',
  REMINDERS_EMAIL: 'remind',
  AFTER_REPAIR_EMAIL: 'thank',
  PROMOTION_EMAIL: 'sendDated',
  APP_UPDATES_EMAIL: 'sendDated',
  NEWSLETTERS_EMAIL: 'sendDated',
  HOLIDAYS_EMAIL: 'sendDated',
} as const satisfies Record<CampaignType, string>;

/** The e-mail service's work for the shops that are linked to it. */
export class Mailing {
  private readonly store: Api['store'];
  private readonly outbox: Api['outbox'];
  private readonly loyalty: Loyalty;
  private readonly links;
  private readonly accounts;
  private readonly campaigns;
  private readonly schedules;
  private readonly letters;
  private readonly settled;
  private readonly lookedAfter;

  constructor({ store, secrets, outbox }: Pick<Api, 'store' | 'secrets' | 'outbox'>) {
    this.store = store;
    this.outbox = outbox;
    this.loyalty = new Loyalty({ store, secrets });
    this.links = store.open(integrationTable);
    this.accounts = store.open(mailAccountTable);
    this.campaigns = store.open(campaignTable);
    this.schedules = store.open(scheduleTable);
    this.letters = store.open(sentLetterTable);
    this.settled = store.open(settledOccasionTable);
    this.lookedAfter = store.open(lookedAfterTable);
  }

  linkOf(shopId: number) {
    return this.links.find({ shopId, service: 'ACCNT' }).find(({ packageName }) => packageName === 'CHIMP');
  }

  /** Where the service keeps what the shop has there. */
  accountOf(shopId: number) {
    const account = this.linkOf(shopId) && this.accounts.first({ shopId });
    if (!account) throw noAccount();
    return account;
  }

  /** The supplied campaigns that are missing, but for deleted ones; `force` also puts back how the others were supplied. */
  setUp(shopId: number, force = false): void {
    const stored = this.campaigns.find({ shopId });
    const account = this.accounts.first({ shopId });
    if (account && force) this.accounts.merge({ id: account.id, deletedTemplates: [] });
    const text = translator();
    const supplied = [
      ...suppliedCampaigns.map((campaign) => ({
        ...campaign,
        isHidden: false,
        subject: text(`LBL.CAMPAIGN_SUBJECT.${campaign.title}`, this.placesOf(shopId)),
      })),
      { ...BIRTHDAY_LETTER, isHidden: true },
    ];
    for (const { title, subject, template, isHidden, ...schedule } of supplied) {
      const known = stored.find((campaign) => campaign.title === title);
      const templateId = lookNamed(template).id;
      if (known && force) this.campaigns.merge({ id: known.id, subject, templateId });
      if (known || account?.deletedCampaigns?.includes(title)) continue;
      const { id: campaignId } = this.campaigns.insert({
        shopId,
        title,
        subject,
        templateId,
        isHidden,
        folderId: null,
        contentType: 'template',
        listName: 'ALL_CUSTOMERS',
        status: 'save',
        kvxStatus: 'INACTIVE',
        activeSince: null,
      });
      if (!('campaignType' in schedule)) continue;
      const { first, ...times } = schedule;
      const timeZone = timeZoneAt(this.store, shopId);
      const day = first?.(todayAt(this.store, shopId));
      const timeNext = day ? startOfDay(timeZone, day) + NOON : null;
      this.schedules.insert({ ...times, shopId, campaignId, timeNext });
    }
  }

  turn(campaign: StoredCampaign, isOn: boolean): void {
    const { id } = campaign;
    if ((campaign.kvxStatus === 'ACTIVE') === isOn) return;
    this.campaigns.merge({ id, kvxStatus: isOn ? 'ACTIVE' : 'INACTIVE', activeSince: isOn ? Date.now() : null });
  }

  delete({ id, shopId, title }: StoredCampaign): void {
    const account = this.accounts.first({ shopId });
    if (account && isSupplied(title)) {
      const deletedCampaigns = [...(account.deletedCampaigns ?? []), title];
      this.accounts.merge({ id: account.id, deletedCampaigns });
    }
    removeRecord(this.store, campaignTable, id);
  }

  /** To all customers now, beside the days on which it goes out anyway. */
  sendNow({ id: campaignId, shopId, title, kvxStatus, isHidden }: StoredCampaign): void {
    this.accountOf(shopId);
    const schedule = this.schedules.first({ campaignId });
    const campaignType = schedule?.campaignType ?? suppliedType(title) ?? 'PROMOTION_EMAIL';
    if (isHidden || ways[campaignType] !== 'sendDated') throw sentByItself();
    if (kvxStatus !== 'ACTIVE') throw turnedOff();
    const timeNext = Date.now();
    if (!schedule) {
      this.schedules.insert({ shopId, campaignId, campaignType, recurType: 'ONCE', recurPeriod: 'INSTANT', timeNext });
    } else if (!schedule.timeNext || schedule.timeNext > timeNext) {
      const timeFirst = schedule.timeFirst ?? schedule.timeNext;
      this.schedules.merge({ id: schedule.id, timeFirst, timeNext });
    }
  }

  /** Brings new accounts up to date, and sends what is due. */
  work(): void {
    this.forEachShop('UPDATING', (shopId, id) => {
      this.setUp(shopId);
      this.links.merge({ id, status: 'ACTIVE' });
    });
    this.lookAfter('LETTERS', (since) => this.forEachShop('ACTIVE', (shopId) => this.sendDue(shopId, since)));
  }

  /** `since`: nobody has looked after it from then on, as when the server was off over the weekend. */
  private lookAfter(kind: 'LETTERS' | 'BIRTHDAYS', work: (since: number) => void): void {
    const now = Date.now();
    const known = this.lookedAfter.first({ kind });
    work(Math.min(known?.time ?? now, now));
    if (!known) this.lookedAfter.insert({ kind, time: now });
    else if (Math.abs(now - known.time) > NOTED_EVERY) this.lookedAfter.merge({ id: known.id, time: now });
  }

  private forEachShop(status: Integration['status'], work: (shopId: number, linkId: number) => void): void {
    for (const { id, shopId } of this.links.find({ service: 'ACCNT', status })) this.guard(() => work(shopId, id));
  }

  /** What fails at one shop holds up none of the others. */
  private guard(work: () => void): void {
    try {
      this.store.transaction(work);
    } catch (error) {
      console.error(error);
    }
  }

  private sendDue(shopId: number, since: number): void {
    for (const schedule of this.schedules.find({ shopId })) {
      const campaign = this.campaigns.get(schedule.campaignId);
      if (campaign) this[ways[schedule.campaignType]](campaign, schedule, since);
    }
  }

  /** New customers, once they have brought a car: an imported list is none of them. */
  private welcome(campaign: StoredCampaign): void {
    for (const repair of this.repairsOf(campaign, 'timeStarted')) {
      const customer = isQuote(repair) ? undefined : customerOf(this.store, repair);
      const since = customer && this.store.open(connectionTable).first({ ownerId: customer.id })?.dateInit;
      if (!since || Date.parse(since) < campaign.activeSince! || this.isKnown(customer, repair)) continue;
      this.send({ campaign, customer, occasion: `customer ${customer.id}` });
    }
  }

  /** Some were customers before the shop moved to this program, or have another record with the same address. */
  private isKnown(customer: Customer, { id }: StoredRepair): boolean {
    const notes = this.store.open(importNoteTables.REPAIR_ITEM);
    if (repairsFor(this.store, customer.id).some((one) => one.isImported || notes.first({ recordId: one.id })))
      return true;
    const address = fold(customer.email).trim();
    const alike = address
      ? this.store.open(ownerTable).search([
          ['shopId = ?', customer.shopId],
          [`${folded('email')} = ?`, address],
        ])
      : [];
    const others = alike.filter((other) => other.id !== customer.id);
    return others.some((other) => repairsFor(this.store, other.id).some((one) => one.id < id && !isQuote(one)));
  }

  private thank(campaign: StoredCampaign, { recurType }: StoredSchedule): void {
    const isLater = recurType === 'RECUR';
    const finished = isLater ? this.finishedBefore(campaign, 1) : this.repairsOf(campaign, 'timeEnded');
    const due = finished.map((repair) => {
      // Those of the former program were fetched long ago, unless somebody has taken them up again.
      const isOurs = !repair.isImported || !!repair.firstEnded;
      const customer = isFinished(repair) && isOurs && customerOf(this.store, repair);
      if (!isLater && customer && !customer.email && isFetched(repair)) {
        this.settle({ shopId: campaign.shopId, campaignId: campaign.id, occasion: `repair ${repair.id}` });
      }
      return { repair, customer };
    });
    this.sendAbout(campaign, due, { content: isLater ? `${campaign.title}_LATER` : campaign.title, asksReview: true });
  }

  private remind(campaign: StoredCampaign): void {
    const due = this.finishedBefore(campaign, REMINDER_AFTER).map((repair) => {
      const others = this.store.open(repairTable).find({ vehicleId: repair.vehicleId });
      const isLast = others.every(
        ({ timeStarted, status }) => isQuote({ status }) || (timeStarted ?? 0) <= repair.timeEnded!,
      );
      const customer = isFinished(repair) && isLast && customerOf(this.store, repair);
      // Who has sold the car needs no reminder, and its buyer has had no service here.
      const isTheirs = customer && this.store.open(vehicleTable).get(repair.vehicleId)?.ownerId === customer.id;
      return { repair, customer: isTheirs && !this.isExpected(customer) && customer };
    });
    this.sendAbout(campaign, due);
  }

  /** Whoever has an appointment needn't call for one. Of several cars nobody knows which one it is for. */
  private isExpected({ id: ownerId, shopId }: Customer): boolean {
    if (this.store.open(vehicleTable).find({ ownerId }).length > 1) return false;
    const today = Date.parse(todayAt(this.store, shopId));
    const booked = this.store.open(appointmentTable).find({ ownerId });
    return booked.some((appointment) => appointment.timeEnd >= today && !isCalledOff(appointment));
  }

  /** Cars that were finished on one day fall due together, so many days later at noon. */
  private finishedBefore(campaign: StoredCampaign, days: number): StoredRepair[] {
    const timeZone = timeZoneAt(this.store, campaign.shopId);
    // From noon on, half a day later is tomorrow.
    const endOfDue = (time: number) => startOfDay(timeZone, later(dayOf(time + NOON, timeZone), { days: -days }));
    return this.repairsOf(campaign, 'timeEnded', endOfDue);
  }

  /** One letter an address, which names all its cars. */
  private sendAbout(
    campaign: StoredCampaign,
    due: { repair: StoredRepair; customer: Customer | false | undefined }[],
    more: Partial<Letter> = {},
  ): void {
    const { shopId, id: campaignId } = campaign;
    const letters = new Map<string, Letter & { cars: Vehicle[] }>();
    for (const { repair, customer } of due) {
      const occasion = `repair ${repair.id}`;
      if (!customer || !customer.email || this.isSettled(shopId, occasion, campaignId)) continue;
      const known = letters.get(addressOf(customer));
      const letter = known ?? { campaign, customer, occasion, cars: [], ...more };
      letter.cars.push(this.store.open(vehicleTable).get(repair.vehicleId)!);
      letters.set(addressOf(customer), letter);
      if (known) this.settle({ shopId, campaignId, occasion });
    }
    for (const letter of letters.values()) this.send(letter);
  }

  /** Repairs whose letter has become due since the campaign was turned on; `endOfDue` is when the last of them ended. */
  private repairsOf(
    { shopId, activeSince }: StoredCampaign,
    time: 'timeStarted' | 'timeEnded',
    endOfDue = (time: number) => time,
  ) {
    if (!activeSince) return [];
    const now = Date.now();
    const span = [Math.max(activeSince, now - TOO_LATE), now + 1].map(endOfDue);
    return this.store
      .open(repairTable)
      .query(`shopId = ? AND ${time} >= ? AND ${time} < ? AND ${IS_ORDINARY}`, [shopId, ...span]);
  }

  /** To all customers, on its day, or late when the server was off. */
  private sendDated(campaign: StoredCampaign, schedule: StoredSchedule, since: number): void {
    const { id, shopId, timeNext, lastOwnerId } = schedule;
    const now = Date.now();
    if (!timeNext || timeNext > now) return;
    const isBegun = !!lastOwnerId;
    const isDue = timeNext > now - DAY || isBegun || (timeNext > since && timeNext > now - TOO_LATE);
    const isSent = campaign.kvxStatus === 'ACTIVE' && isDue;
    const customers = isSent
      ? this.store
          .open(ownerTable)
          .query("shopId = ? AND id > ? AND email > '' ORDER BY id LIMIT ?", [shopId, lastOwnerId ?? 0, AT_ONCE])
      : [];
    for (const customer of customers) this.send({ campaign, customer, occasion: `${timeNext} ${addressOf(customer)}` });
    if (customers.length === AT_ONCE) this.schedules.merge({ id, lastOwnerId: customers.at(-1)!.id });
    else {
      const timeFirst = schedule.timeFirst ?? timeNext;
      this.schedules.merge({
        id,
        lastOwnerId: null,
        timeFirst,
        timeNext: nextTime(timeFirst, schedule, now, timeZoneAt(this.store, shopId)),
      });
    }
  }

  /** Each customer who has a birthday today gets the points for it, and a letter that says so, where one can be sent. */
  greet(): void {
    const rules = this.store.open(loyaltyRuleTable).find({ reason: 'HAPPY_BIRTHDAY', active: 'A' });
    this.lookAfter('BIRTHDAYS', (since) => {
      for (const { shopId } of rules) {
        const lastDay = dayOf(Math.max(since, Date.now() - TOO_LATE), timeZoneAt(this.store, shopId));
        const today = todayAt(this.store, shopId);
        // Those of the days on which the server was off, too.
        for (let day = today; day === today || day > lastDay; day = later(day, { days: -1 })) {
          this.guard(() => this.greetAt(shopId, day));
        }
      }
    });
  }

  private greetAt(shopId: number, today: string): void {
    const isLinked = this.links.find({ shopId, service: 'ACCNT', status: 'ACTIVE' }).length > 0;
    const campaign = this.campaigns.find({ shopId }).find(({ title }) => title === BIRTHDAY_LETTER.title);
    const people = this.store
      .prepare(
        // Larger than any number below: so only the index is read.
        `SELECT id, ${BIRTHDAY} AS birthday FROM owner WHERE shopId = ? AND ${BIRTHDAY} > -1e99 AND ${BIRTHDAY} <> ''
         AND (${BIRTHDAY} NOT LIKE '____-__-__%' OR substr(${BIRTHDAY}, 6, 5) IN (?, '02-29'))`,
      )
      .all(shopId, today.slice(5));
    for (const { id } of people.filter(({ birthday }) => isBirthday(birthday, today))) {
      const customer = this.store.open(ownerTable).get(Number(id))!;
      const occasion = `birthday ${today.slice(0, 4)} ${customer.id}`;
      if (this.isSettled(shopId, occasion)) continue;
      const points = this.loyalty.give(customer, 'HAPPY_BIRTHDAY', Number(today.slice(0, 4)))?.points;
      if (isLinked && campaign && customer.email) this.send({ campaign, customer, occasion, points });
      else this.settle({ shopId, campaignId: null, occasion });
    }
  }

  private settle(occasion: { shopId: number; campaignId: number | null; occasion: string }): void {
    if (!this.isSettled(occasion.shopId, occasion.occasion, occasion.campaignId ?? undefined)) {
      this.settled.insert(occasion);
    }
  }

  private isSettled(shopId: number, occasion: string, campaignId?: number): boolean {
    const known = [...this.letters.find({ shopId, occasion }), ...this.settled.find({ shopId, occasion })];
    return known.some((one) => !campaignId || one.campaignId === campaignId);
  }

  private send({
    campaign,
    customer,
    occasion,
    content = campaign.title,
    cars = [],
    asksReview,
    points,
  }: Letter): void {
    const { id: campaignId, shopId, title, templateId } = campaign;
    const own = isSupplied(title) ? undefined : campaign.subject;
    if (!customer.email || this.isSettled(shopId, occasion, campaignId)) return;
    const { text } = wordingIn(this.store, shopId, customer.language);
    const places = {
      ...this.placesOf(shopId),
      cars: carNames(cars, text),
      points: points ?? 0,
    };
    const isReviewed = asksReview && this.loyalty.mayReview(customer);
    const hasLoyalty = this.loyalty.rulesOf(shopId).some(({ active }) => active);
    const key = randomText(24);
    const letter: Omit<OfShop<SentLetter>, 'id'> = {
      shopId,
      campaignId,
      ownerId: customer.id,
      occasion,
      key,
      templateId,
      page: isReviewed ? 'review-page' : hasLoyalty ? 'marketing-public' : null,
      subject: own ?? text(`LBL.CAMPAIGN_SUBJECT.${title}`, places),
      text: [
        greetingOf(customer.nameFirst, text),
        own ?? text(`LBL.CAMPAIGN_TEXT.${content}`, places),
        isReviewed && text('LBL.CAMPAIGN_TEXT.REVIEW'),
        points && text('LBL.CAMPAIGN_TEXT.POINTS', places),
        places.shop,
      ]
        .filter(Boolean)
        .join('\n\n'),
      time: Date.now(),
      opened: null,
      clicked: null,
    };
    this.letters.insert(letter);
    const origin = this.accounts.first({ shopId })?.origin;
    this.outbox.send({
      mediaType: 'EMAIL',
      to: customer.email,
      subject: letter.subject,
      text: letter.text,
      attachments: [`${origin ? reachableAt(origin) : ''}/letter/${key}`],
    });
  }

  private placesOf(shopId: number) {
    return { shop: this.store.open(shopTable).get(shopId)!.companyName };
  }
}

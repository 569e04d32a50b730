import { type Campaign, campaignTypes, type EmarketSchedule } from '#model/marketing';
import { AppSection } from '#model/worker';
import { type Fields, number, oneOf, optionalText, text } from '../frame/fields.ts';
import type { Stored } from '../frame/hidden.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';

/** The shop's account at the e-mail service, as the service knows it. */
interface MailAccount extends HasId {
  /** Opens the service's sign-in page, as long as it holds. */
  key: string;
  until: number;
  /** Given for the shop's consent; whoever brings it back completes the link. */
  code: string | null;
  username: string;
  /** Of this server, for the links in letters. */
  origin: string;
  /** A confirmed address. */
  sender: string | null;
  /** Titles of supplied campaigns that the shop doesn't want back. */
  deletedCampaigns?: string[];
  /** Ids of templates that it has taken off its list. */
  deletedTemplates?: string[];
}
export const mailAccountTable = table<OfShop<MailAccount>>('mail_account', ['shopId', 'key', 'code']);

export type StoredCampaign = Stored<
  OfShop<Omit<Campaign, 'replyTo'>>,
  {
    /** Not in the shop's list: something else sends it. */
    isHidden: boolean;
    /** When it was turned on: nobody gets letters about what was before. */
    activeSince: number | null;
  }
>;
export const campaignTable = table<StoredCampaign>('campaign', ['shopId'], {
  bin: { kind: 'campaign', fields: ['subject'], section: AppSection.CONFIGURATIONS },
  hidden: { isHidden: true, activeSince: true },
});
export const campaignFields: Fields<Pick<Campaign, 'title' | 'subject' | 'folderId' | 'contentType' | 'listName'>> = {
  title: text,
  subject: text,
  folderId: optionalText,
  contentType: optionalText,
  listName: text,
};

export type StoredSchedule = Stored<
  OfShop<Omit<EmarketSchedule, 'timeNext'>> & { timeNext: number | null },
  {
    /** Since when it is repeated: what began on a 31st comes on the last day of shorter months, and again on a 31st. */
    timeFirst?: number | null;
    /** The last customer who got the letters that are going out. */
    lastOwnerId?: number | null;
  }
>;
export const scheduleTable = table<StoredSchedule>('campaign_schedule', ['shopId', 'campaignId'], {
  parent: ['campaignId', campaignTable],
  hidden: { timeFirst: true, lastOwnerId: true },
});
export const scheduleFields: Fields<Pick<StoredSchedule, 'recurType' | 'recurPeriod' | 'timeNext'>> = {
  recurType: oneOf(['ONCE', 'RECUR'], 'ONCE'),
  recurPeriod: oneOf(['INSTANT', 'DAY', 'WEEK', 'MONTH', 'YEAR'], 'INSTANT'),
  timeNext: {
    empty: null,
    read: (value, name) => number.read(typeof value === 'string' ? Date.parse(value) : value, name),
  },
};

export const newScheduleFields: Fields<Pick<StoredSchedule, 'campaignType' | keyof typeof scheduleFields>> = {
  ...scheduleFields,
  campaignType: oneOf(campaignTypes, 'PROMOTION_EMAIL'),
};

/** A letter that has left. */
export interface SentLetter extends HasId {
  campaignId: number;
  ownerId: number;
  /** What it was for: nobody gets two letters for the same. */
  occasion: string;
  /** Opens it in a browser. */
  key: string;
  subject: string;
  text: string;
  templateId: string | null;
  /** Where its button leads, if it has one. */
  page: 'marketing-public' | 'review-page' | null;
  time: number;
  opened: number | null;
  clicked: number | null;
}
export const sentLetterTable = table<OfShop<SentLetter>>('sent_letter', ['shopId', 'campaignId', 'key'], {
  lists: [['shopId', 'occasion']],
});

/** What else a customer got something for, without a letter of its own: the other cars of one, or only the points. */
export const settledOccasionTable = table<OfShop<{ campaignId: number | null; occasion: string } & HasId>>(
  'settled_occasion',
  ['shopId', 'occasion'],
);

/** When letters were last looked after: what fell due since is late, not over. */
export const lookedAfterTable = table<{ kind: 'LETTERS' | 'BIRTHDAYS'; time: number } & HasId>('mail_looked_after');

interface StoredDomain extends HasId {
  domain: string;
  verificationEmail: string;
  verified: boolean;
  /** Encrypted: it makes the address the shop's. */
  code: string;
  until: number;
}
export const senderDomainTable = table<OfShop<StoredDomain>>('sender_domain', ['shopId']);

export type CampaignStatus = 'ACTIVE' | 'INACTIVE';

export const campaignTypes = [
  'WELCOME_EMAIL',
  'REMINDERS_EMAIL',
  'AFTER_REPAIR_EMAIL',
  'PROMOTION_EMAIL',
  'APP_UPDATES_EMAIL',
  'NEWSLETTERS_EMAIL',
  'HOLIDAYS_EMAIL',
] as const;
export type CampaignType = (typeof campaignTypes)[number];

export type RecurType = 'ONCE' | 'RECUR';
export type RecurPeriod = 'INSTANT' | 'DAY' | 'WEEK' | 'MONTH' | 'YEAR';

/** An e-mail that goes to many customers, kept at the e-mail service. */
export interface Campaign {
  id: number;
  templateId: EmailTemplate['id'] | null;
  folderId: string | null;
  /** Those that come with Korvex have "KVX" in it. */
  title: string;
  subject: string;
  contentType: string | null;
  /** Who gets it: a code below LBL.MAILCHIMP. */
  listName: string;
  /** The service's own. */
  status: string | null;
  kvxStatus: CampaignStatus | null;
  /** The sender. */
  replyTo: string | null;
}

export interface EmailTemplate {
  id: string;
  /** As of campaigns. */
  name: string;
  /** Address of a small picture. */
  thumbnail: string | null;
}

/** When a campaign is sent. */
export interface EmarketSchedule {
  id: number;
  campaignId: number;
  campaignType: CampaignType;
  recurType: RecurType;
  recurPeriod: RecurPeriod;
  /** In milliseconds; the client sends it back as an ISO date. */
  timeNext: number | string | null;
}

export const analyticsPeriods = ['DAY', 'WEEK', 'MONTH', 'YEAR', 'TOTAL'] as const;
export type AnalyticsPeriod = (typeof analyticsPeriods)[number];

/** What became of the e-mails of a period; the increases are percents of the period before. */
export interface CampaignAnalytics {
  sentNumber: number;
  sentIncrease: number;
  openedNumber: number;
  openedIncrease: number;
  clickedNumber: number;
  clickedIncrease: number;
}

/** The domain of a sender's address, which must be the shop's own. */
export interface SenderDomain {
  domain: string | undefined;
  verified: boolean;
  /** Gets the code. */
  verificationEmail: string;
  verificationSent?: boolean;
}

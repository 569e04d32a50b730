import { signal } from '@angular/core';
import type { Campaign, EmailTemplate, EmarketSchedule } from '#model/marketing';

export const TEMPLATES_IN_ROW = 6;
/** Marks what comes with Korvex. */
const SUPPLIED = 'KVX';
const DATED = ['PROMOTION_EMAIL', 'APP_UPDATES_EMAIL', 'NEWSLETTERS_EMAIL', 'HOLIDAYS_EMAIL'];

export type CardSchedule = Omit<EmarketSchedule, 'timeNext'> & { timeNext: Date | null };

/** The shop's own templates fit every campaign, the others the one that they are named after. */
export const templatesFor = (templates: EmailTemplate[], label: string): EmailTemplate[] =>
  templates.filter(({ name }) => !name.includes(SUPPLIED) || name.includes(label));

/** As many whole rows as it takes to see the chosen one. */
export function shortLength(templates: EmailTemplate[], templateId: Campaign['templateId']): number {
  const place = Math.max(
    0,
    templates.findIndex(({ id }) => id === templateId),
  );
  return (Math.floor(place / TEMPLATES_IN_ROW) + 1) * TEMPLATES_IN_ROW;
}

/** A campaign as it stands in the list. */
export class CampaignCard {
  readonly data;
  readonly schedule;
  /** It goes to everybody on one day. */
  readonly isDated: boolean;
  readonly isCollapsed = signal(true);
  readonly showAllTemplates = signal(false);
  /** One change at a time: two at once could pass each other on their way. */
  readonly isSaving = signal(false);
  /** Once the latest change is stored or taken back. */
  saved: Promise<unknown> = Promise.resolve();
  readonly createdByUser: boolean;
  readonly templates: EmailTemplate[];

  constructor(campaign: Campaign, templates: EmailTemplate[], schedules: EmarketSchedule[]) {
    this.data = signal(campaign);
    this.createdByUser = !campaign.title.includes(SUPPLIED);
    this.templates = templates;
    const schedule = schedules.find(({ campaignId }) => Number(campaignId) === campaign.id);
    const timeNext = schedule?.timeNext ? new Date(schedule.timeNext) : null;
    this.schedule = signal<CardSchedule | null>(schedule ? { ...schedule, timeNext } : null);
    this.isDated = DATED.includes(schedule?.campaignType ?? '');
  }
}

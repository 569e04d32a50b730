import { analyticsPeriods, type Campaign, campaignTypes, type EmailTemplate } from '#model/marketing';
import { fullAddress } from '../documents/frame/links.ts';
import { oneOf } from '../frame/fields.ts';
import { notFound } from '../frame/failure.ts';
import type { Resource } from '../frame/resource.ts';
import { CREATE_SETTINGS, READ_CUSTOMERS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { analyticsOf } from '../rules/marketing-figures.ts';
import { Mailing } from '../rules/marketing-mail.ts';
import { emailLooks, lookOf, pictureOf } from '../rules/marketing.ts';
import {
  campaignFields,
  campaignTable,
  mailAccountTable,
  scheduleFields,
  scheduleTable,
  type StoredCampaign,
} from '../tables/marketing.ts';

const PICTURES = '/mail-service/template/';
const status = oneOf(['ACTIVE', 'INACTIVE'], 'INACTIVE');
const period = oneOf(analyticsPeriods, 'DAY');
const campaignType = oneOf(campaignTypes, 'WELCOME_EMAIL');

/** E-mails to many customers: the shop chooses, the e-mail service sends. */
const resource: Resource = ({ get, post, put, page, store, secrets, outbox }) => {
  const mailing = new Mailing({ store, secrets, outbox });
  const campaigns = store.open(campaignTable);

  const shown = (campaign: StoredCampaign): Campaign => ({
    ...campaign,
    replyTo: store.open(mailAccountTable).first({ shopId: campaign.shopId })?.sender ?? null,
  });

  get('/mailchimp/campaigns', READ_CUSTOMERS, ({ shopId, query }) =>
    campaigns
      .find({ shopId })
      .filter(({ isHidden }) => isHidden === (query.hidden === 'true'))
      .map(shown),
  );

  post('/mailchimp/campaigns', CREATE_SETTINGS, (call) =>
    shown(
      campaigns.insert({
        ...call.record(campaignFields),
        shopId: call.shopId,
        templateId: null,
        status: 'save',
        kvxStatus: 'INACTIVE',
        isHidden: false,
        activeSince: null,
      }),
    ),
  );

  put('/mailchimp/campaigns', UPDATE_SETTINGS, (call) => {
    const former = call.own(campaignTable, call.body<Partial<Campaign>>().id);
    return shown(campaigns.merge({ ...call.changes(campaignFields, former), id: former.id }));
  });

  post('/mailchimp/campaigns/switchAll', UPDATE_SETTINGS, (call) => {
    const isOn = status.read(call.body<Partial<Campaign>>().kvxStatus, 'kvxStatus') === 'ACTIVE';
    const listed = campaigns.find({ shopId: call.shopId }).filter(({ isHidden }) => !isHidden);
    for (const campaign of listed) mailing.turn(campaign, isOn);
    return true;
  });

  post('/mailchimp/campaigns/:id/switch', UPDATE_SETTINGS, (call) => {
    const campaign = call.own(campaignTable, call.id());
    mailing.turn(campaign, campaign.kvxStatus !== 'ACTIVE');
    return shown(campaigns.get(campaign.id)!);
  });

  post('/mailchimp/campaigns/:id/content/:templateId', UPDATE_SETTINGS, (call) => {
    const { id } = call.own(campaignTable, call.id());
    const template = lookOf(call.params.templateId);
    if (!template) throw notFound();
    campaigns.merge({ id, templateId: template.id });
    return true;
  });

  get('/mailchimp/templates', 'ANY_WORKER', ({ reply: { request } }) =>
    emailLooks.map(({ id, name }): EmailTemplate => ({
      id,
      name,
      thumbnail: fullAddress(request, `${PICTURES}${id}`),
    })),
  );

  page(`${PICTURES}:id`, (request, reply) => {
    const look = lookOf((request.params as { id: string }).id);
    if (!look) throw notFound();
    return reply.header('cache-control', 'public, max-age=86400').type('image/svg+xml').send(pictureOf(look));
  });

  get('/emarket/schedules', READ_CUSTOMERS, ({ shopId }) => store.open(scheduleTable).find({ shopId }));

  put('/emarket/schedules', UPDATE_SETTINGS, (call) => {
    const former = call.own(scheduleTable, call.body<{ id?: number }>().id);
    const changes = call.changes(scheduleFields, former);
    const isNew = Object.entries(changes).some(([name, value]) => value !== former[name as keyof typeof changes]);
    return store.open(scheduleTable).merge({ ...changes, ...(isNew ? { timeFirst: null } : {}), id: former.id });
  });

  get('/emarket/specialAnalytics', READ_CUSTOMERS, ({ shopId, query }) =>
    analyticsOf(store, {
      shopId,
      campaignType: campaignType.read(query.campaignType, 'campaignType'),
      period: period.read(query.period, 'period'),
    }),
  );
};
export default resource;

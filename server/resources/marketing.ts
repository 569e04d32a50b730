/*
 * Registers the routes through which a shop manages its e-mail campaigns, the templates they use,
 * their schedules and the figures on them. The handlers share one store and one Mailing: plain
 * field changes go to the tables directly, while switching, sending and deleting a campaign go
 * through Mailing. Routes that change a campaign or schedule by id first fetch it with call.own
 * and then use the stored row's id. Deleted templates are kept as a list of ids on the shop's mail
 * account, and each template lookup takes that list into account.
 */
import { analyticsPeriods, type Campaign, campaignTypes, type EmailTemplate } from '#model/marketing';
import { fullAddress } from '../documents/frame/links.ts';
import { oneOf } from '../frame/fields.ts';
import { notFound } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { CREATE_SETTINGS, DELETE_SETTINGS, READ_CUSTOMERS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { analyticsOf } from '../rules/marketing-figures.ts';
import { Mailing } from '../rules/marketing-mail.ts';
import { emailLooks, lookOf, pictureOf, suppliedType } from '../rules/marketing.ts';
import {
  campaignFields,
  campaignTable,
  mailAccountTable,
  newScheduleFields,
  scheduleFields,
  scheduleTable,
  type StoredCampaign,
  type StoredSchedule,
} from '../tables/marketing.ts';

/**
 * Both the thumbnail addresses in templatesFor and the page route that serves them are built from
 * this, so the two can't drift apart.
 */
const PICTURES = '/mail-service/template/';
const status = oneOf(['ACTIVE', 'INACTIVE'], 'INACTIVE');
const period = oneOf(analyticsPeriods, 'DAY');
const campaignType = oneOf(campaignTypes, 'WELCOME_EMAIL');

/** E-mails to many customers: the shop chooses, the e-mail service sends. */
const resource: Resource = ({ get, post, put, delete: remove, page, store, secrets, outbox }) => {
  const mailing = new Mailing({ store, secrets, outbox });
  const campaigns = store.open(campaignTable);
  const schedules = store.open(scheduleTable);

  // The reply address isn't taken from the campaign but read from the shop's mail account each
  // time, so a new sender shows at once in all its campaigns. It is null while there is no account
  // or sender.
  const shown = (campaign: StoredCampaign): Campaign => ({
    ...campaign,
    replyTo: store.open(mailAccountTable).first({ shopId: campaign.shopId })?.sender ?? null,
  });

  // Gives either hidden campaigns or the others, never both: hidden=true selects the hidden ones,
  // and a missing or different value selects the rest.
  get('/mailchimp/campaigns', READ_CUSTOMERS, ({ shopId, query }) =>
    campaigns
      .find({ shopId })
      .filter(({ isHidden }) => isHidden === (query.hidden === 'true'))
      .map(shown),
  );

  get('/mailchimp/campaigns/:id', READ_CUSTOMERS, (call) => shown(call.own(campaignTable, call.id())));

  // The fixed values come after the record's fields and so win over them: a new campaign starts
  // switched off, visible and without a template.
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
    // The id stands last so that nothing among the changes can direct the merge to another row.
    return shown(campaigns.merge({ ...call.changes(campaignFields, former), id: former.id }));
  });

  remove('/mailchimp/campaigns/:id', DELETE_SETTINGS, (call) => {
    mailing.delete(call.own(campaignTable, call.id()));
    return true;
  });

  post('/mailchimp/campaigns/switchAll', UPDATE_SETTINGS, (call) => {
    const isOn = status.read(call.body<Partial<Campaign>>().kvxStatus, 'kvxStatus') === 'ACTIVE';
    // Hidden campaigns keep their state. Those already in the wanted state are still passed to
    // turn.
    const listed = campaigns.find({ shopId: call.shopId }).filter(({ isHidden }) => !isHidden);
    for (const campaign of listed) mailing.turn(campaign, isOn);
    return true;
  });

  post('/mailchimp/campaigns/:id/switch', UPDATE_SETTINGS, (call) => {
    const campaign = call.own(campaignTable, call.id());
    // A toggle, not a setting: sending the same request twice brings the campaign back to where it
    // was.
    mailing.turn(campaign, campaign.kvxStatus !== 'ACTIVE');
    // Read again because the campaign fetched above dates from before the switch.
    return shown(campaigns.get(campaign.id)!);
  });

  post('/mailchimp/campaigns/:id/send', UPDATE_SETTINGS, (call) => {
    mailing.sendNow(call.own(campaignTable, call.id()));
    return true;
  });

  post('/mailchimp/campaigns/:id/content/:templateId', UPDATE_SETTINGS, (call) => {
    const { id } = call.own(campaignTable, call.id());
    // The template id is passed explicitly since :id is the campaign here. An unknown or deleted
    // template throws before the merge, leaving the campaign as it was.
    campaigns.merge({ id, templateId: templateOf(call, call.params.templateId).id });
    return true;
  });

  function templatesFor({ shopId, reply: { request } }: Call): EmailTemplate[] {
    const deleted = store.open(mailAccountTable).first({ shopId })?.deletedTemplates ?? [];
    return emailLooks
      .filter(({ id }) => !deleted.includes(id))
      .map(({ id, name }) => ({ id, name, thumbnail: fullAddress(request, `${PICTURES}${id}`) }));
  }

  function templateOf(call: Call, id = call.params.id): EmailTemplate {
    const template = templatesFor(call).find((one) => one.id === id);
    if (!template) throw notFound();
    return template;
  }

  get('/mailchimp/templates', 'ANY_WORKER', templatesFor);
  get('/mailchimp/templates/:id', 'ANY_WORKER', (call) => templateOf(call));

  /** Campaigns that have it keep how they look. */
  remove('/mailchimp/templates/:id', DELETE_SETTINGS, (call) => {
    // The new list is worked out before the merge, and templateOf finds only templates not yet
    // deleted. A second delete of the same one therefore ends in notFound and adds no duplicate
    // id.
    const { id, deletedTemplates = [] } = mailing.accountOf(call.shopId);
    store.open(mailAccountTable).merge({ id, deletedTemplates: [...deletedTemplates, templateOf(call).id] });
    return true;
  });

  page(`${PICTURES}:id`, (request, reply) => {
    // Looks among all looks, not just those the shop still has, so the picture of a deleted
    // template keeps loading. Browsers may keep it for 86400 seconds, one day.
    const look = lookOf((request.params as { id: string }).id);
    if (!look) throw notFound();
    return reply.header('cache-control', 'public, max-age=86400').type('image/svg+xml').send(pictureOf(look));
  });

  get('/emarket/schedules', READ_CUSTOMERS, ({ shopId }) => schedules.find({ shopId }));

  get('/emarket/schedules/:id', READ_CUSTOMERS, (call) => call.own(scheduleTable, call.id()));

  function changeSchedule(call: Call, former: StoredSchedule): StoredSchedule {
    const changes = call.changes(scheduleFields, former);
    // One differing value is enough to set timeFirst back to null; saving the same values again
    // leaves it alone. The comparison is strict, so an object or array counts as different unless
    // it is the same instance.
    const isNew = Object.entries(changes).some(([name, value]) => value !== former[name as keyof typeof changes]);
    return schedules.merge({ ...changes, ...(isNew ? { timeFirst: null } : {}), id: former.id });
  }

  put('/emarket/schedules', UPDATE_SETTINGS, (call) =>
    changeSchedule(call, call.own(scheduleTable, call.body<{ id?: number }>().id)),
  );
  put('/emarket/schedules/:id', UPDATE_SETTINGS, (call) => changeSchedule(call, call.own(scheduleTable, call.id())));

  /** A campaign has one. */
  post('/emarket/schedules', UPDATE_SETTINGS, (call) => {
    const { id: campaignId, title } = call.own(campaignTable, call.body<{ campaignId?: number }>().campaignId);
    const former = schedules.first({ campaignId });
    // A second post for the same campaign changes its schedule instead of adding another, which
    // keeps it at one.
    if (former) return changeSchedule(call, former);
    const schedule = call.record(newScheduleFields);
    // A type derived from the campaign's title goes before the one sent, which counts only if
    // suppliedType finds none.
    const campaignType = suppliedType(title) ?? schedule.campaignType;
    return schedules.insert({ ...schedule, campaignType, campaignId, shopId: call.shopId });
  });

  remove('/emarket/schedules/:id', DELETE_SETTINGS, (call) => {
    schedules.remove(call.own(scheduleTable, call.id()).id);
    return true;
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

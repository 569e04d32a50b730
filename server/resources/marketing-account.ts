import { randomInt } from 'node:crypto';
import type { FastifyRequest } from 'fastify';
import type { SenderDomain } from '#model/marketing';
import { fullAddress } from '../documents/frame/links.ts';
import { randomText } from '../frame/access.ts';
import { every } from '../frame/background.ts';
import { Failure, notFound } from '../frame/failure.ts';
import { escapeHtml, formText, sendPage } from '../frame/html.ts';
import { Limit } from '../frame/limit.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { DELETE_SETTINGS, READ_CUSTOMERS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { isSameSecret } from '../frame/secrets.ts';
import { Mailing } from '../rules/marketing-mail.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { integrationTable } from '../tables/integration.ts';
import { mailAccountTable, senderDomainTable } from '../tables/marketing.ts';
import { shopTable } from '../tables/shop.ts';

const HOUR = 3_600_000;
const SERVICE = '/mail-service/account/';
const WORK_EVERY = 5000;
const GREET_EVERY = 60_000;

const linkExpired = () =>
  new Failure(400, 'MARKETING.ERROR', 'LINK_EXPIRED', 'Mailchimp was not connected. Close this window and try again.');
const wrongEmail = () => new Failure(400, 'EMAIL.ERROR', 'WRONG_EMAIL', 'This is no e-mail address.');
const wrongCode = () => new Failure(400, 'MARKETING.ERROR', 'WRONG_CODE', 'This is not the code that we sent.');

/** The shop's account at the e-mail service, and the address that its e-mails come from. */
const resource: Resource = ({ get, getAndChange, post, delete: remove, page, form, store, secrets, outbox }) => {
  const mailing = new Mailing({ store, secrets, outbox });
  const accounts = store.open(mailAccountTable);
  const links = store.open(integrationTable);
  const domains = store.open(senderDomainTable);
  const wrongCodes = new Limit(10);

  every(WORK_EVERY, store, () => mailing.work());
  every(GREET_EVERY, store, () => mailing.greet());

  getAndChange('/mailchimp/login', UPDATE_SETTINGS, ({ shopId, reply: { request } }) => {
    const former = accounts.first({ shopId });
    const attempt = { key: randomText(32), until: Date.now() + HOUR, code: null, origin: fullAddress(request, '') };
    if (former) accounts.merge({ id: former.id, ...attempt });
    else accounts.insert({ ...attempt, shopId, username: '', sender: null });
    return fullAddress(request, SERVICE + attempt.key);
  });

  /** Open to everybody: the service sends the shop back with the code, to a window that has not signed in. */
  getAndChange('/mailchimp/auth', 'ANYBODY', ({ query: { code } }) => {
    const account = code && accounts.first({ code });
    if (!account || account.until < Date.now()) throw linkExpired();
    const { shopId, username } = account;
    const known = mailing.linkOf(shopId);
    const link = { status: 'UPDATING', username, accountId: null, metaData: '{}', serviceUrl: null } as const;
    if (known) links.merge({ id: known.id, ...link });
    else links.insert({ ...link, shopId, service: 'ACCNT', packageName: 'CHIMP' });
    return true;
  });

  post('/mailchimp/updateAccount', UPDATE_SETTINGS, ({ shopId, query }) => {
    mailing.accountOf(shopId);
    mailing.setUp(shopId, query.force === 'true');
    return true;
  });

  // The sender's address

  const shown = ({ domain, verificationEmail, verified }: Omit<SenderDomain, 'verificationSent'>): SenderDomain => ({
    domain,
    verificationEmail,
    verified,
    verificationSent: true,
  });

  post('/mailchimp/domains', UPDATE_SETTINGS, (call): SenderDomain => {
    const { shopId } = call;
    const verificationEmail = String(call.body<Partial<SenderDomain>>().verificationEmail ?? '').trim();
    const [, domain] = /^[^\s@]+@([^\s@]+\.[^\s@]+)$/.exec(verificationEmail) ?? [];
    if (!domain) throw wrongEmail();
    mailing.accountOf(shopId);
    const former = domains.first({ shopId, domain });
    const isValid = former?.verificationEmail === verificationEmail && former.until > Date.now();
    // The first letter may still arrive.
    const code = (isValid && secrets.decrypt(former.code)) || String(randomInt(100_000, 1_000_000));
    const asked = { verificationEmail, verified: false, code: secrets.encrypt(code), until: Date.now() + HOUR };
    if (former) domains.merge({ id: former.id, ...asked });
    else domains.insert({ ...asked, shopId, domain });
    const { companyName } = store.open(shopTable).get(shopId)!;
    outbox.send({
      mediaType: 'EMAIL',
      to: verificationEmail,
      subject: `${code} is your confirmation code`,
      text: `Enter ${code} in Korvex, and ${companyName} can send its e-mails from this address.`,
    });
    return shown({ domain, verificationEmail, verified: false });
  });

  post('/mailchimp/domains/verify', UPDATE_SETTINGS, ({ shopId, query }): SenderDomain => {
    const who = String(shopId);
    const asked = domains.first({ shopId, domain: query.domainName });
    const code = asked && asked.until > Date.now() && secrets.decrypt(asked.code);
    if (!code || wrongCodes.isReached(who) || !isSameSecret(query.code?.trim(), code)) {
      wrongCodes.count(who);
      throw wrongCode();
    }
    const confirmed = domains.merge({ id: asked.id, verified: true });
    const { verificationEmail } = confirmed;
    accounts.merge({ id: mailing.accountOf(shopId).id, sender: verificationEmail });
    const configs = new ShopConfigs({ store, secrets });
    configs.set(shopId, 'EMARKET', 'EMAIL', verificationEmail);
    configs.set(shopId, 'EMARKET', 'IS_VERIFIED_EMAIL', 'true');
    return shown(confirmed);
  });

  get('/mailchimp/domains', READ_CUSTOMERS, ({ shopId }) => domains.find({ shopId }).map(shown));

  function domainOf({ shopId, params: { domain } }: Call) {
    const found = domains.first({ shopId, domain });
    if (!found) throw notFound();
    return found;
  }

  get('/mailchimp/domains/:domain', READ_CUSTOMERS, (call) => shown(domainOf(call)));

  remove('/mailchimp/domains/:domain', DELETE_SETTINGS, (call) => {
    const { id, shopId, domain } = domainOf(call);
    domains.remove(id);
    const account = accounts.first({ shopId });
    if (!account?.sender?.endsWith(`@${domain}`)) return true;
    accounts.merge({ id: account.id, sender: null });
    new ShopConfigs({ store, secrets }).set(shopId, 'EMARKET', 'IS_VERIFIED_EMAIL', 'false');
    return true;
  });

  // The service itself, which asks for the shop's consent

  const accountOf = (request: FastifyRequest) => {
    const account = accounts.first({ key: (request.params as { key: string }).key });
    if (!account || account.until < Date.now()) throw notFound();
    return account;
  };

  page(`${SERVICE}:key`, (request, reply) => {
    const { shopId, username } = accountOf(request);
    const name = escapeHtml(store.open(shopTable).get(shopId)!.companyName);
    return sendPage(
      reply,
      'Mailchimp',
      `<p>May Korvex send e-mails for ${name}?</p>
<form method="post" enctype="text/plain">
  <p><label>Your user name here<br><input name="account" value="${escapeHtml(username)}" required maxlength="80" autofocus></label></p>
  <button>Allow</button>
</form>
<form method="post" enctype="text/plain"><p><button name="refused" value="yes">No, thank you</button></p></form>`,
    );
  });

  form(`${SERVICE}:key`, (request, reply) => {
    const { id } = accountOf(request);
    const username = formText(request.body, 'account').slice(0, 80);
    if (!username) return sendPage(reply, 'Mailchimp', '<p>Nothing was connected. You can close this window.</p>');
    const code = randomText(32);
    accounts.merge({ id, username, code });
    return reply.redirect(`/#/success/mailchimp?code=${code}`, 303);
  });
};
export default resource;

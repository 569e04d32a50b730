import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { HttpService } from '#core/http/http.service';
import { ToastService } from '#core/toast/toast.service';
import type { Campaign, EmailTemplate, EmarketSchedule } from '#model/marketing';
import { shortLength, templatesFor } from './campaign-card';
import { MarketingDirectEmailComponent } from './marketing-direct-email.component';

const templates = ['KVX Welcome', 'KVX Reminder', 'a', 'b', 'c', 'd', 'e', 'f'].map((name, place): EmailTemplate => ({
  id: String(place + 1),
  name,
  thumbnail: null,
}));

it('offers the own templates for every campaign, the others for theirs', () => {
  const names = templatesFor(templates, 'Reminder').map(({ name }) => name);
  expect(names).toEqual(['KVX Reminder', 'a', 'b', 'c', 'd', 'e', 'f']);
});

it.each([
  [null, 6],
  ['gone', 6],
  ['6', 6],
  ['7', 12],
])('with template %s chosen the first %i are shown', (templateId, length) => {
  expect(shortLength(templates, templateId)).toBe(length);
});

const campaign = { id: 5, title: 'KVX_WELCOME', subject: '', listName: 'ALL', kvxStatus: 'ACTIVE', templateId: '1' };
const refusal = { status: 'ERROR', type: '', code: '', message: 'Not now' };
let status = 'ACTIVE';
const answers: Record<string, () => unknown> = {
  '/shop/7/integration/ACCNT/CHIMP': () => ({ status, username: 'northside', metaData: '{}' }),
  '/mailchimp/campaigns': () => [campaign as Campaign],
  '/mailchimp/templates': () => templates,
  '/emarket/schedules': () => [] as EmarketSchedule[],
};
const http = {
  get: vi.fn(async (path: string) => answers[path]?.() ?? []),
  post: vi.fn<(path: string) => Promise<unknown>>(async () => null),
};
const switches = () => http.post.mock.calls.filter(([path]) => path.endsWith('/switch')).length;
const asked = () => http.get.mock.calls.filter(([path]) => path.includes('integration')).length;

beforeEach(() => {
  vi.clearAllMocks();
  localStorage.clear();
  localStorage.setItem('shopId', '7');
  localStorage.setItem('language', 'EN');
  localStorage.setItem('languageEN', JSON.stringify({ LBL: { MARKETING_NOTICE: { SYNC_TAKES_LONG: 'Still at it' } } }));
  TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: http }] });
});

/** The switch for all campaigns, and the one of the only one. */
const switchesOf = ({ nativeElement }: ComponentFixture<unknown>) =>
  vi.waitUntil(() => {
    const switches = [...(nativeElement as Element).querySelectorAll<HTMLInputElement>('[role=switch]')];
    return switches.length === 2 && switches.every(({ disabled }) => !disabled) && switches;
  });

it('takes a refused switch back, and sends nothing twice', async () => {
  status = 'ACTIVE';
  const told = vi.spyOn(TestBed.inject(ToastService), 'errorPopupApi');
  const fixture = TestBed.createComponent(MarketingDirectEmailComponent);
  const [all, one] = await switchesOf(fixture);
  let refuse!: (error: unknown) => void;
  http.post.mockReturnValueOnce(new Promise((_resolve, reject) => (refuse = reject)));
  one.click();
  one.click();
  await fixture.whenStable();
  expect([one.checked, one.disabled, all.checked, all.disabled]).toEqual([false, true, false, true]);
  refuse(refusal);
  await vi.waitUntil(() => !one.disabled);
  expect([one.checked, all.checked]).toEqual([true, true]);
  expect(switches()).toBe(1);
  expect(told).toHaveBeenCalledOnce();
});

it('turns off what a colleague had turned off before, instead of on again', async () => {
  status = 'ACTIVE';
  const [, one] = await switchesOf(TestBed.createComponent(MarketingDirectEmailComponent));
  http.post.mockResolvedValueOnce({ kvxStatus: 'ACTIVE' });
  one.click();
  await vi.waitUntil(() => switches() === 2);
  await vi.waitUntil(() => !one.disabled);
  expect(one.checked).toBe(false);
});

it('shows what was switched while the list was asked for again', async () => {
  status = 'ACTIVE';
  let kvxStatus = 'ACTIVE';
  answers['/mailchimp/campaigns'] = () => [{ ...campaign, kvxStatus }];
  const fixture = TestBed.createComponent(MarketingDirectEmailComponent);
  const [, one] = await switchesOf(fixture);
  let store!: () => void;
  http.post.mockReturnValueOnce(new Promise((resolve) => (store = () => resolve({ kvxStatus }))));
  one.click();
  fixture.componentInstance['open'](1);
  await vi.waitUntil(() => one.disabled);
  kvxStatus = 'INACTIVE';
  store();
  await vi.waitUntil(() => !one.isConnected);
  expect((await switchesOf(fixture)).map(({ checked }) => checked)).toEqual([false, false]);
});

describe('an account that is being prepared', () => {
  beforeEach(() => {
    status = 'UPDATING';
    vi.useFakeTimers();
  });
  afterEach(() => vi.useRealTimers());

  it('is followed for a while, and then said to take long', async () => {
    const fixture = TestBed.createComponent(MarketingDirectEmailComponent);
    fixture.autoDetectChanges();
    await vi.advanceTimersByTimeAsync(60_000);
    const before = asked();
    expect(fixture.nativeElement.textContent).toContain('Still at it');
    await vi.advanceTimersByTimeAsync(60_000);
    expect(asked()).toBe(before);
  });

  it('is not asked about any more once the panel is left', async () => {
    const fixture = TestBed.createComponent(MarketingDirectEmailComponent);
    fixture.autoDetectChanges();
    await vi.advanceTimersByTimeAsync(9000);
    const before = asked();
    fixture.destroy();
    await vi.advanceTimersByTimeAsync(60_000);
    expect(asked()).toBe(before);
  });
});

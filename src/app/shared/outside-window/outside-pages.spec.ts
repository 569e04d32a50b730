import { TestBed } from '@angular/core/testing';
import { ToastService } from '#core/toast/toast.service';
import { ConfirmService } from '../message/confirm.service';
import { OutsidePages } from './outside-pages.service';
import { webAddress } from './web-address';

it.each([
  ['https://parts.example/a?b=c', 'https://parts.example/a?b=c'],
  [' www.parts.example/pads ', 'https://www.parts.example/pads'],
  ['/basket', `${location.origin}/basket`],
  ['javascript:alert(1)', undefined],
  [' JavaScript:alert(1)', undefined],
  ['data:text/html,<script>alert(1)</script>', undefined],
  ['', undefined],
])('takes %j for the web page %j', (text, address) => {
  expect(webAddress(text)).toBe(address);
});

describe('a visit to an outside page', () => {
  const opened = () => ({ closed: false, opener: window, location: { href: '' }, close: vi.fn() });
  const open = vi.spyOn(window, 'open');
  const confirm = vi.fn<() => Promise<boolean | null>>();
  let pages: OutsidePages;

  beforeEach(() => {
    open.mockReset();
    confirm.mockReset();
    TestBed.configureTestingModule({ providers: [{ provide: ConfirmService, useValue: { confirm } }] });
    pages = TestBed.inject(OutsidePages);
  });
  afterAll(() => open.mockRestore());

  it('ends when its window is closed, and has no hold on ours', async () => {
    const page = opened();
    open.mockReturnValue(page as unknown as Window);
    const ended = vi.fn();
    void pages.visit(Promise.resolve('https://parts.example/')).then(ended);
    // At once, within the click.
    expect(open).toHaveBeenCalledOnce();
    await vi.waitUntil(() => page.location.href === 'https://parts.example/');
    expect(page.opener).toBeNull();
    expect(ended).not.toHaveBeenCalled();
    page.closed = true;
    await vi.waitUntil(() => ended.mock.calls.length, 5000);
    expect(ended).toHaveBeenCalledWith({ isBlocked: false, status: true });
  });

  it('asks for a click when the browser holds the window back, and says when there was none', async () => {
    open.mockReturnValue(null);
    confirm.mockResolvedValueOnce(true).mockResolvedValueOnce(false);
    expect(await pages.visit('https://parts.example/')).toEqual({ isBlocked: true, status: true });
    expect(open).toHaveBeenCalledTimes(2);
  });

  it('leaves no empty window behind', async () => {
    const page = opened();
    open.mockReturnValue(page as unknown as Window);
    await expect(pages.visit(Promise.reject(new Error('No address')))).rejects.toThrow('No address');
    expect(page.close).toHaveBeenCalledOnce();
    const told = vi.spyOn(TestBed.inject(ToastService), 'errorPopup');
    expect((await pages.visit('javascript:alert(1)')).isBlocked).toBe(true);
    expect(page.close).toHaveBeenCalledTimes(2);
    expect(told).toHaveBeenCalledOnce();
  });
});

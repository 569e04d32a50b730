import { TestBed } from '@angular/core/testing';
import { HttpService } from '#core/http/http.service';
import { ToastService } from '#core/toast/toast.service';
import { ConfirmService } from '../message/confirm.service';
import { ChangeLogoComponent } from './change-logo.component';

const HOST = 'https://pictures.example';
const START_PICTURE = 'assets/img/auth/start-picture.jpg';
const CUT_OUT = 'data:image/png;base64,Q1VU';

const http = { post: vi.fn(), delete: vi.fn() };

async function show(logoType: string, logoImage?: string) {
  const fixture = TestBed.createComponent(ChangeLogoComponent);
  const inputs = { logoType, logoImage, imageHost: HOST };
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  const told = vi.fn();
  fixture.componentInstance.onChange.subscribe(told);
  await fixture.whenStable();
  const element: HTMLElement = fixture.nativeElement;
  return {
    told,
    picture: () => element.querySelector('.current img')?.getAttribute('src'),
    buttons: () => [...element.querySelectorAll('.actions button')].map((button) => button.textContent.trim()),
    click: (text: string) => buttonIn(element, text).click(),
    choose: (...files: File[]) => {
      const chooser = element.querySelector('input')!;
      Object.defineProperty(chooser, 'files', { value: files, configurable: true });
      chooser.dispatchEvent(new Event('change'));
    },
  };
}

const buttonIn = (element: Element, text: string): HTMLElement =>
  [...element.querySelectorAll('button')].find((button) => button.textContent.trim() === text)!;

async function clickInDialog(text: string): Promise<void> {
  const button = await vi.waitUntil(() => {
    const dialog = document.querySelector('.kvx-dialog');
    const found = dialog && (buttonIn(dialog, text) as HTMLButtonElement | undefined);
    return found && !found.disabled && found;
  });
  button.click();
  await vi.waitUntil(() => !document.querySelector('.kvx-dialog'));
}

const png = new File(['picture'], 'logo.png', { type: 'image/png' });

beforeEach(() => {
  vi.resetAllMocks();
  localStorage.clear();
  localStorage.setItem('language', 'EN');
  localStorage.setItem('shopId', '7');
  localStorage.setItem(
    'languageEN',
    JSON.stringify({
      LBL: {
        CONF_PROFILE: { HOME_IMAGE_BTN: { UPLOAD: 'Upload', UPDATE: 'Replace', REMOVE: 'Remove' } },
        MAIN: { SAVE_BTN: 'Save', CANCEL_BTN: 'Cancel', DEL_BTN: 'Delete' },
        DIALOGS: { OK: 'OK' },
      },
    }),
  );
  const rights = { appSection: 'CONFIGURATIONS', myUpdate: 'y', myDelete: 'y' };
  localStorage.setItem('permissions', JSON.stringify([rights]));
  TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: http }] });
  // The test page can't draw.
  vi.stubGlobal('createImageBitmap', async () => ({ width: 400, height: 200, close: () => {} }));
  const context = new Proxy({}, { get: () => () => {}, set: () => true });
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never);
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValue(CUT_OUT);
});
afterEach(() => vi.unstubAllGlobals());

it.each([
  ['HOME_IMAGE', '/shop/logo', { isHomeImage: true }, START_PICTURE],
  ['INVOICE_LOGO', '/image/shop', { type: 'invoice' }, `${HOST}/system/image/logo/no_image.png`],
  ['SHOP_LOGO', '/shop/logo', {}, './assets/img/crm/logo-net.png'],
  ['CELL_LOGO', '/image/shop', { type: 'cell_logo' }, './assets/img/crm/logo-net.png'],
])('%s is cut, uploaded and removed', async (logoType, path, params, defaultPicture) => {
  const panel = await show(logoType);
  expect([panel.picture(), panel.buttons()]).toEqual([defaultPicture, ['Upload']]);

  http.post.mockResolvedValue('"new.png"');
  panel.choose(png);
  await clickInDialog('Save');
  await vi.waitUntil(() => panel.picture() === CUT_OUT);
  expect(http.post).toHaveBeenCalledExactlyOnceWith(
    path,
    'Q1VU',
    expect.objectContaining({ params: { shopId: 7, ...params } }),
  );
  expect(panel.told).toHaveBeenLastCalledWith('new.png');
  const isHome = logoType === 'HOME_IMAGE';
  expect(localStorage.getItem('customFrontLogo')).toBe(isHome ? `${HOST}/image/logo/big/new.png` : null);
  expect(panel.buttons()).toEqual(['Replace', 'Remove']);

  http.delete.mockResolvedValue(null);
  panel.click('Remove');
  await clickInDialog('Delete');
  await vi.waitUntil(() => panel.picture() === defaultPicture);
  expect(http.delete.mock.calls[0][0]).toBe(path);
  expect(panel.told).toHaveBeenLastCalledWith(null);
  expect(localStorage.getItem('customFrontLogo')).toBe(isHome ? START_PICTURE : null);
  expect(panel.buttons()).toEqual(['Upload']);
});

it('a failed upload or removal is told and leaves the picture as it was', async () => {
  const failure = { status: 'ERROR', type: '', code: '', message: 'Disk full' };
  const errorPopupApi = vi.spyOn(TestBed.inject(ToastService), 'errorPopupApi');
  const panel = await show('INVOICE_LOGO', 'old.png');
  http.post.mockRejectedValue(failure);
  panel.choose(png);
  await clickInDialog('Save');
  await vi.waitUntil(() => errorPopupApi.mock.calls.length === 1);
  http.delete.mockRejectedValue(failure);
  await vi.waitUntil(() => panel.buttons().length === 2);
  panel.click('Remove');
  await clickInDialog('Delete');
  await vi.waitUntil(() => errorPopupApi.mock.calls.length === 2);
  await vi.waitUntil(() => panel.picture() === 'old.png');
  expect(panel.told).not.toHaveBeenCalled();
});

it('takes one picture of a known type, and uploads nothing when cancelled', async () => {
  const panel = await show('SHOP_LOGO');
  panel.choose(new File(['GIF'], 'logo.gif', { type: 'image/gif' }));
  panel.choose(png, png);
  panel.choose(png);
  await vi.waitUntil(() => document.querySelector('.kvx-dialog canvas'), 5000);
  expect(document.querySelectorAll('.kvx-dialog')).toHaveLength(1);
  await clickInDialog('Cancel');
  expect(http.post).not.toHaveBeenCalled();
});

it('asks and opens nothing without the right to change the configuration', async () => {
  localStorage.setItem('permissions', '[]');
  const confirm = vi.spyOn(TestBed.inject(ConfirmService), 'confirm');
  const panel = await show('INVOICE_LOGO', 'old.png');
  panel.click('Replace');
  panel.click('Remove');
  expect(confirm).not.toHaveBeenCalled();
});

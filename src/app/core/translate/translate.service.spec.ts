import { TestBed } from '@angular/core/testing';
import type { Dictionary } from '#model/reference';
import { HttpService } from '../http/http.service';
import { TranslateService } from './translate.service';

it('shows the language chosen last, whichever dictionary comes last or is fetched beside it', async () => {
  localStorage.clear();
  const answers = new Map<string, (dictionary: Dictionary) => void>();
  const get = (path: string) => new Promise((resolve) => answers.set(path.slice(-2), resolve));
  TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: { get } }] });
  const translate = TestBed.inject(TranslateService);
  const heard: string[] = [];
  translate.subscribe((language) => heard.push(language));

  const changes = [translate.changeLanguage('ES'), translate.changeLanguage('PT')];
  void translate.getTranslation('EN');
  answers.get('PT')!({ HELLO: 'Olá' });
  await changes[1];
  answers.get('ES')!({ HELLO: 'Hola' });
  await changes[0];
  expect([translate.translateRef('HELLO'), document.documentElement.lang, heard]).toEqual(['Olá', 'pt', ['PT']]);
  await translate.changeLanguage('ES');
  expect([translate.translateRef('HELLO'), document.documentElement.lang, heard]).toEqual(['Hola', 'es', ['PT', 'ES']]);
});

it('speaks to a visitor, and leaves the language of the device', async () => {
  localStorage.clear();
  localStorage.setItem('language', 'EN');
  localStorage.setItem('languageEN', '{"HELLO":"Hello"}');
  const get = vi.fn(async () => ({ HELLO: 'Hola' }));
  TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: { get } }] });
  const translate = TestBed.inject(TranslateService);
  const heard = () => [translate.translateRef('HELLO'), localStorage.getItem('language')];
  await translate.speakTo('ES');
  expect(heard()).toEqual(['Hola', 'EN']);
  localStorage.removeItem('languageES');
  const late = translate.speakTo('ES');
  await translate.speakTo(null);
  await late;
  expect(heard()).toEqual(['Hello', 'EN']);
});

import { HttpClient, provideHttpClient, withInterceptors } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { takeEarly } from './early';

it.each([
  ['arrived', () => Response.json('early'), 'early'],
  ['was refused', () => new Response('', { status: 502 }), 'usual'],
  ['is another page', () => new Response('<html>'), 'usual'],
  ['got lost', () => undefined, 'usual'],
])('takes what the page has asked for, once, if it %s', async (_, answer, expected) => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(withInterceptors([takeEarly])), provideHttpClientTesting()],
  });
  vi.stubGlobal('early', new Map([['/texts?app=SA', Promise.resolve(answer())]]));
  const server = TestBed.inject(HttpTestingController);
  const ask = async () => {
    const answer = firstValueFrom(TestBed.inject(HttpClient).get('/texts', { params: { app: 'SA' } }));
    await new Promise((resolve) => setTimeout(resolve));
    server.match('/texts?app=SA').forEach((request) => request.flush('usual'));
    return answer;
  };
  expect([await ask(), await ask()]).toEqual([expected, 'usual']);
  vi.unstubAllGlobals();
});

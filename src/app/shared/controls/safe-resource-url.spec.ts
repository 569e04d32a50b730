import { TestBed } from '@angular/core/testing';
import { SafeResourceUrlPipe } from './safe-resource-url.pipe';

it.each([
  ['/deze-ravo/report/1.pdf', true],
  [`${location.origin}/report/1.pdf`, true],
  [`blob:${location.origin}/3f2c`, true],
  ['https://elsewhere.example/1.pdf', false],
  ['//elsewhere.example/1.pdf', false],
  ['javascript:alert(1)', false],
  ['data:text/html,hello', false],
  ['http://', false],
  [null, false],
])('trusts %s: %s', (address, isTrusted) => {
  TestBed.configureTestingModule({ providers: [SafeResourceUrlPipe] });
  expect(TestBed.inject(SafeResourceUrlPipe).transform(address) !== null).toBe(isTrusted);
});

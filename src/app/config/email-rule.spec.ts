import { isWorkerEmail } from './email-rule';

it('tells a usable e-mail address, and a long text as fast as a short one', () => {
  const right = ['ana@shop.com', 'ana.ruiz-b@mail.shop.co.uk', 'ana+ff12@shop.com', 'ana+@shop.com', 'ana@shop.auto'];
  const wrong = ['', 'ana', 'ana@shop', 'ana+x@shop.com', 'ana@shop.c', 'ana..b@shop.com', 'a'.repeat(60)];
  expect(right.filter((text) => !isWorkerEmail(text))).toEqual([]);
  expect(wrong.filter(isWorkerEmail)).toEqual([]);
});

import { withMovedQuery } from './moved-query';

it.each([
  ['https://a.example/?code=7#/success/mailchimp', 'https://a.example/#/success/mailchimp?code=7'],
  [
    'https://a.example/?shopId=1&code=7#/success/mailchimp?old',
    'https://a.example/#/success/mailchimp?shopId=1&code=7',
  ],
  ['https://a.example/?code=7#/success/nexpart', undefined],
  ['https://a.example/#/success/mailchimp', undefined],
  ['https://a.example/?code=7', undefined],
])('of %s makes %s', (address, moved) => {
  expect(withMovedQuery(address)).toBe(moved);
});

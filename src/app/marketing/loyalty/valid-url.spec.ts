import { validURL } from '#model/loyalty';

it.each([
  [true, 'https://www.facebook.com/northside'],
  [true, 'WWW.Facebook.COM/Northside'],
  [true, '10.0.0.1:8080/shop'],
  [true, 'facebook.com/pages/?id=7&ref=a#top'],
  [false, ''],
  [false, 'facebook'],
  [false, 'north_side.com'],
  [false, '-northside.com'],
  [false, 'northside.c'],
  [false, 'ftp://facebook.com'],
  [false, 'facebook.com/@northside'],
  [false, ' facebook.com'],
  [false, 'facebook.com:'],
  // An answer at once, also to what was made to take forever.
  [false, `${'a-'.repeat(5000)}!`],
])('says %s to %s', (isValid, text) => {
  expect(validURL(text)).toBe(isValid);
});

import { expect, it } from 'vitest';
import { isOwnName } from '../../frame/network.ts';
import { letterAddress } from './links.ts';

it.each([
  ['localhost:8080', { host: '127.0.0.1', address: '' }, 'http://localhost:8080/x'],
  ['192.168.1.5:8080', { host: '0.0.0.0', address: '' }, 'http://192.168.1.5:8080/x'],
  ['localhost:8080', { host: '0.0.0.0', address: 'https://shop.example/' }, 'https://shop.example/x'],
])('writes to customers what they can open: asked as %s', (host, settings, expected) => {
  expect(letterAddress({ protocol: 'http', host }, '/x', settings)).toBe(expected);
});

it('takes no name for a network address that only this machine knows', () => {
  expect(['localhost', '127.0.0.1', '[::1]', '192.168.1.5', 'shop.example'].map(isOwnName)).toEqual([
    true,
    true,
    true,
    false,
    false,
  ]);
});

/*
 * Checks which accounts become search channels, with which source and in what order. One set of
 * suppliers and accounts covers the roads together with the reasons for being left out.
 */
import type { PartSupplier, ShopSupplier } from '#model/supplier';
import { channelsOf } from './channels';

/**
 * The casts allow objects with just the fields that decide here. Note the case: suppliers are
 * "ON", accounts "on".
 */
const supplier = (id: string, parentId: string, status = 'ON') => ({ id, parentId, status }) as PartSupplier;
const account = (id: number, supplierId: string, status = 'on') => ({ id, supplierId, status }) as ShopSupplier;

it('searches each account that is on, at suppliers that can be searched, and all stores of NAPA together at last', () => {
  const suppliers = [
    supplier('NAPA', 'TOP'),
    supplier('ADVN_DIR', 'TOP'),
    supplier('OTHER', 'TOP'),
    supplier('VALLEY_NEXP', 'NEXPART'),
    supplier('AZON', 'PARTSTECH'),
    supplier('GONE_PRTC', 'PARTSTECH', 'OFF'),
    supplier('EBAY', 'ONLINE'),
    supplier('ODD', 'SOMEWHERE'),
  ];
  // Left out are 2 (switched off), 6 (supplier is off), 8 (unknown parent), 10 (no road under TOP)
  // and 11 (no such supplier).
  const accounts = [
    account(1, 'NAPA'),
    account(2, 'NAPA', 'off'),
    account(3, 'VALLEY_NEXP'),
    account(4, 'NAPA'),
    account(5, 'AZON'),
    account(6, 'GONE_PRTC'),
    account(7, 'EBAY'),
    account(8, 'ODD'),
    account(9, 'ADVN_DIR'),
    account(10, 'OTHER'),
    account(11, 'UNLISTED'),
  ];
  const channels = channelsOf(accounts, suppliers);
  expect(channels.map(({ source, extra }) => [extra.id, source])).toEqual([
    [3, 'WHI'],
    [5, 'PARTSTECH'],
    [7, 'ONLINE|EBAY'],
    [9, 'AAP'],
    ['NAPA', 'NAPA'],
  ]);
  // Accounts 1 and 4; the one between them that is off must not get in.
  expect(channels.at(-1)!.extra.shopSupplier).toEqual([accounts[0], accounts[3]]);
});

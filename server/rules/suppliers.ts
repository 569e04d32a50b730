import type { PartSupplier, SupplierCredentialField } from '#model/supplier';

function supplier(id: string, parentId: string, nameShort: string, more: Partial<PartSupplier> = {}): PartSupplier {
  return {
    id,
    parentId,
    status: 'ON',
    priority: 0,
    nameShort,
    nameFull: nameShort,
    smsPartnercompany: null,
    credentialsList: null,
    urlHome: null,
    logoImage: null,
    checkPhone: null,
    checkEmail: null,
    ...more,
  };
}

const account: SupplierCredentialField[] = [
  { label: 'Account number', type: 'text', value: null },
  { label: 'Password', type: 'password', value: null },
];
const channel = { smsPartnercompany: 'partstech', credentialsList: JSON.stringify(account) };

/** Every supplier that shops can buy from, in groups. */
export const suppliers: readonly PartSupplier[] = [
  supplier('TOP', 'ROOT', 'Direct accounts'),
  supplier('NEXPART', 'ROOT', 'Nexpart'),
  supplier('PARTSTECH', 'ROOT', 'PartsTech', { smsPartnercompany: 'partstech' }),
  supplier('ONLINE', 'ROOT', 'Online stores'),
  supplier('NAPA', 'TOP', 'NAPA', { nameFull: 'NAPA Auto Parts' }),
  supplier('ADVN_DIR', 'TOP', 'Advance', { nameFull: 'Advance Auto Parts' }),
  supplier('VALLEY_NEXP', 'NEXPART', 'Valley Parts Depot'),
  supplier('MORE_NEXP', 'NEXPART', 'More Nexpart suppliers'),
  supplier('AZON', 'PARTSTECH', 'AutoZone', channel),
  supplier('ORLY', 'PARTSTECH', "O'Reilly", { nameFull: "O'Reilly Auto Parts", ...channel }),
  supplier('WPAC_PRTC', 'PARTSTECH', 'Worldpac', channel),
  supplier('RDGE_PRTC', 'PARTSTECH', 'Ridgeway Parts', { status: 'OFF', ...channel }),
  supplier('EBAY', 'ONLINE', 'eBay', { smsPartnercompany: 'online', urlHome: 'www.ebay.com' }),
  supplier('ROCK', 'ONLINE', 'RockAuto', { smsPartnercompany: 'online', urlHome: 'www.rockauto.com' }),
].map((entry, priority) => ({ ...entry, priority }));

/** How a purchase ends that a supplier takes electronically; the first time counts for each order. */
export type PurchaseOutcome = 'AS_OFFERED' | 'WHILE_IN_STOCK' | 'CHANGED_ONCE' | 'CANCELLED' | 'FAILED' | 'UNANSWERED';

/** Each way that a purchase can go has its supplier, so that all of them can be seen. */
const outcomes = new Map<string, PurchaseOutcome>([
  ['NAPA', 'WHILE_IN_STOCK'],
  ['ADVN_DIR', 'CHANGED_ONCE'],
  ['ORLY', 'CANCELLED'],
  ['WPAC_PRTC', 'FAILED'],
  ['AZON', 'UNANSWERED'],
]);

/** Also for an account's code, such as "NAPA-12". */
export const purchaseOutcome = (supplierCode: string): PurchaseOutcome =>
  outcomes.get(supplierCode.split('-')[0]) ?? 'AS_OFFERED';

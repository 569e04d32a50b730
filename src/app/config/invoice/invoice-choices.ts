import { shopSettings } from '#model/shop-config';

/** The milliseconds of a day. */
const ONE_DAY = 86_400_000;

export const currencies =
  'AUD BGN BRL CAD CHF CNY CZK DKK GBP HKD HRK HUF IDR ILS INR JPY KRW MXN MYR NOK NZD PHP PLN RON RUB SEK SGD THB TRY USD ZAR'.split(
    ' ',
  );

/** How long a quote is kept. */
export const DAYS_OF_DELETING = [1, 2, 3, 5, 7, 10, 14, 30, 60, 90, 365].map((days) => ({
  label: String(days),
  time: String(days * ONE_DAY),
}));

/** What a new repair takes over from the one before. */
export const manageRepairList = [
  { code: 'AUTO_COPY', label: 'LBL.CONF_INVOICE.AUTO_COPY' },
  { code: 'CHECK_COPY', label: 'LBL.CONF_INVOICE.CHECK_COPY' },
  { code: 'DONT_COPY', label: 'LBL.CONF_INVOICE.DONT_COPY' },
] as const;

const { TAX_ALGORITHM, INVOICE, QUOTA_REPAIR, MANAGE_REPAIR, CUSTOMIZATION, NOTES_PRINT } = shopSettings;
export const invoiceConfigs = { TAX_ALGORITHM, INVOICE, QUOTA_REPAIR, MANAGE_REPAIR, CUSTOMIZATION, NOTES_PRINT };

const MAILCHIMP = '/success/mailchimp';

/** An outside service writes its answer in front of the "#", where no page of ours reads it. Gives the address to go to. */
export function withMovedQuery(address: string): string | undefined {
  const [before, after = ''] = address.split('#');
  const start = ['?code=', '?shopId='].map((name) => before.indexOf(name)).find((place) => place >= 0);
  if (start === undefined || !after.includes(MAILCHIMP)) return undefined;
  return `${before.slice(0, start)}#${MAILCHIMP}${before.slice(start)}`;
}

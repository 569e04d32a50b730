import { Limit } from '../frame/limit.ts';
import type { Resource } from '../frame/resource.ts';
import settings from '../../package.json' with { type: 'json' };

const LONGEST_ENTRY = 5000;
const MOST_ENTRIES = 20;

const resource: Resource = ({ get, post }) => {
  const entries = new Limit(MOST_ENTRIES);

  get('/info', 'ANYBODY', () => settings.version);

  /** What went wrong on a client's page goes to the server's own log. */
  post('/log', 'ANYBODY', (call) => {
    // A page that fails again and again, or somebody who means it, would fill the disk.
    if (entries.isReached(call.sender)) return true;
    entries.count(call.sender);
    const text = String(call.body<{ stringValue?: string }>().stringValue ?? '').slice(0, LONGEST_ENTRY);
    // Set in and without commands to the terminal, so that no line passes for one of ours.
    const plain = text.replace(/[^\P{Cc}\n\t]/gu, '').replace(/^/gm, '  | ');
    console.error(`Error on a client's page:\n${plain}`);
    return true;
  });
};
export default resource;

import { execFileSync } from 'node:child_process';
import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = [
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
  'chrome',
  'Google Chrome',
  'Chromium',
];
const SHELL = 'chromium-headless-shell';
const PLACES = [
  '/usr/bin',
  '/usr/local/bin',
  '/snap/bin',
  '/opt/google/chrome',
  '/Applications/Google Chrome.app/Contents/MacOS',
  '/Applications/Chromium.app/Contents/MacOS',
];

function isProgram(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}

function find(names: string[]): string | undefined {
  const folders = [...(process.env.PATH ?? '').split(delimiter), ...PLACES];
  return folders.flatMap((folder) => names.map((name) => join(folder, name))).find(isProgram);
}

/** A Debian machine gets both, if it may: they are of one version. */
function install(): void {
  if (process.getuid?.() !== 0 || !isProgram('/usr/bin/apt-get')) return;
  console.log('Installing Chromium …');
  execFileSync('apt-get', ['update', '-qq'], { stdio: 'inherit' });
  execFileSync('apt-get', ['install', '-y', '-qq', 'chromium', SHELL], {
    stdio: ['ignore', 'ignore', 'inherit'],
    env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
  });
}

/** A Chromium on this machine. */
export function chromium(): string {
  const set = process.env.KORVEX_CHROMIUM;
  if (set) return set;
  if (!find(NAMES)) install();
  const found = find(NAMES);
  if (!found) throw new Error('No Chromium found. Install one, or name it in KORVEX_CHROMIUM.');
  return found;
}

/** Draws no windows, so it drives a page in half the time. Where there is none, the whole browser does as well. */
export function headlessShell(): string {
  const whole = chromium();
  if (process.env.KORVEX_CHROMIUM) return whole;
  if (!find([SHELL]) && whole === '/usr/bin/chromium') {
    try {
      install();
    } catch {
      // Debian may have none for this processor.
    }
  }
  return find([SHELL]) ?? whole;
}

import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';

// Every label key in the client's code has a text in every language.

const LANGUAGES = ['EN', 'ES', 'PT'];
const KEY = /(['"`])([A-Z][A-Z0-9_-]*(?:\.[A-Z0-9][A-Za-z0-9_-]*)+)\1/g;
/** Dotted capitals that are no labels: areas and parameters of the shop's settings, codes of reports and the like. */
const NOT_LABELS = /^(CREADER|CST|SH|SC|IMAGE|QBO|OBDII|SYSTEM\.APP)\b/;

const faults: string[] = [];

const english = new Map<string, string>();
for (const file of globSync('server/dictionary/*.json')) {
  type Texts = Record<string, Record<string, string>>;
  for (const [key, texts] of Object.entries(JSON.parse(readFileSync(file, 'utf8')) as Texts)) {
    if (english.has(key)) faults.push(`${key} stands twice (${basename(file)})`);
    for (const language of LANGUAGES) if (!texts[language]) faults.push(`${key} lacks a text in ${language}`);
    english.set(key, texts.EN);
  }
}
const groups = new Set<string>();
for (const key of english.keys()) {
  const parts = key.split('.');
  for (let length = 1; length < parts.length; length++) groups.add(parts.slice(0, length).join('.'));
}
for (const key of english.keys()) if (groups.has(key)) faults.push(`${key} is both a text and a group`);
for (const file of globSync('src/app/**/*.{ts,html}')) {
  if (file.endsWith('.spec.ts')) continue;
  for (const [, , key] of readFileSync(file, 'utf8').matchAll(KEY)) {
    if (!NOT_LABELS.test(key) && !english.has(key) && !groups.has(key)) faults.push(`${key} has no text (${file})`);
  }
}

// The client shows a server's failure by its type and code.
for (const file of globSync('server/**/*.ts')) {
  for (const [, type, code] of readFileSync(file, 'utf8').matchAll(/new Failure\(\s*\d+,\s*'([\w.]+)',\s*'(\w+)'/g)) {
    if (!english.has(`${type}.${code}`)) faults.push(`${type}.${code} has no text (${file})`);
  }
}

for (const fault of new Set(faults)) console.error(fault);
process.exitCode = faults.length ? 1 : 0;

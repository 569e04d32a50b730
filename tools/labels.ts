import { globSync, readFileSync } from 'node:fs';
import { basename } from 'node:path';

// Every label key in the client's code has an English text, and every language has what English has.

const LANGUAGES = ['EN', 'ES', 'PT'];
const KEY = /(['"`])([A-Z][A-Z0-9_-]*(?:\.[A-Z0-9][A-Za-z0-9_-]*)+)\1/g;
/** Dotted capitals that are no labels: areas and parameters of the shop's settings, codes of reports and the like. */
const NOT_LABELS = /^(CREADER|CST|SH|SC|IMAGE|QBO|OBDII|SYSTEM\.APP)\b/;

const faults: string[] = [];

function readTexts(language: string): Map<string, string> {
  const texts = new Map<string, string>();
  for (const file of globSync(`server/dictionary/${language}/*.json`)) {
    for (const [key, text] of Object.entries(JSON.parse(readFileSync(file, 'utf8')) as Record<string, string>)) {
      if (texts.has(key)) faults.push(`${key} stands twice (${language}/${basename(file)})`);
      if (!text) faults.push(`${key} has no text (${language}/${basename(file)})`);
      texts.set(key, text);
    }
  }
  return texts;
}

const [english, ...others] = LANGUAGES.map(readTexts);
const groups = new Set<string>();
for (const key of english.keys()) {
  const parts = key.split('.');
  for (let length = 1; length < parts.length; length++) groups.add(parts.slice(0, length).join('.'));
}
for (const key of english.keys()) if (groups.has(key)) faults.push(`${key} is both a text and a group`);
others.forEach((texts, index) => {
  for (const key of english.keys()) if (!texts.has(key)) faults.push(`${key} lacks a text in ${LANGUAGES[index + 1]}`);
  for (const key of texts.keys()) if (!english.has(key)) faults.push(`${key} stands in ${LANGUAGES[index + 1]} only`);
});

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

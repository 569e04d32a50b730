import { Pipe, type PipeTransform } from '@angular/core';

const escaped = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

/** As people write a word: small, capital, or with a capital first. */
const formsOf = (word: string) =>
  [word.toLowerCase(), word.toUpperCase(), word.charAt(0).toUpperCase() + word.slice(1)].map(escaped).join('|');

/** Its pieces take turns: what stands between the words, and what is one of them. */
function markText(text: Text, words: string[]): void {
  let pieces: (string | HTMLElement)[] = [text.data];
  for (const word of words) {
    pieces = pieces.flatMap((piece) =>
      typeof piece === 'string' ? piece.split(new RegExp(`(${formsOf(word)})`)).map(pieceAt) : piece,
    );
  }
  text.replaceWith(...pieces);
}

function pieceAt(text: string, place: number): string | HTMLElement {
  if (place % 2 === 0) return text;
  const mark = document.createElement('span');
  mark.className = 'bg-primary';
  mark.textContent = text;
  return mark;
}

/** Marks the words in a description, which may hold markup, for `[innerHTML]`. Its tags stay as they are. */
@Pipe({ name: 'marked' })
export class MarkedPipe implements PipeTransform {
  transform(description: string | null, words = ''): string {
    const typed = words.split(' ').filter(Boolean);
    if (!description || !typed.length) return description ?? '';
    const { body } = new DOMParser().parseFromString(description, 'text/html');
    const walker = document.createTreeWalker(body, NodeFilter.SHOW_TEXT);
    const texts: Text[] = [];
    while (walker.nextNode()) texts.push(walker.currentNode as Text);
    for (const text of texts) markText(text, typed);
    return body.innerHTML;
  }
}

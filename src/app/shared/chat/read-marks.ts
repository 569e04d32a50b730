import { DestroyRef, Directive, effect, ElementRef, inject, Injectable, input } from '@angular/core';
import { ChatService } from '#core/clients/chat.service';
import type { ChatMessage } from '#model/chat';

/** Tells the server, once for each message, that the shop has read it: its end was in sight. */
@Injectable()
export class ReadMarks {
  private readonly chats = inject(ChatService);
  private readonly marked = new Set<number | null>();
  private readonly ends = new Map<Element, ChatMessage>();
  private readonly inSight = new Set<Element>();
  private observer?: IntersectionObserver;
  /** What the page was opened with: somebody is in front of it. */
  private opened: readonly ChatMessage[] = [];

  constructor() {
    inject(DestroyRef).onDestroy(() => this.observer?.disconnect());
  }

  open(messages: readonly ChatMessage[]): void {
    this.opened = messages;
  }

  watch(end: Element, message: ChatMessage): void {
    // The screen's bars hide what lies below them.
    const [top, bottom] = ['.standard-header', '.standard-footer'].map(
      (bar) => document.querySelector<HTMLElement>(bar)?.offsetHeight ?? 0,
    );
    this.observer ??= new IntersectionObserver((changes) => this.see(changes), {
      rootMargin: `-${top}px 0px -${bottom}px`,
    });
    this.ends.set(end, message);
    this.observer.observe(end);
  }

  forget(end: Element): void {
    this.observer?.unobserve(end);
    this.ends.delete(end);
    this.inSight.delete(end);
  }

  private see(changes: IntersectionObserverEntry[]): void {
    for (const { target, isIntersecting } of changes) {
      if (isIntersecting && this.ends.has(target)) this.inSight.add(target);
      else this.inSight.delete(target);
    }
    this.mark(this.seen().filter(({ id }) => this.opened.some((message) => message.id === id)));
  }

  private seen(): ChatMessage[] {
    return [...this.inSight].map((end) => this.ends.get(end)!);
  }

  /** What comes while the page is open is read once somebody works on it: nobody may be in front of it. */
  markNews(): void {
    this.mark(this.seen());
  }

  private mark(messages: ChatMessage[]): void {
    const ids = messages.map(({ id }) => id!).filter((id) => !this.marked.has(id));
    if (!ids.length) return;
    for (const id of ids) this.marked.add(id);
    this.chats.markReadMessage(messages[0].repairId!, Date.now(), ids).catch(() => {
      // The next touch tries again.
      for (const id of ids) this.marked.delete(id);
    });
  }
}

/** Stands at the end of a customer's message that nobody has read yet. */
@Directive({ selector: '[kvxUnreadEnd]' })
export class UnreadEndDirective {
  readonly message = input.required<ChatMessage>({ alias: 'kvxUnreadEnd' });

  constructor() {
    const marks = inject(ReadMarks);
    const end = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect((onCleanup) => {
      marks.watch(end, this.message());
      onCleanup(() => marks.forget(end));
    });
  }
}

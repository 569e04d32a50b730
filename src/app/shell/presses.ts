import { inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { SAME_SCREEN } from '#core/same-screen';

/** In milliseconds: so long after it came under a resting hand, or the keyboard was led to it, a control counts. */
const STOOD = 1500;
const LED = 700;
/** Whoever saw that a press did nothing presses again. */
const SEEN = 500;
/** So long after a screen has come, the second half of a double tap may still follow. */
const LATE = 500;
/** In pixels: who presses within it has gone nowhere. */
const MOUSE = 12;
const FINGER = 24;
/** A button has none of its corners. */
const ROUND = 7;

const MARKED = '[data-aimed]';
const WAYS = /^(Tab|Home|End|Arrow\w+)$/;
/** Neither has a place where it could rest. */
const ELSEWHERE = { x: Infinity, y: Infinity };

interface Point {
  x: number;
  y: number;
}
/** A control itself, or what it calls itself where it is drawn anew, or stands for one thing after the other. */
type Name = Element | string;

const markedAt = (target: EventTarget | null) => (target as Element | null)?.closest?.(MARKED) ?? undefined;
const nameOf = (control?: Element): Name | undefined => control?.getAttribute('data-aimed') || control;
const distance = (one: Point, other: Point) => Math.hypot(one.x - other.x, one.y - other.y);
const nearest = ({ left, right, top, bottom }: DOMRect, { x, y }: Point, inset = 1): Point => ({
  x: Math.min(Math.max(x, left + inset), right - inset),
  y: Math.min(Math.max(y, top + inset), bottom - inset),
});
const holds = (box: DOMRect, point: Point) => distance(nearest(box, point), point) < 2;

/**
 * Decides for the whole page which presses count, by mouse, finger and keys.
 *
 * Whoever presses twice means what the first press has hit, and nothing that stands in its place since. Of a double click
 * that holds for every control. One with `data-aimed` takes money, buys, deletes, approves, refuses or tells a customer
 * something: it also waits for a hand that has gone to it, or had the time to see it.
 */
class Presses {
  /** Where each marked control stands, and since when. */
  private places = new Map<Name, { since: number; box: DOMRect }>();
  /** The page, since somebody looked. */
  private changedAt?: number;
  /** Where the hand was lately. */
  private trail: (Point & { time: number })[] = [{ ...ELSEWHERE, time: 0 }];
  private press = { time: 0, reach: MOUSE };
  private isKeyDown = false;
  /** How the keyboard came to where it is: on the user's way, or led by the program. */
  private focus: { name?: Name; since: number; isOwnWay: boolean } = { since: 0, isOwnWay: true };
  private isOnWay = false;
  private last?: Name;
  private refused?: { name: Name; since: number; time: number };
  /** The first half of a double click. */
  private hit: Element | null = null;
  private screenShownAt = -Infinity;

  constructor(router: Router) {
    router.events.subscribe((event) => {
      const isNew = router.currentNavigation()?.extras.info !== SAME_SCREEN;
      if (event instanceof NavigationEnd && isNew) this.screenShownAt = performance.now();
    });
    const hear = <E extends Event>(names: string[], listener: (event: E) => void) => {
      for (const name of names) addEventListener(name, (event) => listener(event as E), { capture: true });
    };
    const change = () => this.change();
    new MutationObserver(change).observe(document, {
      subtree: true,
      childList: true,
      attributes: true,
      characterData: true,
    });
    hear(['scroll', 'resize', 'load', 'transitionend', 'animationend', 'pointerover'], change);
    hear<PointerEvent>(['pointermove'], (event) => this.move(event));
    // Who scrolls brings the control to the hand.
    hear(['wheel', 'pointercancel'], ({ timeStamp }) => this.follow(ELSEWHERE, timeStamp));
    hear<PointerEvent>(['pointerdown'], (event) => this.begin(event));
    hear<MouseEvent>(['mousedown', 'click'], (event) => this.click(event));
    hear<KeyboardEvent>(['keydown'], (event) => this.key(event));
    // The click of a space bar follows it.
    hear(['keyup'], () => setTimeout(() => (this.isKeyDown = false)));
    hear(['focusin'], () => this.arrive(this.isOnWay));
    hear(['input'], () => (this.focus.isOwnWay = true));
  }

  private change(): void {
    if (!this.changedAt) requestAnimationFrame(() => this.look());
    this.changedAt ??= performance.now();
  }

  private look(): void {
    const now = this.changedAt;
    if (!now) return;
    this.changedAt = undefined;
    const hand = this.trail.at(-1)!;
    const before = this.places;
    this.places = new Map();
    for (const control of document.querySelectorAll(MARKED)) {
      const box = control.getBoundingClientRect();
      const point = nearest(box, hand, ROUND);
      const isNear = distance(nearest(box, hand), hand) <= FINGER;
      // What lies below a dialog stands there only once that has gone.
      if (!box.width || (isNear && !control.contains(document.elementFromPoint(point.x, point.y)))) continue;
      const name = nameOf(control)!;
      const old = before.get(name);
      const isSame = old && (distance(old.box, box) < 1 || (holds(old.box, hand) && holds(box, hand)));
      this.places.set(name, { since: isSame ? old.since : now, box });
    }
    // The same button may have become another one.
    if (nameOf(markedAt(document.activeElement)) !== this.focus.name) this.arrive(false);
  }

  private arrive(isOwnWay: boolean): void {
    const name = nameOf(markedAt(document.activeElement));
    // The window was left, and is there again.
    const isBack = !!name && name === this.focus.name && !isOwnWay;
    if (!isBack) this.focus = { name, since: performance.now(), isOwnWay };
  }

  private move({ clientX: x, clientY: y, timeStamp }: PointerEvent): void {
    const last = this.trail.findLast((point) => point.x < Infinity);
    // The browser tells of a mouse that rests, too, when the page moves below it.
    if (last?.x !== x || last.y !== y) this.follow({ x, y }, timeStamp);
  }

  private follow(hand: Point, time: number): void {
    this.trail = this.trail.filter((_, at) => !(this.trail[at + 1]?.time < time - STOOD));
    this.trail.push({ ...hand, time });
  }

  private begin({ clientX: x, clientY: y, timeStamp: time, pointerType }: PointerEvent): void {
    this.press = { time, reach: pointerType === 'touch' ? FINGER : MOUSE };
    this.follow({ x, y }, time);
    this.changedAt ??= time;
    this.look();
  }

  private click(event: MouseEvent): void {
    const control = markedAt(event.target);
    this.goes(event.type === 'mousedown');
    // Screen readers press without a pointer or key.
    const isByHand = event.detail > 0 || this.isKeyDown;
    const isSecondHalf = this.isSecondHalf(event);
    if (control ? isByHand && !this.counts(control, !event.detail) : isSecondHalf) stop(event);
    else if (event.type === 'click') this.last = nameOf(control);
  }

  private isSecondHalf({ target, detail, timeStamp }: MouseEvent): boolean {
    const control = (target as Element).closest('button, a');
    if (detail > 1) return control !== this.hit || timeStamp - this.screenShownAt <= LATE;
    this.hit = control;
    return false;
  }

  private key(event: KeyboardEvent): void {
    this.goes(WAYS.test(event.key));
    const isTyped = event.key === ' ' && (event.target as Element).matches('input, textarea');
    if (isTyped || (event.key !== 'Enter' && event.key !== ' ')) return;
    this.isKeyDown = true;
    if (!event.repeat) this.press.time = event.timeStamp;
    const control = markedAt(event.target);
    // Menus act on it before there is a click. A space bar that is held clicks once it is let go.
    if (control && (event.repeat || !this.counts(control, true))) stop(event);
  }

  /** The focus follows at once, or is led there. */
  private goes(isOnWay: boolean): void {
    this.isOnWay = isOnWay;
    setTimeout(() => (this.isOnWay = false));
  }

  private counts(control: Element, isKey: boolean): boolean {
    this.look();
    const name = nameOf(control)!;
    const { time } = this.press;
    if (name === this.last) return true;
    const since = isKey ? this.focus.since : (this.places.get(name)?.since ?? time);
    if (isKey ? this.focus.isOwnWay : this.hasGone(since)) return true;
    const before = this.refused?.name === name && this.refused.since === since ? this.refused : undefined;
    const isSeen = before ? time - before.time >= SEEN : time - since >= (isKey ? LED : STOOD);
    if (isSeen) return true;
    this.refused = { name, since, time };
    if (before?.time !== time) show(control);
    return false;
  }

  /** Since then, to where it is now. */
  private hasGone(since: number): boolean {
    const hand = this.trail.at(-1)!;
    return this.trail.some((point, at) => this.trail[at + 1]?.time > since && distance(point, hand) > this.press.reach);
  }
}

export function watchPresses(): void {
  new Presses(inject(Router));
}

function stop(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}

/** The press was felt, and did nothing. */
function show(control: Element): void {
  const ring = { outline: '3px solid var(--p)', outlineOffset: '2px' };
  control.animate([ring, { ...ring, outlineColor: 'transparent' }], SEEN);
}

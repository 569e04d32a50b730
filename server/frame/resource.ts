import type { FastifyReply, FastifyRequest } from 'fastify';
import type { AppSection, PermissionAction, Worker } from '#model/worker';
import type { Settings } from '../settings.ts';
import type { Notifier } from './broker.ts';
import { invalid, notFound } from './failure.ts';
import type { Outbox } from './outbox.ts';
import type { Secrets } from './secrets.ts';
import type { Collection, HasId, Store } from './store.ts';

/** Records kept for one shop. */
export type OfShop<T> = T & { shopId: number };

/** One request, already checked: who asks, for which shop, and what. */
export class Call {
  readonly params: Record<string, string>;
  readonly query: Record<string, string>;
  readonly reply: FastifyReply;
  readonly token: string | undefined;
  private readonly content: unknown;
  private readonly signedIn: Worker | undefined;

  constructor(init: {
    params: unknown;
    query: unknown;
    body: unknown;
    reply: FastifyReply;
    token: string | undefined;
    worker: Worker | undefined;
  }) {
    this.params = (init.params ?? {}) as Record<string, string>;
    this.query = (init.query ?? {}) as Record<string, string>;
    this.content = init.body;
    this.reply = init.reply;
    this.token = init.token;
    this.signedIn = init.worker;
  }

  get isSignedIn(): boolean {
    return !!this.signedIn;
  }

  /** The signed-in worker; routes open to everybody must not ask for it. */
  get worker(): Worker {
    if (!this.signedIn) throw new Error('This route is open to everybody');
    return this.signedIn;
  }

  get shopId(): number {
    return this.worker.shopId;
  }

  /** The body as a record, its id a number. */
  body<T>(): T {
    if (typeof this.content !== 'object' || this.content === null || Array.isArray(this.content)) {
      throw invalid('A record was expected.');
    }
    return this.content as T;
  }

  list<T>(): T[] {
    if (!Array.isArray(this.content) || this.content.some((entry) => typeof entry !== 'object' || entry === null)) {
      throw invalid('A list of records was expected.');
    }
    return this.content as T[];
  }

  text(): string {
    if (typeof this.content !== 'string' || !this.content) throw invalid('A text was expected.');
    return this.content;
  }

  /** A number out of the path. */
  id(name = 'id'): number {
    const id = Number(this.params[name]);
    if (!Number.isInteger(id)) throw notFound();
    return id;
  }

  /** A record of the worker's own shop; another shop's looks as if there were none. */
  own<T extends HasId>(collection: Collection<OfShop<T>>, id: unknown): OfShop<T> {
    const record = typeof id === 'number' || typeof id === 'string' ? collection.get(id) : undefined;
    if (!record || record.shopId !== this.shopId) throw notFound();
    return record;
  }

  /** The shop id of a path, which must be the worker's own. */
  ownShop(name = 'shopId'): number {
    if (this.id(name) !== this.shopId) throw notFound();
    return this.shopId;
  }
}

export interface RouteOptions {
  /** Answers without a sign-in. */
  open?: boolean;
  /** The right that the worker needs, as the client asks for it too. */
  right?: [AppSection, PermissionAction];
  /** A GET that changes something: a link with the sign-in in its address won't do. */
  changes?: boolean;
}

type Handler = (call: Call) => unknown;
type Method = (path: string, ...rest: [Handler] | [RouteOptions, Handler]) => void;

export interface Api {
  get: Method;
  post: Method;
  put: Method;
  delete: Method;
  store: Store;
  settings: Settings;
  /** Live notices to the clients of a shop. */
  notifier: Notifier;
  /** Messages to workers and customers. */
  outbox: Outbox;
  secrets: Secrets;
  /** A picture or page outside the REST root, open to everybody. */
  page: (path: string, handler: (request: FastifyRequest, reply: FastifyReply) => unknown) => void;
  /** What the form of such a page sends; it comes as plain text. */
  form: (path: string, handler: (request: FastifyRequest, reply: FastifyReply) => unknown) => void;
}

/** A file in resources/ exports one of these by default and is found by itself. */
export type Resource = (api: Api) => void;

import { createCipheriv, createDecipheriv, createHmac, hkdfSync, randomBytes, timingSafeEqual } from 'node:crypto';
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import type { Settings } from '../settings.ts';

const CIPHER = 'aes-256-gcm';
const IV_LENGTH = 12;
const TAG_LENGTH = 16;
/** Still too long to be guessed. */
const SHORT_PROOF = 12;

/** For secrets that must be read back, such as the shop's password at a supplier. */
export class Secrets {
  private readonly key: Uint8Array;

  constructor(settings: Pick<Settings, 'secret' | 'data'>) {
    const secret = settings.secret || keptSecret(settings.data);
    this.key = new Uint8Array(hkdfSync('sha256', secret, '', 'korvex secrets', 32));
  }

  encrypt(text: string): string {
    const iv = randomBytes(IV_LENGTH);
    const cipher = createCipheriv(CIPHER, this.key, iv);
    const content = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
    return Buffer.concat([iv, cipher.getAuthTag(), content]).toString('base64');
  }

  /** Nothing for a text that was written with another key: it must be given anew. */
  decrypt(secret: string): string | undefined {
    try {
      return this.open(secret);
    } catch (error) {
      console.warn('A stored secret could not be read. Was KORVEX_SECRET changed?', error);
      return undefined;
    }
  }

  /** For addresses that need no sign-in: what they carry can be neither read nor changed outside. */
  seal(content: object): string {
    return Buffer.from(this.encrypt(JSON.stringify(content)), 'base64').toString('base64url');
  }

  /** Nothing for a text that was not sealed here. */
  unseal<T>(text: string): T | undefined {
    try {
      return JSON.parse(this.open(text)) as T;
    } catch {
      return undefined;
    }
  }

  /** So much of a proof, for an address that must be short, that the content was named here. */
  sign(content: string): string {
    return createHmac('sha256', this.key).update(content).digest('base64url').slice(0, SHORT_PROOF);
  }

  private open(secret: string): string {
    const bytes = Buffer.from(secret, 'base64');
    const content = bytes.subarray(IV_LENGTH + TAG_LENGTH);
    const decipher = createDecipheriv(CIPHER, this.key, bytes.subarray(0, IV_LENGTH), { authTagLength: TAG_LENGTH });
    decipher.setAuthTag(bytes.subarray(IV_LENGTH, IV_LENGTH + TAG_LENGTH));
    return Buffer.concat([decipher.update(content), decipher.final()]).toString('utf8');
  }
}

/** Made at the first start and kept beside the database, for its owner only. */
function keptSecret(data: string): string {
  const secret = randomBytes(32).toString('base64');
  if (data === ':memory:') return secret;
  const file = `${data}.key`;
  const kept = existsSync(file) ? readFileSync(file, 'utf8') : '';
  if (kept) return kept;
  // Whole or not at all, also when the power fails.
  writeFileSync(`${file}.new`, secret, { mode: 0o600, flush: true });
  renameSync(`${file}.new`, file);
  return secret;
}

/** Takes as long for a text that is nearly right as for any other. */
export function isSameSecret(given: unknown, secret: string): boolean {
  const [one, other] = [Buffer.from(String(given)), Buffer.from(secret)];
  return one.length === other.length && timingSafeEqual(one, other);
}

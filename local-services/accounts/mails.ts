import type { Records } from '../records.ts';
import { randomWord } from './tokens.ts';

export interface Mail {
  at: string;
  to: string;
  subject: string;
  link: string;
}
const KEPT_MAILS = 50;

/** Mails never leave this machine: they wait in a page whose address only its owner knows. */
export class Mails {
  readonly #records: Records;

  constructor(records: Records) {
    this.#records = records;
  }

  /** Newest first. */
  get all(): Mail[] {
    return this.#records.get('mails') ?? [];
  }

  send(to: string, subject: string, link: string) {
    const mail = { at: new Date().toISOString(), to, subject, link };
    return this.#records.put('mails', [mail, ...this.all].slice(0, KEPT_MAILS));
  }

  /** The secret in the mail page's address. It is needed because the links in the mails sign people in. */
  secret() {
    return this.#records.putOnce('mails-secret', randomWord());
  }
}

import type * as Api from '#api/index.ts';
import type { Preferences } from '#platform/platform.ts';
import type { BackendClient } from '../net/backend_client.ts';
import { checkSuccess, readEnvelope } from '../net/response_envelope.ts';
import { rowOf } from '../read_values.ts';

const SOURCES = ['link', 'signup', 'onboarding', 'settings'] as const;
type PartnerCodeSource = (typeof SOURCES)[number];

const CODE_KEY = 'pending_partner_code';
const SOURCE_KEY = 'pending_partner_source';
const CLAIM_MS = 15_000;

/** Keeps a partner code that was received before there was an account, and submits it after sign-in. */
export class PartnerCodes {
  constructor(
    private readonly preferences: Preferences,
    private readonly http: Pick<BackendClient, 'post'>,
  ) {}

  readPending() {
    return this.preferences.getText(CODE_KEY) ?? null;
  }

  /** The first code stays, unless `overwrite` says otherwise. */
  async savePending(text: string, source: string, { overwrite = false } = {}) {
    const code = normalizePartnerCode(text);
    if (!code || (this.readPending() && !overwrite)) return;
    await this.preferences.set(CODE_KEY, code);
    await this.preferences.set(SOURCE_KEY, sourceOf(source));
  }

  /** Returns the code as the backend spells it, or null when the backend does not know it. */
  async claim(text: string, source: PartnerCodeSource): Promise<string | null> {
    const code = normalizePartnerCode(text);
    if (!code) return null;
    const answer = await this.http.post('/auth/referral', { code, source }, { timeoutMs: CLAIM_MS });
    if (answer.status === 400) return null;
    checkSuccess(answer);
    const { partnerCode }: Api.Unread<Api.Referral> = rowOf(readEnvelope(answer).data);
    return typeof partnerCode === 'string' ? partnerCode : null;
  }

  /** Throws when the backend is unreachable. The code is then kept for the next sign-in. */
  async claimPending() {
    const code = this.readPending();
    if (!code) return;
    await this.claim(code, sourceOf(this.preferences.getText(SOURCE_KEY)));
    // A different code that arrived in the meantime stays pending.
    if (this.readPending() === code) await this.clearPending();
  }

  async clearPending() {
    await Promise.all([this.preferences.remove(CODE_KEY), this.preferences.remove(SOURCE_KEY)]);
  }
}

/** Null for texts that cannot be a code. */
export function normalizePartnerCode(text: string) {
  const code = text.trim().toUpperCase();
  return /^[A-Z0-9]{3,32}$/.test(code) ? code : null;
}

const sourceOf = (text: string | undefined) => SOURCES.find((known) => known === text) ?? 'link';

import type { ParseKeysWithoutVariables } from 'i18next';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { BackendRefusal, checkSuccess, readMembers } from '#core/net/response_envelope.ts';
import { Failure } from '#platform/contract.ts';

export interface PairingCode {
  readonly code: string;
  /** The content of the QR code. */
  readonly qrData: string;
}
export type PairingStatus =
  | { kind: 'waiting' }
  | { kind: 'expired' }
  /** A phone has approved the television, which gets a session of its own. */
  | { kind: 'validated'; refreshToken: string };

const CREATE_MS = 15_000;
const STATUS_MS = 5000;
const VALIDATE_MS = 15_000;
const CODE_LENGTH = 8;

/** The backend calls for signing a television in from a phone. */
export class TvPairingApi {
  constructor(private readonly http: Pick<BackendClient, 'get' | 'post'>) {}

  async createCode(): Promise<PairingCode> {
    const answer = await this.http.post('/tv/pair', undefined, {
      withoutToken: true,
      timeoutMs: CREATE_MS,
    });
    const { code, qrData } = readMembers(answer);
    if (typeof code !== 'string' || typeof qrData !== 'string') throw new Failure('format');
    return { code, qrData };
  }

  async readStatus(code: string): Promise<PairingStatus> {
    const answer = await this.http.get(pathTo('/tv/pair/:code/status', { code }), {
      withoutToken: true,
      timeoutMs: STATUS_MS,
    });
    if (answer.status === 404) return { kind: 'expired' };
    const { status, accessToken, refreshToken } = readMembers(answer);
    if (typeof status !== 'string') throw new Failure('format');
    if (status === 'expired') return { kind: 'expired' };
    // Until both are there the backend has not finished.
    const isReady =
      status === 'validated' && !!accessToken && typeof refreshToken === 'string' && refreshToken;
    return isReady ? { kind: 'validated', refreshToken } : { kind: 'waiting' };
  }

  /** Called on the phone: signs the television that shows this code in to the account. */
  async validateCode(code: string) {
    const options = { timeoutMs: VALIDATE_MS };
    const answer = await this.http.post(pathTo('/tv/pair/:code/validate', { code }), undefined, options);
    checkSuccess(answer);
    if ((answer.json() as { success?: unknown } | null)?.success !== true) throw new Failure('format');
  }
}

const REFUSALS: Readonly<Record<number, ParseKeysWithoutVariables>> = {
  401: 'errors.sessionExpired',
  404: 'error.PAIRING_CODE_EXPIRED',
  409: 'pairing.codeAlreadyUsed',
  429: 'error.RATE_LIMITED',
};

/** The text key for a pairing error, worded for the device that shows it. */
export function pairingErrorText(error: unknown, where: 'television' | 'phone'): ParseKeysWithoutVariables {
  const refusal = error instanceof BackendRefusal ? REFUSALS[error.status] : undefined;
  if (refusal) return refusal;
  const isAnswered = error instanceof BackendRefusal || (error instanceof Failure && error.code === 'format');
  return where === 'phone' && isAnswered ? 'pairing.validateFailed' : 'pairing.connectionError';
}

/** Formats a code as televisions show it: "abcd1234" becomes "ABCD-1234". */
export function pairingCodeOf(typed: string) {
  const text = typed.trim().toUpperCase();
  const letters = text.replaceAll('-', '');
  return letters.length === CODE_LENGTH ? inGroups(letters) : text;
}

/** Formats a partly typed code: "abcd1" becomes "ABCD-1". Invalid characters are dropped. */
export const pairingCodeSoFar = (typed: string) =>
  inGroups(
    typed
      .toUpperCase()
      .replace(/[^A-Z\d]/g, '')
      .slice(0, CODE_LENGTH),
  );

const inGroups = (letters: string) => letters.replace(/^(.{4})(?=.)/, '$1-');

import type { PlaylistType } from '../playlist.ts';

export type LinkDiagnosisKind =
  /** The host name does not resolve, while others do. */
  | 'dns_not_found'
  /** Something answers, but neither a playlist nor a television server. */
  | 'not_a_playlist'
  | 'credentials_refused'
  | 'expired'
  /** A bot check is shown in front of the server. */
  | 'bot_checkpoint'
  | 'unreachable'
  /** The certificate of its secure connection cannot be verified. */
  | 'untrusted'
  /** It works from here, whatever the backend says. */
  | 'ok_on_device'
  | 'unknown';

export interface LinkDiagnosisResult {
  readonly kind: LinkDiagnosisKind;
  /** The detail: "store", "http_404", "timeout" … */
  readonly code?: string;
  readonly type: PlaylistType;
  readonly host?: string;
  readonly expiresAt?: Date | null;
  /** The result of the device's probe, for usage reports. */
  readonly deviceProbe?: string;
}

/** For reports: "not_a_playlist:http_404". */
export const diagnosisSummary = ({ kind, code }: LinkDiagnosisResult) =>
  (code ? `${kind}:${code}` : kind).replace(/[^\w:.-]/g, '').slice(0, 40);

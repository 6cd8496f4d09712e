import type { Platform } from '#platform/platform.ts';
import { probeStreamStatus } from '#provider/streams/stream_status.ts';
import type { StallCause } from '../page/player_view.ts';

export interface StreamDiagnosis {
  readonly cause: StallCause;
  /** The HTTP status of the probe; null when there was no response. */
  readonly status: number | null;
}

const CAUSES: readonly (readonly [cause: StallCause, statuses: readonly number[]])[] = [
  ['providerBusy', [429, 503, 509]],
  ['forbidden', [401, 403, 406, 418, 451, 458, 512]],
  ['notFound', [404, 410, 551]],
];

/** Returns null if the player's message does not say how the provider has answered. */
export function diagnosisOf(message: string): StreamDiagnosis | null {
  const found = /.*HTTP error (\d{3})/is.exec(message)?.[1];
  return found ? { cause: classifyProbeStatus(Number(found)), status: Number(found) } : null;
}

/** Asks the provider itself why a stream does not play. Must not run while the stream is open. */
export async function diagnoseStream(
  http: Platform['http'],
  address: string,
  userAgent: string | undefined,
): Promise<StreamDiagnosis> {
  const status = URL.canParse(address)
    ? await probeStreamStatus(http, address, userAgent ? { userAgent } : {})
    : null;
  return { cause: classifyProbeStatus(status), status };
}

export function classifyProbeStatus(status: number | null): StallCause {
  if (status === null) return 'unreachable';
  const known = CAUSES.find(([, statuses]) => statuses.includes(status));
  // The address responds normally, so the stream behind it must be dead.
  return known?.[0] ?? (status < 400 ? 'deadStream' : 'serverError');
}

/** The error code that the backend's statistics use. */
export const diagnosisLabel = ({ cause, status }: StreamDiagnosis) =>
  `live_cut_${cause}${status === null ? '' : `_${status}`}`;

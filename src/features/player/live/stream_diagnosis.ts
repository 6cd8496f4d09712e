import type { Platform } from '#platform/platform.ts';
import { probeStreamStatus } from '#sources/streams/stream_status.ts';
import type { StallCause } from '../page/player_view.ts';

export interface StreamDiagnosis {
  readonly cause: StallCause;
  /** With which the stream answered; null when nobody did. */
  readonly status: number | null;
}

const CAUSES: readonly (readonly [cause: StallCause, statuses: readonly number[]])[] = [
  ['providerBusy', [429, 503, 509]],
  ['forbidden', [401, 403, 406, 418, 451, 512]],
  ['notFound', [404, 410, 551]],
];

/** Asks the provider itself why a stream does not play. */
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
  // One that answers well sends nothing all the same.
  return known?.[0] ?? (status < 400 ? 'deadStream' : 'serverError');
}

/** As the backend counts them. */
export const diagnosisLabel = ({ cause, status }: StreamDiagnosis) =>
  `live_cut_${cause}${status === null ? '' : `_${status}`}`;

import type { Platform } from '#platform/platform.ts';
import { probeStream, type StreamStatusOptions } from '#provider/streams/stream_status.ts';
import { meaningOfRefusal, type Refusal } from '#text/refusals.ts';
import type { StallCause } from '../page/player_view.ts';

export interface StreamDiagnosis {
  readonly cause: StallCause;
  /** The HTTP status of the probe; null when there was no response. */
  readonly status: number | null;
}

const CAUSES: Readonly<Record<Refusal, StallCause>> = {
  inUse: 'inUse',
  busy: 'providerBusy',
  login: 'forbidden',
  missing: 'notFound',
  refused: 'forbidden',
  fault: 'serverError',
};

/** Asks the provider itself why a stream does not play. Must not run while the stream is open. */
export async function diagnoseStream(
  http: Platform['http'],
  address: string,
  options: StreamStatusOptions,
): Promise<StreamDiagnosis> {
  const probe = URL.canParse(address) ? await probeStream(http, address, options) : null;
  const diagnosis = diagnosisOf(probe?.status ?? null);
  return probe?.isWebPage && diagnosis.cause === 'deadStream'
    ? { ...diagnosis, cause: 'webPage' }
    : diagnosis;
}

/** `isInUse`: connections of ours may be what the provider refuses. */
export function diagnosisOf(status: number | null, isInUse = false): StreamDiagnosis {
  if (status === null) return { cause: 'unreachable', status };
  // The address responds normally, so the stream behind it must be dead.
  return { cause: status < 400 ? 'deadStream' : CAUSES[meaningOfRefusal(status, isInUse)], status };
}

/** Other names that the backend's statistics have for these. */
const LABELS: Partial<Record<StallCause, StallCause>> = { inUse: 'forbidden', webPage: 'deadStream' };

/** The error code that the backend's statistics use. */
export const diagnosisLabel = ({ cause, status }: StreamDiagnosis) =>
  `live_cut_${LABELS[cause] ?? cause}${status === null ? '' : `_${status}`}`;

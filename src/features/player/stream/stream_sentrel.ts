import type * as Api from '#api/index.ts';
import { MINUTE_MS } from '#core/days.ts';
import { createLog } from '#core/log.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { readMembers } from '#core/net/response_envelope.ts';
import { rowOf, textOf } from '#core/read_values.ts';
import { toFailure } from '#core/services/failure.ts';

export interface WatchedStream {
  readonly playlistId: string;
  readonly streamType: 'live' | 'movie';
  readonly streamName: string;
  readonly streamId?: number | null;
  readonly categoryId?: string | null;
}
export interface SentrelCheck {
  readonly conflict: boolean;
  readonly deviceName: string | null;
}

const PATH = '/player/stream-sentrel';
const REGISTER_MS = 2000;
const OPTIONS = { timeoutMs: 5000 };
const PING_MS = MINUTE_MS;
const NO_CONFLICT: SentrelCheck = { conflict: false, deviceName: null };
const log = createLog('StreamSentrel');

/** Registers this device's stream with the backend and learns of other devices. Create one per playback. */
export class StreamSentrelClient {
  #playlistId: string | null = null;
  #pings: ReturnType<typeof setInterval> | undefined;

  constructor(private readonly http: Pick<BackendClient, 'post' | 'put' | 'delete'>) {}

  /** Playback never depends on the backend, so any failure counts as "no conflict". */
  async registerStream({
    streamId = null,
    categoryId = null,
    ...stream
  }: WatchedStream): Promise<SentrelCheck> {
    const body = { ...stream, streamId, categoryId, force: false };
    try {
      const data = readMembers(await this.http.post(PATH, body, { timeoutMs: REGISTER_MS }));
      const device: Api.Unread<Api.PlayingDevice> = rowOf(data.activeDevice);
      return { conflict: data.conflict === true, deviceName: textOf(device.deviceName) };
    } catch (error) {
      log('not registered:', toFailure(error).code);
      return NO_CONFLICT;
    }
  }

  startPing(playlistId: string) {
    clearInterval(this.#pings);
    this.#playlistId = playlistId;
    this.#pings = setInterval(
      () => note(this.http.put('/player/stream-sentrel/ping', { playlistId }, OPTIONS)),
      PING_MS,
    );
  }

  releaseStream() {
    clearInterval(this.#pings);
    if (this.#playlistId) note(this.http.delete(PATH, { playlistId: this.#playlistId }, OPTIONS));
    this.#playlistId = null;
  }
}

const note = (call: Promise<unknown>) => void call.catch((error) => log('not told:', toFailure(error).code));

import { DAY_MS, HOUR_MS } from '#core/days.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { readMembers } from '#core/net/response_envelope.ts';
import { isObject, objectsOf } from '#core/read_values.ts';
import { ignoreExpectedFailure, orNull } from '#core/services/failure.ts';
import type { Offers } from '#core/services/offers.ts';
import type { ActiveProvider } from '#features/playlists';
import { isYes } from '#provider/catalogue/row_facts.ts';
import {
  type Programme,
  type ProgrammesByStream,
  programmeFromJson,
  readProgrammesByStream,
  readXtreamGuide,
  withoutRepeats,
} from './programme.ts';

export interface GuideServiceParts {
  http: Pick<BackendClient, 'get' | 'post'>;
  activeProvider: Pick<ActiveProvider, 'client'>;
  offers: Pick<Offers, 'has'>;
}
export interface GuideTable {
  /** The replayable programmes of the last day, newest first, or null when every request failed. */
  past: readonly Programme[] | null;
  /** The current programme and those that follow, in order. Empty when only the backend responded. */
  coming: readonly Programme[];
}
/** May return false when nobody wants to hear of the other channels any more. */
type TakeProgrammes = (answer: ProgrammesByStream) => unknown;
/** Names the channel of a stream to the backend. Null if that takes no keys. */
export type ChannelKeyOf = (streamId: number) => string | null;

/** After so many failures in a row, the backend is asked for the rest. */
const MOST_FAILURES = 3;
const PROGRAMMES_OF_CHANNEL = 6;
const BACKEND_BATCH_MS = 30_000;
const BACKEND_PAST_MS = 15_000;
const MOST_PAST = 30;
/** The television's guide reaches one day ahead, and a table stays in use for some hours. */
const COMING_MS = 36 * HOUR_MS;
export const REPLAY_MS = DAY_MS;

/** Loads programmes directly from the provider if it has a guide, or else from the backend. */
export class GuideService {
  /** The login whose guide of single channels has had programmes. Some servers only have a guide of all. */
  #toldBy: number | null = null;

  constructor(private readonly parts: GuideServiceParts) {}

  /** False when nobody could play a past programme, whatever the provider keeps. */
  get canReplay() {
    return this.parts.offers.has('replay');
  }

  /** Whether the provider sends the programmes of all channels in one answer. */
  get comesWhole() {
    return this.parts.activeProvider.client?.guide?.isOnlyOnDevice === true;
  }

  /** Forgets the programmes that came in one answer for all channels. */
  forgetGuide() {
    this.parts.activeProvider.client?.guide?.forget?.();
  }

  /**
   * Loads the current and next programmes, and passes each response to `take` as it arrives. An empty list
   * means that there are none, and a channel that nobody could tell about is left out. Never rejects.
   */
  async fetchEpgBatch(streamIds: readonly number[], take: TakeProgrammes, keyOf: ChannelKeyOf = () => null) {
    const { unanswered, empty } = await this.#fetchShortEpgOnDevice(streamIds, take);
    const missing = [...unanswered, ...empty];
    const isAnswered =
      missing.length > 0 &&
      this.#mayAskBackend &&
      (await this.#fetchFromBackend(missing, take, keyOf).catch(ignoreExpectedFailure));
    if (!isAnswered && empty.length > 0) take(withNone(empty));
  }

  /** Returns the replayable programmes of the last day, newest first, or null when every request failed. */
  async fetchCatchupProgrammes(streamId: number) {
    return (await this.fetchGuideTable(streamId)).past;
  }

  /** Loads everything that the provider knows of one channel, which is a large response. Never rejects. */
  async fetchGuideTable(streamId: number, { mayAskBackend = true } = {}): Promise<GuideTable> {
    const own = await this.#fetchTableOnDevice(streamId).catch(orNull);
    if (own && own.past.length > 0) return own;
    if (!mayAskBackend || !this.#mayAskBackend) return own ?? { past: null, coming: [] };
    const fromBackend = await this.#fetchPastFromBackend(streamId).catch(orNull);
    // When the device can reach the provider, only the provider's own empty list proves that there are none.
    const trustsBackend = (fromBackend && fromBackend.length > 0) || !this.parts.activeProvider.client?.guide;
    return { past: trustsBackend ? fromBackend : (own?.past ?? null), coming: own?.coming ?? [] };
  }

  /** It would ask the same provider. */
  get #mayAskBackend() {
    const guide = this.parts.activeProvider.client?.guide;
    return !guide?.isOnlyOnDevice && !guide?.isResting;
  }

  /**
   * Returns the channels whose request was skipped or failed, and those without programmes while no channel has
   * had any.
   */
  async #fetchShortEpgOnDevice(streamIds: readonly number[], take: TakeProgrammes) {
    const { client } = this.parts.activeProvider;
    const guide = client?.guide;
    if (!guide) return { unanswered: streamIds, empty: [] };
    const { generation } = client;
    const unanswered = new Set(streamIds);
    let empty: number[] = [];
    let failures = 0;
    for (const id of streamIds) {
      if (failures === MOST_FAILURES || guide.isResting) break;
      const request = guide
        .getShortEpg(id, PROGRAMMES_OF_CHANNEL)
        .then((rows) => rows && readXtreamGuide(rows, guide));
      const programmes = await request.catch(orNull);
      // The other ids are those of the playlist that was left.
      if (client.generation !== generation) return { unanswered: [], empty: [] };
      failures = programmes ? 0 : failures + 1;
      if (!programmes) continue;
      unanswered.delete(id);
      if (programmes.length > 0) this.#toldBy = generation;
      else if (this.#toldBy !== generation && !guide.isOnlyOnDevice) {
        empty.push(id);
        continue;
      }
      take(new Map([[id, withoutRepeats(programmes)], ...withNone(empty)]));
      empty = [];
    }
    return { unanswered: [...unanswered], empty };
  }

  /** A backend answers with what it knows in time, so it is asked on while each answer brings something. */
  async #fetchFromBackend(streamIds: readonly number[], take: TakeProgrammes, keyOf: ChannelKeyOf) {
    const options = { timeoutMs: BACKEND_BATCH_MS, isAboutPlaylist: true };
    let missing = streamIds;
    for (;;) {
      const channelKeys = missing.flatMap((id) => keyOf(id) ?? []);
      const body = { streamIds: missing, ...(channelKeys.length === missing.length && { channelKeys }) };
      const { epg } = readMembers(await this.parts.http.post('/player/live/epg/batch', body, options));
      if (!isObject(epg)) return false;
      const answer = readProgrammesByStream(epg);
      if (take(answer) === false) return true;
      const left = missing.filter((id) => !answer.has(id));
      if (left.length === 0 || left.length === missing.length) return true;
      missing = left;
    }
  }

  async #fetchTableOnDevice(streamId: number) {
    const guide = this.parts.activeProvider.client?.guide;
    const rows = await guide?.getSimpleDataTable(streamId);
    if (!guide || !rows) return null;
    const all = await readXtreamGuide(rows, guide);
    const kept = all.filter((_, at) => isYes(rows[at]!.has_archive ?? true));
    const now = Date.now();
    const coming = withoutRepeats(all).filter(
      ({ startTime, endTime }) => startTime && endTime && +endTime > now && +startTime < now + COMING_MS,
    );
    return { past: pastOf(withoutRepeats(kept), now).slice(0, MOST_PAST), coming };
  }

  async #fetchPastFromBackend(streamId: number) {
    const options = { timeoutMs: BACKEND_PAST_MS, isAboutPlaylist: true };
    const path = pathTo('/player/live/epg/:id/past', { id: streamId });
    const { programs } = readMembers(await this.parts.http.get(path, options));
    return withoutRepeats(objectsOf(programs).map(programmeFromJson)).reverse();
  }
}

const withNone = (streamIds: readonly number[]): ProgrammesByStream =>
  new Map(streamIds.map((id) => [id, []]));

/** Returns the programmes that ended within the last day, newest first. */
export function pastOf(programmes: readonly Programme[], now = Date.now()) {
  const past = programmes.filter(
    ({ startTime, endTime }) =>
      startTime && endTime && startTime < endTime && +endTime <= now && +endTime >= now - REPLAY_MS,
  );
  return past.sort((one, other) => +other.startTime! - +one.startTime!);
}

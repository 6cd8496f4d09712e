import { ChangeNotifier } from '#core/change_notifier.ts';
import { type Asked, Latest } from '#core/latest.ts';
import { toFailure } from '#core/services/failure.ts';
import type { CacheManager } from '#core/storage/cache_manager.ts';
import { cacheKey } from '#core/storage/cache_type.ts';
import type { ChannelResolution } from '#sources/catalogue/records.ts';
import { isObject } from '#sources/catalogue/row_facts.ts';
import { type GuideService, REPLAY_MS } from './guide_service.ts';
import {
  type Programme,
  type ProgrammesByStream,
  programmeToJson,
  readProgrammesByStream,
} from './programme.ts';

export interface ProgrammeGuideParts {
  service: Pick<GuideService, 'fetchEpgBatch' | 'fetchCatchupProgrammes'>;
  cacheManager: Pick<CacheManager, 'getCached' | 'setCached' | 'deleteCached'>;
  isLowTierTv: boolean;
  /** The streams that show the same channel. */
  streamsOf: (streamId: number) => readonly Pick<ChannelResolution, 'streamId' | 'isBackup'>[];
}

const COLLECT_MS = 50;
const RETRY_MS = 120_000;
/** Most channels that had no past have none later. */
const PAST_RETRY_MS = 1_800_000;
const LOW_TIER_BATCH = 8;
const NO_PROGRAMMES: readonly Programme[] = [];

/** The programmes of the channels that somebody has looked at, for the playlist that it serves. */
export class ProgrammeGuide extends ChangeNotifier {
  readonly #parts: ProgrammeGuideParts;
  readonly #runs = new Latest();
  #run = this.#runs.next();
  #playlistId: string | null = null;
  /** Never an empty list. */
  readonly #programmes = new Map<number, readonly Programme[]>();
  /** Until then a channel is trusted to have no programmes. */
  readonly #retryAt = new Map<number, number>();
  /** Until then the past of a channel is not asked for. */
  readonly #pastRetryAt = new Map<number, number>();
  /** Streams that can send again what they have shown. */
  readonly #archives = new Set<number>();
  readonly #pending = new Set<number>();
  readonly #inFlight = new Map<number, Promise<void>>();
  #waiters: { ids: Set<number>; resolve(): void }[] = [];
  #timer: ReturnType<typeof setTimeout> | undefined;
  #restored: Promise<void> | null = null;
  /** Writes and deletions of what is kept on the device, one after another. */
  #storing: Promise<unknown> = Promise.resolve();

  constructor(parts: ProgrammeGuideParts) {
    super();
    this.#parts = parts;
  }

  get isLoading() {
    return this.#inFlight.size > 0;
  }
  get hasProgrammes() {
    return this.#programmes.size > 0;
  }

  /** Its own, else those of another stream of the same channel. The same list until others come. */
  programmesForChannel(streamId: number) {
    const own = this.#programmes.get(streamId);
    if (own) return own;
    for (const stream of this.#parts.streamsOf(streamId)) {
      const programmes = this.#programmes.get(stream.streamId);
      if (programmes) return programmes;
    }
    return NO_PROGRAMMES;
  }

  currentProgrammeFor(streamId: number) {
    const now = Date.now();
    const isOnAir = ({ startTime, endTime }: Programme) =>
      startTime && endTime && +startTime < now && now < +endTime;
    return this.programmesForChannel(streamId).find(isOnAir) ?? null;
  }

  nextProgrammeFor(streamId: number) {
    const now = Date.now();
    return this.programmesForChannel(streamId).find(({ startTime }) => startTime && +startTime > now) ?? null;
  }

  /** Nothing has to be asked for this channel now. */
  isEpgSettled(streamId: number) {
    const now = Date.now();
    return (
      this.programmesForChannel(streamId).some(({ endTime }) => endTime && +endTime > now) ||
      now < (this.#retryAt.get(streamId) ?? 0)
    );
  }

  /** It was asked for and there was nothing; from time to time it is asked for again. */
  isWithoutGuide(streamId: number) {
    return this.#retryAt.has(streamId);
  }

  /** For the channels in view. Calls of the same moment become one; resolves when the programmes are there. */
  requestEpg(streamIds: Iterable<number>): Promise<void> {
    const ids = new Set(streamIds);
    for (const id of ids) this.#pending.add(id);
    return new Promise((resolve) => {
      this.#waiters.push({ ids, resolve });
      this.#scheduleBatch();
    });
  }

  /** What the channels have shown in the last day and can send again joins their programmes. */
  async requestPast(streamIds: Iterable<number>) {
    const run = this.#run;
    const now = Date.now();
    const sources = new Set([...streamIds].map((id) => this.#guideStreamOf(id)));
    const unasked = [...sources].filter((id) => now >= (this.#pastRetryAt.get(id) ?? 0));
    for (const id of unasked) this.#pastRetryAt.set(id, Number.POSITIVE_INFINITY);
    await Promise.all(
      unasked.map(async (id) => {
        const past = await this.#parts.service.fetchCatchupProgrammes(id);
        if (!run.isCurrent) return;
        if (!past?.length)
          return void this.#pastRetryAt.set(id, Date.now() + (past ? PAST_RETRY_MS : RETRY_MS));
        this.#archives.add(id);
        this.#programmes.set(id, joined([...past].reverse(), this.#programmes.get(id) ?? []));
        this.notifyListeners();
      }),
    );
  }

  /** The stream that is known to send again what the channel has shown. */
  archiveOf(streamId: number) {
    const id = this.#guideStreamOf(streamId);
    return this.#archives.has(id) ? id : null;
  }

  /** Everything is asked for anew. */
  resetEpgState() {
    const key = this.#cacheKey();
    this.servePlaylist(this.#playlistId);
    if (key) this.#store(() => this.#parts.cacheManager.deleteCached(key));
  }

  /** Nothing of before stays, and what is under way does not arrive any more. */
  servePlaylist(playlistId: string | null) {
    this.#playlistId = playlistId;
    this.#run = this.#runs.next();
    this.#programmes.clear();
    this.#restored = null;
    this.#retryAt.clear();
    this.#pastRetryAt.clear();
    this.#archives.clear();
    this.#pending.clear();
    this.#inFlight.clear();
    clearTimeout(this.#timer);
    this.#timer = undefined;
    for (const { resolve } of this.#waiters.splice(0)) resolve();
  }

  override dispose() {
    this.servePlaylist(null);
    this.#runs.cancel();
    super.dispose();
  }

  #scheduleBatch() {
    this.#timer ??= setTimeout(() => void this.#loadPending(), COLLECT_MS);
  }

  async #loadPending() {
    const run = this.#run;
    const batch = [...this.#pending].slice(0, this.#parts.isLowTierTv ? LOW_TIER_BATCH : undefined);
    for (const id of batch) this.#pending.delete(id);
    // A small device finishes one batch before it starts the next.
    if (!this.#parts.isLowTierTv) this.#timer = undefined;
    await this.#loadEpgBatch(batch, run).catch(toFailure);
    if (!run.isCurrent) return;
    for (const { ids } of this.#waiters) for (const id of batch) ids.delete(id);
    const served = this.#waiters.filter(({ ids }) => ids.size === 0);
    this.#waiters = this.#waiters.filter(({ ids }) => ids.size > 0);
    for (const { resolve } of served) resolve();
    if (this.#parts.isLowTierTv) this.#timer = undefined;
    if (this.#pending.size > 0) this.#scheduleBatch();
  }

  async #loadEpgBatch(streamIds: readonly number[], run: Asked) {
    this.#restored ??= this.#restore(run);
    await this.#restored;
    if (!run.isCurrent) return;
    const wanted = streamIds.filter((id) => !this.isEpgSettled(id));
    const sources = new Set(wanted.map((id) => this.#guideStreamOf(id)));
    const unasked = [...sources].filter((id) => !this.#inFlight.has(id) && !this.isEpgSettled(id));
    if (unasked.length > 0) {
      const load = this.#fetch(unasked, run);
      for (const id of unasked) this.#inFlight.set(id, load);
      this.notifyListeners();
    }
    await Promise.all([...sources].map((id) => this.#inFlight.get(id)));
    if (!run.isCurrent) return;
    const retryAt = Date.now() + RETRY_MS;
    for (const id of wanted) if (!this.isEpgSettled(id)) this.#retryAt.set(id, retryAt);
    if (wanted.length > 0) this.notifyListeners();
  }

  async #fetch(streamIds: readonly number[], run: Asked) {
    let hasNew = false;
    try {
      await this.#parts.service.fetchEpgBatch(streamIds, (answer) => {
        if (!run.isCurrent || !this.#take(answer)) return;
        hasNew = true;
        this.notifyListeners();
      });
    } finally {
      if (run.isCurrent) {
        const retryAt = Date.now() + RETRY_MS;
        for (const id of streamIds) {
          this.#inFlight.delete(id);
          if (!this.isEpgSettled(id)) this.#retryAt.set(id, retryAt);
        }
        if (hasNew) this.#keep();
      }
    }
  }

  /** Backups seldom have a guide. */
  #guideStreamOf(streamId: number) {
    return this.#parts.streamsOf(streamId).find(({ isBackup }) => !isBackup)?.streamId ?? streamId;
  }

  async #restore(run: Asked) {
    const key = this.#cacheKey();
    if (!key) return;
    await this.#storing;
    const stored = await this.#parts.cacheManager.getCached(key);
    if (!run.isCurrent || !isObject(stored)) return;
    if (this.#take(readProgrammesByStream(stored))) this.notifyListeners();
  }

  /** An empty answer takes nothing away. False when it brings nothing. */
  #take(answer: ProgrammesByStream) {
    const filled = [...answer].filter(([, programmes]) => programmes.length > 0);
    for (const [id, programmes] of filled) {
      // Of other channels nobody knows whether they can send again what ran before.
      this.#programmes.set(
        id,
        joined(this.#archives.has(id) ? (this.#programmes.get(id) ?? []) : [], programmes),
      );
    }
    return filled.length > 0;
  }

  #keep() {
    const key = this.#cacheKey();
    if (!key) return;
    const now = Date.now();
    const current = [...this.#programmes].filter(([, programmes]) =>
      programmes.some(({ endTime }) => endTime && +endTime > now),
    );
    const rows = Object.fromEntries(current.map(([id, programmes]) => [id, programmes.map(programmeToJson)]));
    this.#store(() => this.#parts.cacheManager.setCached(key, rows, 'epgBatch'));
  }

  #store(act: () => Promise<unknown>) {
    // Without the stored programmes they are asked for once more, nothing else.
    this.#storing = this.#storing.then(act).catch(toFailure);
  }

  #cacheKey() {
    return this.#playlistId && cacheKey('epgBatch', this.#playlistId);
  }
}

/** Providers tell what runs now and next. What ran before stays for a day, as long as it can be sent again. */
function joined(earlier: readonly Programme[], later: readonly Programme[]) {
  const begin = later[0] ? +(later[0].startTime ?? 0) : Number.POSITIVE_INFINITY;
  const oldest = Date.now() - REPLAY_MS;
  const past = earlier.filter(({ endTime }) => endTime && +endTime > oldest && +endTime <= begin);
  return past.length > 0 ? [...past, ...later] : later;
}

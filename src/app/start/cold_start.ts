import type { SessionStore } from '#core/auth/session_store.ts';
import type { PendingRequest } from '#core/latest.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { pause, waitAtMost } from '#core/wait_at_most.ts';
import type { PlaylistStore } from '#features/playlists';
import type { ColdStartProgress, ColdStartStep } from './cold_start_progress.ts';

/** What a feature loads for the first screens. If it is late or fails, the shell opens without it. */
export interface StartLoad<Load = () => Promise<unknown>> {
  /**
   * The steps begin in this order; 'library' only with an active playlist. Loads of
   * one step run side by side.
   */
  step: 'profile' | 'library' | 'personalData' | 'finalize';
  load: Load;
  /** Left out while the accounts service is down, because the backend may be, too. */
  isOptional?: true;
  /** The first screen needs it, so the splash waits for it up to its time limit. */
  isAwaited?: true;
}

export interface ColdStartParts {
  progress: ColdStartProgress;
  session: Pick<SessionStore, 'hasSession' | 'outage'>;
  playlists: PlaylistStore;
  loads: readonly StartLoad[];
}

const WAIT_MS = 4000;
/** Without playlists there is little to load, so each step stays long enough to be read. */
const SHORTEST_MS = { playlists: 300, library: 500, personalData: 200, finalize: 200 };
const LONGEST_MS = 8000;

/**
 * Loads the data of a signed-in user. A user with playlists waits only for the list of playlists: the shell
 * opens on cached data, and the rest arrives while it is in use.
 */
export class ColdStart {
  constructor(private readonly parts: ColdStartParts) {}

  /**
   * Never rejects. Starts no further loads once `decision` has been superseded. Returns false if the playlists came too late
   * for their content to be loaded.
   */
  async run(decision: PendingRequest) {
    const awaited: Promise<unknown>[] = [];
    const isWhole = await this.#walk(decision, awaited);
    if (decision.isCurrent) await waitAtMost(LONGEST_MS, Promise.all(awaited), undefined);
    return isWhole;
  }

  async #walk(decision: PendingRequest, awaited: Promise<unknown>[]) {
    const { progress, session, playlists } = this.parts;
    const begin = (step: ColdStartStep) => {
      if (decision.isCurrent) progress.setColdStartStep(step);
      return decision.isCurrent;
    };
    if (!session.hasSession() || !decision.isCurrent) return false;
    void this.#load('profile', awaited);

    if (!begin('playlists')) return false;
    const isReadable = pause(SHORTEST_MS.playlists);
    await waitAtMost(WAIT_MS, playlists.loadPlaylists(), undefined);
    if (!decision.isCurrent) return false;
    const hasPlaylists = playlists.playlists.length > 0;
    if (!hasPlaylists) await isReadable;

    let isWhole = true;
    for (const step of ['library', 'personalData', 'finalize'] as const) {
      if (step === 'library' && !playlists.activePlaylist) {
        isWhole = !playlists.isLoading && !playlists.areUnknown;
        continue;
      }
      if (!begin(step)) return false;
      const loaded = this.#load(step, awaited);
      if (!hasPlaylists)
        await Promise.all([waitAtMost(WAIT_MS, loaded, undefined), pause(SHORTEST_MS[step])]);
    }
    return isWhole;
  }

  async #load(step: StartLoad['step'], awaited: Promise<unknown>[]) {
    const { loads, session } = this.parts;
    const wanted = loads.filter(
      (each) => each.step === step && !(each.isOptional && session.outage.degraded),
    );
    const loading = wanted.map(({ load, isAwaited }) => {
      const loaded = load().catch(ignoreExpectedFailure);
      if (isAwaited) awaited.push(loaded);
      return loaded;
    });
    await Promise.all(loading);
  }
}

import type { SupabaseService } from '#core/auth/supabase_service.ts';
import type { Asked } from '#core/latest.ts';
import { toFailure } from '#core/services/failure.ts';
import { pause, waitAtMost } from '#core/wait_at_most.ts';
import { isInValidation, type PlaylistProvider } from '#features/playlists';
import type { ColdStartProgress, ColdStartStep } from './cold_start_progress.ts';

/** What one provider loads for the first screens. Late or failed, it may still come later. */
export interface StartLoad {
  load: () => Promise<unknown>;
  /** Left out while the services are in trouble. */
  isOptional?: true;
  /** Fills the very first screen: the splash stays for it as long as it may. */
  isAwaited?: true;
}
/** By the step in which they begin; those of a step run side by side. */
export type ColdStartLoads = Record<
  'profile' | 'library' | 'personalData' | 'finalize',
  readonly StartLoad[]
>;

export interface ColdStartParts {
  progress: ColdStartProgress;
  session: Pick<SupabaseService, 'hasSession' | 'outage'>;
  playlists: PlaylistProvider;
  loads: ColdStartLoads;
}

const WAIT_MS = 4000;
/** Without playlists there is little to load, and the steps shall be readable. */
const SHORTEST_MS = { playlists: 300, library: 500, personalData: 200, finalize: 200 };
const LONGEST_MS = 8000;
const VALIDATION_POLLS = 10;
const VALIDATION_PAUSE_MS = 3000;

/**
 * Fills the providers of a signed-in user. Who has playlists waits for their list only: the shell opens on what is
 * cached, and all else arrives while it is used.
 */
export class ColdStart {
  constructor(private readonly parts: ColdStartParts) {}

  /** Never fails. A decision that is no longer current starts nothing more. */
  async run(decision: Asked) {
    const awaited: Promise<unknown>[] = [];
    await this.#walk(decision, awaited);
    if (decision.isCurrent) await waitAtMost(LONGEST_MS, Promise.all(awaited), undefined);
  }

  async #walk(decision: Asked, awaited: Promise<unknown>[]) {
    const { progress, session, playlists } = this.parts;
    const begin = (step: ColdStartStep) => {
      if (decision.isCurrent) progress.setColdStartStep(step);
      return decision.isCurrent;
    };
    if (!session.hasSession() || !decision.isCurrent) return;
    void this.#load('profile', awaited);

    if (!begin('playlists')) return;
    const isReadable = pause(SHORTEST_MS.playlists);
    await waitAtMost(WAIT_MS, playlists.loadPlaylists(), undefined);
    if (!decision.isCurrent) return;
    const active = playlists.activePlaylist;
    if (active && isInValidation(active)) void this.#pollValidation(decision);
    const hasPlaylists = playlists.playlists.length > 0;
    if (!hasPlaylists) await isReadable;

    for (const step of ['library', 'personalData', 'finalize'] as const) {
      if (step === 'library' && !playlists.activePlaylist) continue;
      if (!begin(step)) return;
      const loaded = this.#load(step, awaited);
      if (!hasPlaylists)
        await Promise.all([waitAtMost(WAIT_MS, loaded, undefined), pause(SHORTEST_MS[step])]);
    }
  }

  async #load(step: keyof ColdStartLoads, awaited: Promise<unknown>[]) {
    const { loads, session } = this.parts;
    const wanted = loads[step].filter(({ isOptional }) => !isOptional || !session.outage.degraded);
    const loading = wanted.map(({ load, isAwaited }) => {
      const loaded = load().catch(toFailure);
      if (isAwaited) awaited.push(loaded);
      return loaded;
    });
    await Promise.all(loading);
  }

  async #pollValidation(decision: Asked) {
    const { playlists } = this.parts;
    for (let poll = 0; poll < VALIDATION_POLLS; poll++) {
      await pause(VALIDATION_PAUSE_MS);
      if (!decision.isCurrent) return;
      await playlists.loadPlaylists({ force: true });
      if (!playlists.activePlaylist || playlists.activePlaylist.status === 'online') return;
    }
  }
}

import type * as Api from '#api/index.ts';
import { dropOldest } from '#core/drop_oldest.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { type FilledPath, pathTo } from '#core/net/path_to.ts';
import { readMembers } from '#core/net/response_envelope.ts';
import { rowOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';

const KINDS = ['intro', 'recap', 'outro'] as const;
const MOST_CACHED = 100;

export interface SkipSegment {
  readonly kind: (typeof KINDS)[number];
  readonly startSeconds: number;
  readonly endSeconds: number;
}

/** Asks the backend where an episode's intro, recap and closing credits are. */
export class IntroSegmentsService {
  readonly #cache = new Map<string, readonly SkipSegment[]>();

  constructor(private readonly http: Pick<BackendClient, 'get'>) {}

  /** Returns no segments on failure. Empty results are not cached, so they are requested again next time. */
  async fetchIntroSegments(tmdbId: number, season: number, episode: number) {
    const path = pathTo('/intro-segments', { tmdbId, season, episode });
    const segments = this.#cache.get(path) ?? (await this.#request(path));
    this.#cache.delete(path);
    if (segments.length > 0) this.#cache.set(path, segments);
    dropOldest(this.#cache, MOST_CACHED);
    return segments;
  }

  async #request(path: FilledPath<'/intro-segments'>) {
    try {
      return readSegments(rowOf(readMembers(await this.http.get(path)).segments));
    } catch (error) {
      ignoreExpectedFailure(error);
      return [];
    }
  }
}

const readSegments = (segments: Api.Unread<Api.EpisodeSegments>) =>
  KINDS.flatMap((kind): SkipSegment[] => {
    const { startSec, endSec }: Api.Unread<Api.Segment> = rowOf(segments[kind]);
    return typeof startSec === 'number' && typeof endSec === 'number' && startSec < endSec
      ? [{ kind, startSeconds: startSec, endSeconds: endSec }]
      : [];
  });

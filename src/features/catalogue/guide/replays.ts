import type { ChannelVersion } from '#provider/catalogue/records.ts';
import { type CatchUpEntry, catchUpEntries } from './catch_up.ts';
import { type GuideService, pastOf } from './guide_service.ts';
import type { Programme } from './programme.ts';
import { archivedStreamOf, type ProgrammeGuide } from './programme_guide.ts';

interface ReplaysParts {
  service: Pick<GuideService, 'fetchCatchupProgrammes' | 'canReplay'>;
  guide: Pick<ProgrammeGuide, 'requestEpg' | 'programmesForChannel' | 'archiveOf' | 'isWithoutArchive'>;
  /** The streams that show the same channel. */
  streamsOf: (streamId: number) => readonly Pick<ChannelVersion, 'streamId' | 'hasArchive'>[];
}

/** Finds replayable programmes. Many providers archive only one of a channel's qualities. */
export class Replays {
  constructor(private readonly parts: ReplaysParts) {}

  /** The provider's list decides, or else what was found when somebody asked. Null while nobody has. */
  hasArchive(streamId: number) {
    if (!this.parts.service.canReplay) return false;
    const streams = this.parts.streamsOf(streamId);
    if (streams.some(({ hasArchive }) => hasArchive)) return true;
    if (streams.length > 0 && streams.every(({ hasArchive }) => hasArchive === false)) return false;
    if (this.parts.guide.archiveOf(streamId) !== null) return true;
    return this.parts.guide.isWithoutArchive(streamId) ? false : null;
  }

  /**
   * Lists replays newest first, falling back to the guide's ended programmes. Returns
   * null when the requests failed.
   */
  async listFor(streamId: number): Promise<readonly CatchUpEntry[] | null> {
    if (this.hasArchive(streamId) === false) return [];
    const kept = await this.#fetchKept(streamId);
    if (kept && kept.length > 0) return kept;
    await this.parts.guide.requestEpg([streamId]);
    const ended = this.endedOf(streamId);
    return ended.length > 0 ? ended : kept;
  }

  /** Lists the guide's ended programmes without a request, newest first. */
  endedOf(streamId: number): readonly CatchUpEntry[] {
    const { guide, streamsOf } = this.parts;
    if (!this.hasArchive(streamId)) return [];
    const archive = guide.archiveOf(streamId) ?? archivedStreamOf(streamsOf(streamId), streamId);
    const entries = catchUpEntries(pastOf(guide.programmesForChannel(streamId)));
    return entries.map((entry) => ({ ...entry, streamId: archive }));
  }

  /** Builds the replay request for a programme of the guide. Returns null when its times are unknown. */
  async find(streamId: number, programme: Programme): Promise<CatchUpEntry | null> {
    const [wanted] = catchUpEntries([programme]);
    if (!wanted) return null;
    if (this.hasArchive(streamId) === false) return null;
    const archive = this.parts.guide.archiveOf(streamId);
    if (archive !== null) return { ...wanted, streamId: archive };
    const kept = (await this.#fetchKept(streamId)) ?? [];
    // The list is capped, but older programmes are archived on the same stream.
    return kept.find(({ start }) => start === wanted.start) ?? { ...wanted, streamId: kept[0]?.streamId };
  }

  async #fetchKept(streamId: number): Promise<readonly CatchUpEntry[] | null> {
    const streams = this.parts.streamsOf(streamId).filter(({ hasArchive }) => hasArchive !== false);
    const isKept = streams.length === 0 || streams.some((stream) => stream.streamId === streamId);
    const own = isKept ? await this.#fetchEntries(streamId) : [];
    if (own && own.length > 0) return own;
    const others = streams.filter((other) => other.streamId !== streamId);
    const lists = await Promise.all(
      others.map(async ({ streamId: id }) =>
        (await this.#fetchEntries(id))?.map((entry) => ({ ...entry, streamId: id })),
      ),
    );
    const isCertain = own !== null && lists.every((list) => list !== undefined);
    return lists.find((list) => list && list.length > 0) ?? (isCertain ? [] : null);
  }

  async #fetchEntries(streamId: number) {
    const programmes = await this.parts.service.fetchCatchupProgrammes(streamId);
    return programmes && catchUpEntries(programmes);
  }
}

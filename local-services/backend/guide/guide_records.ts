import { HOUR_MS, isYoungerThan } from '../../durations.ts';
import type { Household } from '../household.ts';
import type { GuideProgramme } from './guide_process.ts';

/** For so long, a guide and what was found in it are not asked for again. */
export const KEPT_MS = 12 * HOUR_MS;
const HOUR_S = 3600;

/** What is known of all guides of a playlist. */
interface Overview {
  readAt: number;
  /** The server tells of single channels, so that its guide of all is not read. */
  isByChannel?: boolean;
  hasProgrammes?: boolean;
  /** The keys of the guides that have been read. */
  guides?: string[];
  /** The streams for which no guide has programmes, and when that was found. */
  without?: Record<number, number>;
}
export interface StoredGuide {
  readAt: number;
  /** What the guide calls each stream that it has. */
  channels: Record<number, string>;
  /** By how many hours the programmes of a stream are moved, if they are. */
  shifts?: Record<number, number>;
}
export interface ListProgramme {
  title: string;
  description: string;
  start: string;
  end: string;
}

const keyOf = (playlistId: string) => `playlist/${playlistId}/list-guide`;

/** Whether the server has to be asked for the programmes of each channel. */
export const isGuideByChannel = (household: Household, playlistId: string) =>
  household.get<Overview>(keyOf(playlistId))?.isByChannel === true;

/** Whether the programmes of a playlist have been read from a whole guide. */
export const hasListGuide = (household: Household, playlistId: string) =>
  household.get<Overview>(keyOf(playlistId))?.hasProgrammes === true;

/** What has been read of a playlist's guides, as it is stored at the moment. */
export class GuideRecords {
  readonly #household: Household;
  readonly #key: string;
  readonly overview: Readonly<Overview>;
  /** By key, the latest first. */
  readonly guides: ReadonlyMap<string, StoredGuide>;

  constructor(household: Household, playlistId: string) {
    this.#household = household;
    this.#key = keyOf(playlistId);
    this.overview = household.get<Overview>(this.#key) ?? { readAt: 0 };
    const guides = (this.overview.guides ?? []).flatMap((key): [string, StoredGuide][] => {
      const guide = household.get<StoredGuide>(`${this.#key}/${key}`);
      return guide ? [[key, guide]] : [];
    });
    this.guides = new Map(guides.sort(([, one], [, other]) => other.readAt - one.readAt));
  }

  /** The programmes of a stream that have not ended, with the guide that has them. */
  programmesOf(id: number) {
    const now = Date.now() / 1000;
    for (const [key, { channels, shifts, readAt }] of this.guides) {
      const channel = channels[id];
      if (!channel) continue;
      const shift = HOUR_S * (shifts?.[id] ?? 0);
      const programmes = this.#household
        .list<GuideProgramme>(`${this.#key}/${key}/${channel}`)
        .map((one) => ({ ...one, start: one.start + shift, stop: one.stop + shift }))
        .filter(({ stop }) => stop > now);
      if (programmes.length > 0)
        return { key, isCurrent: isYoungerThan(KEPT_MS, readAt), programmes: programmes.map(describe) };
    }
    return undefined;
  }

  /** Whether it was found within the last hours that no guide has programmes of this stream. */
  isWithout = (id: number) => isYoungerThan(KEPT_MS, this.overview.without?.[id] ?? 0);

  /** Notes that the server tells of single channels. */
  async putByChannel() {
    await this.#household.put(this.#key, { readAt: Date.now(), isByChannel: true } satisfies Overview);
    await this.#household.removeFrom(`${this.#key}/`);
  }

  putProgrammes(guide: string, channel: string, programmes: readonly GuideProgramme[]) {
    return this.#household.put(`${this.#key}/${guide}/${channel}`, programmes);
  }

  /** Forgets the channels that the guide no longer has. */
  async putGuide(key: string, guide: StoredGuide) {
    await this.#household.put(`${this.#key}/${key}`, guide);
    const names = Object.values(guide.channels);
    await this.#change({
      guides: [...new Set([...(this.overview.guides ?? []), key])],
      hasProgrammes: this.overview.hasProgrammes === true || names.length > 0,
    });
    const used = new Set(names.map((name) => `${this.#key}/${key}/${name}`));
    await this.#household.removeFrom(`${this.#key}/${key}/`, (name) => !used.has(name));
  }

  async putWithout(found: ReadonlyMap<number, number>) {
    if (found.size === 0) return;
    const known = Object.entries(this.overview.without ?? {}).filter(([, at]) => isYoungerThan(KEPT_MS, at));
    await this.#change({ without: Object.fromEntries([...known, ...found]) });
  }

  /** Removes all guides but these, and what earlier versions have stored. */
  async keepOnly(isKept: (key: string, guide: StoredGuide) => boolean) {
    const kept = new Set([...this.guides].filter(([key, guide]) => isKept(key, guide)).map(([key]) => key));
    await this.#change({ guides: [...kept] });
    const start = `${this.#key}/`.length;
    await this.#household.removeFrom(
      `${this.#key}/`,
      (name) => !kept.has(name.slice(start).split('/', 1)[0]!),
    );
  }

  #change(changes: Partial<Overview>) {
    const { readAt: _, isByChannel: __, guides, hasProgrammes, without } = { ...this.overview, ...changes };
    return this.#household.put(this.#key, { readAt: Date.now(), guides, hasProgrammes, without });
  }
}

const describe = ({ title, description, start, stop }: GuideProgramme): ListProgramme => ({
  title,
  description,
  start: new Date(start * 1000).toISOString(),
  end: new Date(stop * 1000).toISOString(),
});

import { setImmediate as breathe } from 'node:timers/promises';
import { rememberWords } from '#text/remembered_words.ts';
import { DAY_MS, HOUR_MS, isYoungerThan } from '../../durations.ts';
import { HOUR_S, type HourProgramme, hourRecord, isHourRecord } from './guide_hours.ts';
import type { GuideProgramme, RecordedProgrammes } from './guide_process.ts';
import type { GuideStore } from './guide_store.ts';
import type { ListedChannel } from './listed_channels.ts';

/** For so long, a guide and what was found in it are not asked for again. */
export const KEPT_MS = 12 * HOUR_MS;
/** By then all programmes have ended. */
export const ENDED_MS = 3 * DAY_MS;

/** What was found in a guide, by the keys of the channels. */
export interface ReadGuide {
  readAt: number;
  /** What the guide calls each channel that it has. */
  channels: ReadonlyMap<string, string>;
  /** By how many hours the programmes of a channel are moved, if they are. */
  shifts: ReadonlyMap<string, number>;
  /** The number of the list whose channels were looked for. */
  list: number;
}
/** Keys are providers' words, which are no names for the members of an object. */
interface StoredGuide {
  readAt: number;
  channels: [key: string, name: string][];
  shifts: [key: string, hours: number][];
  /** Earlier versions stored none. */
  list?: number;
}
interface StoredList {
  readAt: number;
  number: number;
  /** Earlier versions stored only the first two. Several groups are written as in an M3U list: "France;4K". */
  channels: [key: string, since: number, id?: number, name?: string, group?: string][];
}
interface StoredWithout {
  readAt: number;
  found: [key: string, at: number][];
}
export interface ListProgramme {
  title: string;
  description: string;
  start: string;
  end: string;
}

/** What has been read of a playlist's guides. */
export class GuideRecords {
  readonly #store: GuideStore;
  readonly #prefix: string;
  /** By key, the latest first. */
  #guides: ReadonlyMap<string, ReadGuide>;
  /** The channels for which no guide has programmes, and when that was found. */
  readonly #without: Map<string, number>;
  /** Lists are counted, and each channel has the number of the first one that had it. */
  #list: { number: number; channels: ReadonlyMap<string, number> };

  constructor(store: GuideStore, playlist: number) {
    this.#store = store;
    this.#prefix = `${playlist}/`;
    const names = store.names().filter((name) => name.startsWith(this.#prefix));
    const guides = names.flatMap((name): [string, ReadGuide][] => {
      const key = name.slice(this.#prefix.length);
      const guide =
        key.includes('/') || key === WITHOUT || key === LIST ? undefined : store.get<StoredGuide>(name);
      if (!guide) return [];
      const { readAt, channels, shifts, list = 0 } = guide;
      return [[key, { readAt, channels: new Map(channels), shifts: new Map(shifts), list }]];
    });
    this.#guides = latestFirst(guides);
    this.#without = new Map(store.get<StoredWithout>(this.#prefix + WITHOUT)?.found);
    const list = store.get<StoredList>(this.#prefix + LIST);
    this.#list = {
      number: list?.number ?? 0,
      channels: new Map(list?.channels.map(([key, since]) => [key, since])),
    };
  }

  get guides() {
    return this.#guides;
  }

  /** The programmes of a channel that have not ended, with the guide that has them. */
  programmesOf(channel: string) {
    const now = Date.now() / 1000;
    for (const [key, { channels, shifts, readAt }] of this.#guides) {
      const name = channels.get(channel);
      if (name === undefined) continue;
      const shift = HOUR_S * (shifts.get(channel) ?? 0);
      const stored = this.#store.get<GuideProgramme[]>(`${this.#prefix}${key}/${name}`) ?? [];
      const programmes = stored
        .map((one) => ({ ...one, start: one.start + shift, stop: one.stop + shift }))
        .filter(({ stop }) => stop > now);
      if (programmes.length > 0)
        return { key, isCurrent: isYoungerThan(KEPT_MS, readAt), programmes: programmes.map(describe) };
    }
    return undefined;
  }

  /** The channels with such a programme, now or next, as far as guides have been read. */
  async showing(isMeant: (title: string) => boolean) {
    const guides = [...this.#guides];
    const shown = new Map<string, ReadonlyMap<string, readonly HourProgramme[]>>();
    const found = [];
    for (const row of this.#store.get<StoredList>(this.#prefix + LIST)?.channels ?? []) {
      const [key, , streamId, name, group = ''] = row;
      const [guide, read] = guides.find(([, { channels }]) => channels.has(key)) ?? [];
      if (!guide || !read || streamId === undefined || !name) continue;
      const shift = HOUR_S * (read.shifts.get(key) ?? 0);
      const place = `${guide} ${shift}`;
      if (!shown.has(place)) {
        // A list can name a hundred guides, and move channels by several hours. Others are answered in between.
        await breathe();
        shown.set(place, this.#shownAt(guide, Date.now() / 1000 - shift));
      }
      const coming = shown.get(place)!.get(read.channels.get(key)!);
      if (!coming?.some(({ title }) => isMeant(title))) continue;
      const programmes = coming.map(({ title, start }) => ({ title, start: 1000 * (start + shift) }));
      found.push({ streamId, name, group, programmes });
    }
    return found;
  }

  /** What each channel of a guide shows then, and next. */
  #shownAt(guide: string, time: number) {
    const hour = this.#store.get<HourProgramme[]>(`${this.#prefix}${guide}/${hourRecord(time)}`);
    const shown = new Map<string, HourProgramme[]>();
    for (const programme of hour ?? []) {
      if (programme.stop <= time) continue;
      const others = shown.get(programme.channel);
      if (!others) shown.set(programme.channel, [programme]);
      else if (others.length === 1) others.push(programme);
    }
    return shown;
  }

  /** Whether it was found within the last hours that no guide has programmes of this channel. */
  isWithout = (channel: string) => isYoungerThan(KEPT_MS, this.#without.get(channel) ?? 0);

  putProgrammes(guide: string, name: string, programmes: RecordedProgrammes) {
    return this.#store.put(`${this.#prefix}${guide}/${name}`, programmes);
  }

  /** Forgets the channels that the guide no longer has. */
  async putGuide(key: string, guide: Omit<ReadGuide, 'list'>) {
    const { readAt, channels, shifts } = guide;
    const list = this.#list.number;
    this.#guides = latestFirst([...this.#guides, [key, { ...guide, list }]]);
    const stored: StoredGuide = { readAt, channels: [...channels], shifts: [...shifts], list };
    await this.#store.put(this.#prefix + key, stored);
    const start = `${this.#prefix}${key}/`;
    const used = new Set([...channels.values()].map((name) => start + name));
    const held = this.#store.names().filter((name) => name.startsWith(start));
    const latest = [...shifts.values()].reduce((most, hours) => Math.max(most, hours), 0);
    const first = start + hourRecord(Date.now() / 1000 - HOUR_S * latest);
    const isKept = (name: string) =>
      used.has(name) || (isHourRecord(name.slice(start.length)) && name >= first);
    await this.#store.remove(held.filter((name) => !isKept(name)));
  }

  /** Called with the channels of each list that is read. */
  async putList(listed: readonly ListedChannel[]) {
    const former = this.#list.channels;
    const number = this.#list.number + 1;
    const channels = new Map(listed.map(({ key }) => [key, former.get(key) ?? number]));
    this.#list = { number, channels };
    const rows = listed.map(({ key, id, names, groups }): StoredList['channels'][number] => [
      key,
      channels.get(key)!,
      id,
      names[0] ?? '',
      groups.join(';'),
    ]);
    const stored: StoredList = { readAt: Date.now(), number, channels: rows };
    await this.#store.put(this.#prefix + LIST, stored);
  }

  /** Whether the provider has added the channel since the guide was read. Nobody has looked for it there. */
  isNewFor({ list }: ReadGuide, channel: string) {
    return (this.#list.channels.get(channel) ?? 0) > list;
  }

  async putWithout(found: ReadonlyMap<string, number>) {
    if (found.size === 0) return;
    for (const [channel, at] of found) this.#without.set(channel, at);
    for (const [channel, at] of this.#without) if (!isYoungerThan(KEPT_MS, at)) this.#without.delete(channel);
    const stored: StoredWithout = { readAt: Date.now(), found: [...this.#without] };
    await this.#store.put(this.#prefix + WITHOUT, stored);
  }

  /** Removes the guides whose programmes have all ended. */
  async removeEnded() {
    this.#guides = new Map([...this.#guides].filter(([, { readAt }]) => isYoungerThan(ENDED_MS, readAt)));
    await removeEnded(this.#store, this.#prefix);
  }
}

/** Removes what was read so long ago that all programmes have ended. */
export function removeEnded(store: GuideStore, prefix = '') {
  const isKept = rememberWords((guide) =>
    isYoungerThan(ENDED_MS, store.get<{ readAt: number }>(guide)?.readAt ?? 0),
  );
  const names = store.names().filter((name) => name.startsWith(prefix));
  // The programmes of a channel lie below the guide in which they were.
  return store.remove(names.filter((name) => !isKept(name.split('/', 2).join('/'))));
}

/** No guide has so short a key. */
const WITHOUT = 'without';
const LIST = 'list';

const latestFirst = (guides: Iterable<[string, ReadGuide]>): ReadonlyMap<string, ReadGuide> =>
  new Map([...new Map(guides)].sort(([, one], [, other]) => other.readAt - one.readAt));

const describe = ({ title, description, start, stop }: GuideProgramme): ListProgramme => ({
  title,
  description,
  start: new Date(start * 1000).toISOString(),
  end: new Date(stop * 1000).toISOString(),
});

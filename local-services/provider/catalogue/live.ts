import { channel, pick, THEMES, type WorldChannel } from '../../world.ts';
import type { Category } from './categories.ts';
import { COUNTRY_MARKS, LIVE_QUALITY_MARKS, type Quality, sectionHead, THEME_WORDS } from './marks.ts';

export interface LiveStream {
  number: number;
  name: string;
  categoryId: number;
  quality: Quality;
  isAdult: boolean;
  /** How many days back it can be replayed. */
  archiveDays: number;
  guideId: string | null;
  /**
   * The first listed country's channels fill a new viewer's first screen, so they have none of the deliberate flaws.
   */
  isTidy: boolean;
  /** Null for a section heading, which only looks like a channel. */
  channel: WorldChannel | null;
}

/** Streams per channel: several qualities, and often a backup. */
const VERSIONS = 4;
const FIRST_HEAD = 900_000;
const FIRST_ADULT = 950_000;
const ADULT_STREAMS = 6;
export const ADULT_CHANNELS = 190;
const ARCHIVE_DAYS = 3;

const countries: WorldChannel[] = [];
for (let station = 0; ; station++) {
  const first = channel(station * THEMES.length);
  if (first.country === countries[0]?.country) break;
  countries.push(first);
}

const CATEGORIES = countries.length * THEMES.length;

/**
 * Those of the given language come first, or of English if no country speaks it. Without a language, the
 * countries keep their order.
 */
export function liveCategories(language: string | undefined): Category[] {
  const first = language && countries[firstCountry(language)]!.language;
  const inOrder = [...countries.entries()].sort(
    ([, one], [, other]) => Number(other.language === first) - Number(one.language === first),
  );
  const categories = inOrder.flatMap(([at, { country, language }]) =>
    THEMES.map((theme, place) => ({
      id: at * THEMES.length + place + 1,
      name: COUNTRY_MARKS[country]!.mark + THEME_WORDS[language]![theme],
    })),
  );
  return [...categories, { id: ADULT_CHANNELS, name: 'XXX | ADULTS 18+' }];
}

function firstCountry(language: string | undefined): number {
  if (language === undefined) return 0;
  const found = countries.findIndex((country) => country.language === language);
  return found < 0 ? firstCountry('en') : found;
}

/** Yields the streams ordered by category, as real providers do. */
export function* liveStreams(
  channels: number,
  language: string | undefined,
  categoryId?: number,
): Generator<LiveStream> {
  const first = firstCountry(language);
  for (const { id } of liveCategories(language)) {
    if (id === ADULT_CHANNELS) continue;
    if (categoryId !== undefined && id !== categoryId) continue;
    if (id <= channels) yield head(id);
    for (let index = id - 1; index < channels; index += CATEGORIES) {
      for (let version = 0; version < VERSIONS; version++) yield stream(index, version, first);
    }
  }
  if (categoryId !== undefined && categoryId !== ADULT_CHANNELS) return;
  for (let number = FIRST_ADULT; number < FIRST_ADULT + ADULT_STREAMS; number++) yield adult(number);
}

/** The number of a channel's best stream, by which clients list the channel. */
export function bestStreamOf(channelIndex: number, language: string | undefined) {
  const first = firstCountry(language);
  const extra = stream(channelIndex, VERSIONS - 1, first);
  return (extra.quality === '4K' ? extra : stream(channelIndex, 0, first)).number;
}

/** `number` starts at 1. */
export function liveStream(
  channels: number,
  language: string | undefined,
  number: number,
): LiveStream | null {
  if (number >= FIRST_ADULT && number < FIRST_ADULT + ADULT_STREAMS) return adult(number);
  const isHead = number > FIRST_HEAD && number <= FIRST_HEAD + Math.min(channels, CATEGORIES);
  if (isHead) return head(number - FIRST_HEAD);
  const [index, version] = [Math.floor((number - 1) / VERSIONS), (number - 1) % VERSIONS];
  return index >= 0 && index < channels ? stream(index, version, firstCountry(language)) : null;
}

function stream(index: number, version: number, first: number): LiveStream {
  const about = channel(index);
  const station = Math.floor(index / THEMES.length);
  const isTidy = station % countries.length === first;
  // The even forms use ordinary quality labels and mixed case.
  const form = isTidy ? (station === first ? 2 : 0) : pick(4, station, 50);
  const isExtra = version === 3;
  const quality = (['FHD', 'HD', 'SD'] as const)[version] ?? (form < 2 ? '4K' : 'HD');
  const name = form % 2 ? about.name.toUpperCase() : about.name;
  const extra = !isExtra || form < 2 ? '' : form === 2 ? ' (Backup)' : ' HEVC BKP';
  const mark = isTidy || pick(9, station, 51) === 0 ? '' : COUNTRY_MARKS[about.country]!.mark;
  // Some names have stray spaces, as if typed by hand.
  const blanks = !isTidy && pick(23, index, version, 52) === 0 ? ' ' : '';
  return {
    number: index * VERSIONS + version + 1,
    name: `${mark}${blanks}${name}${LIVE_QUALITY_MARKS[quality][form]}${extra}${blanks}`,
    categoryId: (index % CATEGORIES) + 1,
    quality,
    isAdult: false,
    archiveDays: version < 2 && pick(3, index, 53) > 0 ? ARCHIVE_DAYS : 0,
    guideId: version === 2 && pick(4, index, 54) === 0 ? null : about.guideId,
    isTidy,
    channel: about,
  };
}

function head(categoryId: number): LiveStream {
  const { country } = countries[Math.floor((categoryId - 1) / THEMES.length)]!;
  const theme = THEMES[(categoryId - 1) % THEMES.length]!;
  return {
    number: FIRST_HEAD + categoryId,
    name: sectionHead(`${COUNTRY_MARKS[country]!.name} ${theme.toUpperCase()}`),
    categoryId,
    quality: 'SD',
    isAdult: false,
    archiveDays: 0,
    guideId: null,
    isTidy: false,
    channel: null,
  };
}

function adult(number: number): LiveStream {
  const about = channel(number);
  return {
    number,
    name: `XXX: ${about.name.split(' ')[0]} After Dark HD`,
    categoryId: ADULT_CHANNELS,
    quality: 'HD',
    isAdult: true,
    archiveDays: 0,
    guideId: null,
    isTidy: false,
    channel: about,
  };
}

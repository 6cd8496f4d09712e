import { MINUTE_MS } from '../durations.ts';
import { FIXTURE_MS, fixturesBetween, hasFixtures } from '../fixtures.ts';
import { LANGUAGES, type Language } from '../words.ts';
import {
  airedSeasons,
  channel,
  film,
  isReleased,
  person,
  pick,
  placeName,
  series,
  type Title,
  type WorldChannel,
} from '../world.ts';

export interface Programme {
  start: number;
  stop: number;
  title: string;
  description: string;
}

const FIRST_COUNTRY = channel(0).country;
const BLOCK_SECONDS = 6 * 3600;
/** Minutes of the programmes in a quarter of a day. */
const PATTERNS = [
  [30, 90, 120, 60, 60],
  [60, 60, 30, 30, 120, 60],
  [120, 120, 60, 60],
  [45, 45, 90, 60, 120],
  [15, 45, 60, 90, 30, 120],
];
const FIXTURE_PATTERN = Array<number>(3).fill(FIXTURE_MS / MINUTE_MS);
/** "*" stands for a town. */
const NEWS: Record<string, string[]> = {
  fr: ['Le journal de *', 'En direct de *', 'Le grand débat à *', 'Enquête à *', 'La semaine à *'],
  en: ['* News Hour', 'Live from *', 'The * Debate', 'Inside *', 'This Week in *'],
  es: ['Noticias de *', 'En directo desde *', 'Debate en *', 'La semana en *'],
  pt: ['Jornal de *', 'Em direto de *', 'Debate em *', 'A semana em *'],
  ar: ['أخبار *', 'مباشر من *', 'حوار في *', 'أسبوع في *'],
  de: ['Nachrichten aus *', 'Live aus *', 'Streitgespräch in *', 'Die Woche in *'],
  it: ['Telegiornale di *', 'In diretta da *', 'Dibattito a *', 'La settimana a *'],
};
const MATCH: Record<string, string> = {
  fr: 'Football : ',
  en: 'Football: ',
  es: 'Fútbol: ',
  pt: 'Futebol: ',
  ar: 'كرة القدم: ',
  de: 'Fußball: ',
  it: 'Calcio: ',
};

/**
 * Guides name some channels without telling their programmes. Those on a new viewer's first screen have some.
 */
const isUntold = (channel: WorldChannel) =>
  channel.country !== FIRST_COUNTRY && !hasFixtures(channel) && pick(12, channel.index, 82) === 0;

/** What runs on a channel at any time, past or to come. Times are in seconds since 1970. */
export function* programmes(channel: WorldChannel, from: number, to: number): Generator<Programme> {
  if (isUntold(channel)) return;
  for (let block = Math.floor(from / BLOCK_SECONDS); block * BLOCK_SECONDS < to; block++) {
    let start = block * BLOCK_SECONDS;
    const pattern = hasFixtures(channel)
      ? FIXTURE_PATTERN
      : PATTERNS[pick(PATTERNS.length, channel.index, block, 80)]!;
    for (const [at, minutes] of pattern.entries()) {
      const stop = start + minutes * 60;
      if (stop > from && start < to)
        yield { start, stop, ...(fixtureAt(channel, start) ?? about(channel, block * 8 + at)) };
      start = stop;
    }
  }
}

/** The match that the backend's agenda announces for this channel and time. */
function fixtureAt(channel: WorldChannel, seconds: number) {
  if (!hasFixtures(channel)) return null;
  const fixture = fixturesBetween(seconds * 1000, seconds * 1000 + 1).find(
    ({ competition }) => competition.channel?.index === channel.index,
  );
  if (!fixture) return null;
  const { competition, title, venue } = fixture;
  return { title: `${competition.name} : ${title}`, description: `${title}. ${venue}.` };
}

function about(channel: WorldChannel, programme: number) {
  const choice = pick(400, channel.index, programme, 81);
  const language: Language = LANGUAGES.find((one) => one === channel.language) ?? 'en';
  const players = `${placeName(choice)} - ${placeName(choice + 401)}`;
  const star = person(choice).name;
  switch (channel.theme) {
    case 'news': {
      const titles = NEWS[channel.language]!;
      return {
        title: titles[choice % titles.length]!.replace('*', placeName(choice, language)),
        description: `${placeName(choice)}, ${placeName(choice + 7)}.`,
      };
    }
    case 'sport':
      return { title: MATCH[channel.language]! + players, description: players };
    case 'music':
      return { title: `${star} Live`, description: `${star}, ${placeName(choice)}.` };
    case 'film': {
      const title = nextReleased(film, choice);
      return { title: title.names[language], description: `${title.year}. ${star}.` };
    }
    default: {
      const title = nextReleased(series, choice);
      const aired = airedSeasons(title);
      const season = choice % aired.length;
      const mark = `S${season + 1} E${1 + (choice % Math.min(6, aired[season]!))}`;
      return { title: title.names[language], description: `${mark}. ${star}.` };
    }
  }
}

function nextReleased(describe: (index: number) => Title, index: number): Title {
  const title = describe(index);
  return isReleased(title) ? title : nextReleased(describe, index + 1);
}

import { BLANK_RUNS } from '../blanks.ts';
import { replaceGroups } from '../bracket_groups.ts';
import { applyChannelAliases } from './aliases.ts';
import { latinLetters } from './latin_letters.ts';
import { normaliseChannelText } from './match_text.ts';
import { readChannelName } from './provider_name.ts';

export interface ParsedChannelName {
  /** See `channelOwnName`. */
  ownName: string;
  /** Equal for all streams of one channel in one country: "bein sports 1". */
  key: string;
  /** The requested country, or else the one found in the name. */
  country: string | null;
  /** A copy that runs an hour or two late. */
  isTimeshift: boolean;
  /** The family of numbered sports channels to which this one belongs: "bein sports". */
  familyBase: string | null;
  number: string | null;
}

const IS_TIMESHIFT = /(^|[\s(])\+ ?[12]\s*(h|\))?\s*$|\btimeshift\b|\(\+1\)/i;
/** "Live" belongs to the name of some: "MTV" and "MTV Live" are two channels. */
const NOISE_WORDS =
  /\b(h ?26[45]|hevc|backup|bkp|repuesto|alt|multi(screen)? audio|audio|vip|raw|fps|\d{2,3} ?fps|1080[pi]?|720[pi]?|2160p?|4k|uhd|fhd|hd|sd|low|hq|lq|hdr|dolby|exclusive|exclusif|chaine exclusive|direct|(?<!\b(?:mtv|mezzo|canal\+|c more|sport) )live|en direct|\d{3,4}p|tv ?hd|plus ?hd)\b/g;
/** Channels whose own name begins with a country. */
const IS_NATIONAL = /^(france ?\d|france (info|tv|o)|italia 1|canada ?(hd)?$)/;
const NUMBERS = ['one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine'];
/** "BBC One" is "BBC 1". Names that begin with such a word keep it. */
const NUMBER_WORDS = new RegExp(`(?<=\\p{L} )(?:${NUMBERS.join('|')})\\b`, 'gu');
const IS_SPORTS_FAMILY =
  /^(dazn|bein sports|bein sports max|sport tv|eleven sports|tsn|eurosport|sky sports|tnt sports|rmc sport|canal\+ sport|movistar laliga|movistar liga de campeones|espn|sportsnet|setanta sports|arena sport|supersport|premier sports|viaplay sports|nova sport|cosmote sport|polsat sport|ziggo sport|dazn laliga|star sports|star sports select|sony sports ten|sky sport)$/;

const COUNTRY_WORDS = new Map(
  Object.entries({
    FR: 'france fr',
    PT: 'portugal pt',
    CA: 'canada ca',
    US: 'usa us',
    GB: 'uk',
    ES: 'espana spain es',
    BR: 'brasil brazil br',
    BE: 'belgique belgium be',
    DE: 'deutschland germany de',
    IT: 'italia italy it',
    CH: 'suisse ch',
    NL: 'nl',
    SE: 'se',
    TR: 'turkey turkiye',
    QA: 'mena arabia',
    IN: 'india ind',
    PK: 'pakistan pak pk',
    BD: 'bangladesh bd',
    AU: 'australia au',
    NZ: 'nz',
    ZA: 'za',
  }).flatMap(([code, words]) => words.split(' ').map((word) => [word, code] as const)),
);

export function parseChannelName(name: string, countryHint: string | null = null): ParsedChannelName {
  const ownName = channelOwnName(name);
  const text = comparableText(ownName);
  const words = text.split(' ');
  const { kept, country } = splitCountryWords(words, countryHint);
  let key = (kept.length < words.length && kept.join(' ')) || text;
  key = key.replace(/^bein sports france (\d)$/, 'bein sports $1');
  const number = / (\d+)$/.exec(key)?.[1] ?? null;
  const family = number === null ? key : key.slice(0, -number.length - 1);
  const familyBase = IS_SPORTS_FAMILY.test(family) ? family : null;
  return { ownName, key, country, isTimeshift: IS_TIMESHIFT.test(ownName), familyBase, number };
}

/**
 * The key by which names from anywhere find a channel, in any script: "FR: Canal+ HD" and
 * "Canal Plus" are "canal+".
 */
export const channelMatchKey = (name: string | null | undefined) => (name ? parseChannelName(name).key : '');

/** "VIP: [UK] ", "EX-YU: " or "FR - ": the sections under which a provider files a channel. */
const SECTIONS =
  /^\s*(?:(?:\|[^|]{1,12}\||\[[^\]]{1,12}\]|(?:[A-Z]{2,7}(?:-[A-Z]{2,10})?|[a-z]{2,3}) ?[:|]|[A-Z]{2} -(?= ))\s*(?=[^\s|]))+/;

/** The name of a channel without sections and square brackets: "VIP: [UK] Sky One [50FPS]" is "Sky One". */
export function channelOwnName(name: string) {
  const { name: plain } = readChannelName(name);
  return replaceGroups(plain.replace(SECTIONS, ''), '[]', ' ').replace(BLANK_RUNS, ' ').trim() || plain;
}

const BETWEEN_LETTER_AND_DIGIT = /(?<=\d)(?=\p{L})|(?=\d)(?<=[\p{L}+])/gu;

/** Only letters, digits and "+", with families of channels spelled in one way. */
function comparableText(name: string) {
  const base = latinLetters(normaliseChannelText(name));
  const aliased = applyChannelAliases(base);
  const words = aliased
    .replace(BETWEEN_LETTER_AND_DIGIT, ' ')
    .replace(NOISE_WORDS, ' ')
    .replace(/[^\p{L}\p{N}\p{M}+ ]+/gu, ' ');
  const plain = collapse(words);
  // What was left out can have stood within an alias, but most names have not changed.
  return collapse(plain === base ? aliased : applyChannelAliases(plain)).replace(NUMBER_WORDS, (word) =>
    String(NUMBERS.indexOf(word) + 1),
  );
}

function splitCountryWords(words: readonly string[], countryHint: string | null) {
  let country = countryHint;
  const isNational = () => IS_NATIONAL.test(words.slice(0, 2).join(' '));
  const kept = words.filter((word, i) => {
    const named = COUNTRY_WORDS.get(word);
    if (!named || words.length < 2 || (i === 0 && isNational())) return true;
    // "Liga de Campeones": a Spanish word unless it ends the name or stands before the channel's number.
    if (word === 'de' && i < words.length - 1 && !/^\d+$/.test(words[i + 1]!)) return true;
    country ??= named;
    return false;
  });
  return { kept, country };
}

const collapse = (text: string) => text.replace(BLANK_RUNS, ' ').trim();

import { isDecorated, plainCapitals, unifyDividers } from '../plain_letters.ts';
import { rememberWords } from '../remembered_words.ts';

/** What a provider's name for one stream of a channel says. */
export interface ChannelReading {
  /** The name of the channel without what only describes the stream: "┃DE┃ RTL ᴴᴰ [50FPS]" is "|DE| RTL". */
  name: string;
  /** Equal for all streams of a channel. */
  key: string;
  /** A label such as "FHD". Null when the name tells no resolution, and neither HEVC nor RAW. */
  quality: string | null;
  isBackup: boolean;
}

const CODEC = 'hevc|[hx]26[45]|avc|av1|mpeg-?[24]|(?:8|10)bit';
const CERTAIN = `[uqf]hd\\+*|\\d{3,4}[pi]\\d*|${CODEC}|\\d+fps|bkp|backup|yedek|hdr(?:10)?\\+?`;
const UNCERTAIN =
  'hd\\+*|[248]k(?:[56]0)?\\+*|sd|3840|2160|1080|720|480|raw|low|[lh]q|bk\\d?|ultra|multi|secours|sdr|dolby|atmos|exclus(?:ive)?|r[ée]solution|rec';
/** Words that describe a stream wherever they stand. */
const IS_CERTAIN = new RegExp(`^(?:${CERTAIN})$`, 'i');
/** These also do at the end of a name. In "ONE HD MUSIC" they belong to it. */
const IS_MARK = new RegExp(`^(?:${CERTAIN}|${UNCERTAIN})$`, 'i');
/**
 * What may follow a quality without making it part of the name: "beIN SPORTS HD 1",
 * "Sky One HD +1", "RTL HD DE".
 */
const MAY_FOLLOW_MARKS = /^(?:[+-]?\d{1,3}h?|(?!TV)[A-Z]{2}|\|[A-Z]{2}\|)$/;
const REMARK = /^(?:geo[ -]?blocked|not 24\/7|offline|vip|multi[ -](?:audio|subs?)|[ab]|alt)$/i;
/** These only praise a stream when they are raised: "TF1 ᵛⁱᵖ". */
const RAISED_WORDS = /(?<=\S )[ʰ-ʸᴬ-ᵪᶜ-ᶿⁱⁿⱽ]+(?!\S)/gu;
const IS_PRAISE = /^(?:vip|gold|org|original|premium|live|new|(?![hsl][dq])[a-z]{2})$/i;

const RAISED_NUMBER = /(?<![\p{L}\p{N}])[⁺⁰¹²³⁴-⁹]+(?![\p{L}\p{N}])/gu;
/** Most names have nothing that the spellings below change, and one test is faster than many replacements. */
const MAY_NEED_SPELLING =
  /[\u200b\u200e\u200f\u2060\ufeff⁺&\t\n\r\u00a0_▀▄./⁰¹²³⁴-⁹]|\S-\S| {2}|\sfps|(?:full|ultra)\s?hd|back\sup|hd\d|[dk] [56]0|low net|;|canal \+|\|\w+ ?$/i;
const SPELLINGS: readonly (readonly [pattern: RegExp, spelling: string])[] = [
  [/&#0?39;/g, "'"],
  [/&amp;/g, '&'],
  [/[\u200b\u200e\u200f\u2060\ufeff]/g, ''],
  [/[\s_▀▄]+/g, ' '],
  [/\bfull[ -]?hd\b/gi, 'FHD'],
  [/\bultra[ -]?hd\b/gi, 'UHD'],
  [/\bh\.(?=26[45]\b)/gi, 'H'],
  [/\b(\d{2,3}) fps\b/gi, '$1FPS'],
  [/\bback up\b/gi, 'BACKUP'],
  [/\blow net\b/gi, 'LOW'],
  [/^([A-Z]{2}(?:-[A-Z]{2,9})?);(?= )/, '$1:'],
  // "FHD 50"
  [/\b([uf]?hd|[48]k) [56]0(?! ?fps|\w)/gi, '$1'],
  // "HD²", and "beIN SPORTS HD1"
  [/\b([uf]?hd)[¹²³⁴-⁹]+/gi, '$1'],
  [/\b([uf]?hd)(?=\d\b)/gi, '$1 '],
  [/\bcanal \+/gi, 'CANAL+'],
  // "TF1|HD"
  [new RegExp(`\\|(?=(?:${CERTAIN}|hd|[48]k|sd|raw) ?$)`, 'gi'), ' '],
  // "Sport-HD", "HD/RAW"
  [new RegExp(`[-/.](?=(?:${CERTAIN}|hd|[48]k|sd|raw)(?![\\p{L}\\p{N}]))`, 'giu'), ' '],
];

const COUNTRY_BEHIND = /^[([]((?!TV)[A-Z]{2})[)\]]$/;
/** Pairs of brackets, and words. */
const TOKENS = /\([^()]*\)|\[[^[\]]*\]|[^\s()[\]]+/g;
const HAS_NAME = /[\p{L}\p{N}]/u;
const wordOf = (token: string) =>
  /^\w+$/.test(token) ? token : token.replace(/^[^\p{L}\p{N}]+|(?<![^\p{L}\p{N}+])[^\p{L}\p{N}+]+$/gu, '');

/** What a token says by itself. */
const factsOf = rememberWords((token) => {
  const word = wordOf(token);
  return {
    word,
    key: keyOf(token),
    hasName: HAS_NAME.test(token),
    isGroup: /^[([]/.test(token),
    isMark: IS_MARK.test(word),
    isCertainMark: IS_CERTAIN.test(word),
    isVip: /^vip$/i.test(word),
    mayFollowMarks: MAY_FOLLOW_MARKS.test(token),
    isSection: /^[|([]|[|:]$/.test(token),
    isCode: /^[A-Z]{2}$/.test(token),
  };
});
type TokenFacts = ReturnType<typeof factsOf>;

export function readChannelName(name: string): ChannelReading {
  const marks: string[] = [];
  const plain = isDecorated(name) ? plainCapitals(withoutPraise(name)) : name;
  const text = unifyDividers(spelledPlainly(plain)).trim();
  const tokens = tokensOf(withoutSectionMarks(text, marks));
  const allFacts = tokens.map(factsOf);
  const first = firstNameToken(tokens, allFacts);
  const isMarkAt = (place: number) => place !== first && allFacts[place]?.isMark === true;
  const kept: string[] = [];
  const keys: string[] = [];
  let countryBehind: string | undefined;
  let isEnd = true;
  for (let at = tokens.length - 1; at >= 0; at--) {
    const token = tokens[at]!;
    const facts = allFacts[at]!;
    const group = facts.isGroup ? withoutGroupMarks(token, marks) : null;
    if (group !== null) {
      if (!group) continue;
      kept.push(group);
      const country = at > first && keys.length === 0 ? COUNTRY_BEHIND.exec(group)?.[1] : undefined;
      if (country) countryBehind = keyOf(country);
      else keys.push(keyOf(group));
      continue;
    }
    // "MBC DRAMA +" is another channel than "MBC DRAMA".
    if (token === '+' && isEnd && at > first && !isMarkAt(at - 1)) {
      kept.push(token);
      keys.push(token);
      continue;
    }
    if (!facts.hasName) {
      if (!isEnd && at > 0) kept.push(token);
      // "BBC ONE HD ◉ LONDON"
      isEnd ||= isMarkAt(at - 1);
      continue;
    }
    // "TF1 FHD VIP"
    const isMark = at !== first && (facts.isMark || (facts.isVip && isMarkAt(at - 1)));
    // "ARTE HD 4K Astra": two of them describe a stream wherever they stand.
    if (isMark && (isEnd || facts.isCertainMark || isMarkAt(at - 1) || isMarkAt(at + 1))) {
      marks.push(facts.word);
      continue;
    }
    isEnd &&= facts.mayFollowMarks;
    kept.push(token);
    if (!isMark) keys.push(facts.key);
  }
  // "TF1 (FR)" is "FR: TF1".
  if (countryBehind) keys.push(countryBehind);
  return {
    name: kept.reverse().join(' ') || name.trim(),
    key: keys.reverse().join(' ').replace(' +', '+') || name.trim().toLowerCase(),
    ...qualityOf(marks.join(' ')),
  };
}

const tokensOf = (text: string) =>
  // Most names have neither brackets nor long gaps, and are split in a third of the time.
  /[()[\]]|\s{2}|[^\S ]|^\s|^$/.test(text) ? (text.match(TOKENS) ?? []) : text.split(' ');

/** "Nova TVʰᵈ" */
const RAISED_QUALITY = /(?<=[\p{Lu}\p{Ll}\p{Lo}])(?=[ᶠᵘ]?ʰᵈ(?!\S))/u;

const withoutPraise = (name: string) =>
  name
    .replace(RAISED_QUALITY, ' ')
    .replace(RAISED_WORDS, (word) => (IS_PRAISE.test(plainCapitals(word)) ? '' : word));

function spelledPlainly(name: string) {
  if (!MAY_NEED_SPELLING.test(name)) return name;
  const text = name.replace(RAISED_NUMBER, (digits) => digits.normalize('NFKC'));
  return SPELLINGS.reduce((plain, [pattern, spelling]) => plain.replace(pattern, spelling), text);
}

const keyOf = (text: string) =>
  text
    .toLowerCase()
    .replace(/[\s|:-]+/g, ' ')
    .trim();

/** The channel's own first word, after "FR:", "|UK|", "US -" or "[DE]", and after "HEVC FHD". */
function firstNameToken(tokens: readonly string[], facts: readonly TokenFacts[]) {
  const isName = ({ hasName, isSection, isCode }: TokenFacts, at: number) =>
    hasName && !isSection && !(isCode && /^[-|:]$/.test(tokens[at + 1] ?? ''));
  const first = Math.max(facts.findIndex(isName), 0);
  if (!facts[first]?.isCertainMark) return first;
  const behindMarks = facts.findIndex(
    ({ isMark, isGroup, word }, at) => at > first && !isMark && !isGroup && /\p{L}/u.test(word),
  );
  return behindMarks < 0 ? first : behindMarks;
}

/** Takes the quality off a section: "|FR HD| TF1" is "|FR| TF1", "4K: TF1" is "TF1". */
const withoutSectionMarks = (text: string, marks: string[]) =>
  text.replace(/^(\|? ?)([^|:]{2,12}?)( ?[|:])(?= ?[\p{L}\p{N}])/u, (all, open, section: string, close) => {
    const marked = readMarkedSection(section);
    if (!marked) return all;
    marks.push(...marked.marks);
    return marked.country ? open + marked.country + close : '';
  });

/** Null for a section without marks, and for one that says more than the country. */
const readMarkedSection = rememberWords((section) => {
  // "|.UK.FHD|"
  const words = section.split(/[ .]+/).filter(Boolean);
  const [country, ...others] = words.filter((word) => !IS_MARK.test(word));
  const marks = words.filter((word) => IS_MARK.test(word));
  const isPlain = marks.length === 0 && !section.includes('.');
  return isPlain || others.length > 0 || (country && !/^[a-z]{2}$/i.test(country))
    ? null
    : { country, marks };
});

/**
 * Keeps what tells channels of one name apart, such as "(Tamil)", "(+1)" or "[UK]".
 * Empty when nothing is left.
 */
function withoutGroupMarks(group: string, marks: string[]) {
  const content = group.slice(1, -1).trim();
  if (REMARK.test(content)) {
    if (/^(?:b|alt)$/i.test(content)) marks.push('BACKUP');
    return '';
  }
  const rest: string[] = [];
  for (const word of content.split(' ')) (IS_MARK.test(wordOf(word)) ? marks : rest).push(word);
  const text = rest.join(' ');
  return /\p{L}|\/|(?<!\d)[+-]\d/u.test(text) ? group[0] + text + group.at(-1) : '';
}

const QUALITIES: readonly (readonly [label: string, pattern: RegExp])[] = [
  ['4K', /\b(?:[48]k|uhd|2160[pi]?|3840p|4320p)/i],
  ['FHD+', /\bfhd\+/i],
  ['FHD', /\b(?:[fq]hd|2k|1080|1440)/i],
  ['HD', /\b(?:hd|720)/i],
  ['SD', /\b(?:sd|lq|low|576|540|480|360|240)/i],
  // These have a resolution that the name does not tell.
  ['RAW', /\braw\b/i],
  ['HEVC', /\b(?:hevc|[hx]265)\b/i],
];

const qualityOf = rememberWords((marks) => ({
  quality: QUALITIES.find(([, pattern]) => pattern.test(marks))?.[0] ?? null,
  isBackup: /\b(?:bkp|bk\d?|backup|yedek|secours)\b/i.test(marks),
}));

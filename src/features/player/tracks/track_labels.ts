import type { Track } from '#platform/contract.ts';

/** Each language's own name, by its two- and three-letter codes. */
const LANGUAGES = Object.entries({
  'fr fre fra': 'Français',
  'en eng': 'English',
  'es spa': 'Español',
  'de ger deu': 'Deutsch',
  'it ita': 'Italiano',
  'pt por': 'Português',
  'nl dut nld': 'Nederlands',
  'ar ara': 'العربية',
  'zh chi zho': '中文',
  'ja jpn': '日本語',
  'ko kor': '한국어',
  'ru rus': 'Русский',
  'tr tur': 'Türkçe',
  'pl pol': 'Polski',
  'sv swe': 'Svenska',
  'no nor': 'Norsk',
  'da dan': 'Dansk',
  'fi fin': 'Suomi',
  'ro rum ron': 'Română',
  'cs cze ces': 'Čeština',
  'hu hun': 'Magyar',
  'el gre ell': 'Ελληνικά',
  'he heb': 'עברית',
  'hi hin': 'हिन्दी',
  'th tha': 'ไทย',
  'vi vie': 'Tiếng Việt',
  'id ind': 'Bahasa Indonesia',
  'uk ukr': 'Українська',
}).map(([codes, name]) => ({ codes: codes.split(' '), name }));
const LANGUAGE_NAMES = new Map(
  LANGUAGES.flatMap(({ codes, name }) => codes.map((code) => [code, name] as const)),
);

const TAGS = [
  [/director'?s?\s+commentary/i, "Director's Commentary"],
  [/audio\s+description|descriptive/i, 'Audio Description'],
  [/\bSDH\b/, 'SDH'],
  [/\bCC\b|closed\s+captions?/i, 'CC'],
  [/\bvostfr\b/i, 'VOSTFR'],
  [/\btruefrench\b/i, 'TrueFrench'],
  [/\b(?:VFQ|french\s+canadian|canadian\s+french)\b/i, 'CA'],
  [/\b(?:VO|original)\b/i, 'Original'],
  [/\bforced\b/i, 'Forced'],
] as const;
const LAYOUTS = [
  [/\batmos\b/i, 'Atmos'],
  [/\b7\.1(?:\.\d)?\b/, '7.1'],
  [/\b5\.1(?:\.\d)?\b/, '5.1'],
] as const;
const LONGEST = 40;
const NUMBERED = 'Track ';

type LabelledTrack = Pick<Track, 'kind' | 'id' | 'language' | 'title' | 'isForced'>;

/**
 * The labels of a list of tracks. Those that would be called alike add their title, "English · Signs", and those
 * that still are a number.
 */
export function trackLabels(tracks: readonly LabelledTrack[]) {
  const plain = tracks.map(trackLabel);
  const titled = plain.map((label, at) => {
    const title = titleOf(tracks[at]!.title);
    const saysMore = isRepeated(plain, label) && !label.toLowerCase().includes(title.toLowerCase());
    return saysMore ? `${label} · ${title}` : label;
  });
  return titled.map((label, at) => {
    const number = titled.slice(0, at + 1).filter((other) => other === label).length;
    return isRepeated(titled, label) ? `${label} ${number}` : label;
  });
}

const isRepeated = (labels: readonly string[], label: string) =>
  labels.indexOf(label) !== labels.lastIndexOf(label);

/** Titles in files are too inconsistent to show unchanged. */
export function trackLabel({ kind, id, language, title, isForced }: LabelledTrack) {
  const layout = kind === 'audio' && firstOf(LAYOUTS, title);
  const tag = firstOf(TAGS, title) ?? (isForced && 'Forced');
  const parts = [languageDisplayName(language), tag && `[${tag}]`, layout && `(${layout})`];
  return parts.filter(Boolean).join(' ') || titleOf(title) || numberLabel(id);
}

/** The label of a track without a language and a title. */
export const numberLabel = (id: string) => `${NUMBERED}${id}`;
/** The id in such a label. */
export const numberInLabel = (label: string | undefined) =>
  label?.startsWith(NUMBERED) && /^\d+$/.test(label.slice(NUMBERED.length))
    ? label.slice(NUMBERED.length)
    : undefined;

/** All codes that files use for a language. */
export const languageCodes = (code: string) =>
  LANGUAGES.find(({ codes }) => codes.includes(code))?.codes ?? [code];

/** Returns an empty string for no code, and the code itself for an unknown one. */
export function languageDisplayName(code: string | null) {
  const known = code?.toLowerCase() ?? '';
  return known === 'und' ? '' : (LANGUAGE_NAMES.get(known) ?? known.toUpperCase());
}

/** Drops the remarks that follow a vertical bar. */
function titleOf(title: string | null) {
  const text = title?.split('|')[0]?.trim() || title?.trim() || '';
  return text.length > LONGEST ? `${text.slice(0, LONGEST - 3)}…` : text;
}

const firstOf = (patterns: readonly (readonly [pattern: RegExp, name: string])[], title: string | null) =>
  patterns.find(([pattern]) => pattern.test(title ?? ''))?.[1];

import { replaceGroups } from './bracket_groups.ts';
import { keepTagGroup } from './tag_groups.ts';

export const VARIANT_WORDS =
  /\b(?:fhd\+?|uhd|4k|hd|sd|low|h\.?265|hevc|h\.?264|avc|1080p?|720p?|480p?|bkp|backup|lq|full\s*hd|hdr|exclus|exclusive|résolution|resolution|ultra|multi|truefrench|subfrench|vostfr|french|vff|vfq|vfi|vost|vf|vo|fr|en|3d)\b/g;

/** The key under which streams of one channel or series count as its versions. */
export function stripVariantTags(name: string | null | undefined) {
  const raw = (name ?? '').toLowerCase();
  const key = withoutTags(raw).replace(/[\s\-|]{2,}|[^\S ]|[-|]/g, ' ');
  // Channels called "4K" and "HD" must stay separate, although nothing is left of either name.
  return key.trim() || raw.trim();
}

/**
 * The grouping key of films, whose names carry arbitrary years and punctuation. It is not derived from the displayed
 * title, which has lost the "|DE|" that keeps a film in another language separate.
 */
export function movieGroupingKey(name: string | null | undefined) {
  const key = stripVariantTags(name);
  const title = replaceGroups(key, '[]', (group, start) =>
    keepTagGroup(group, key.slice(0, start).trim() === '', false) ? ` ${group} ` : ' ',
  );
  return (
    wordsOf(title.replace(FILM_WORDS_AND_YEARS, ' ')) ||
    // The film "1917" is called by a year.
    wordsOf(title.replace(FILM_WORDS, ' ')) ||
    key
  );
}

export const FILM_WORDS = /\b(?:imax|dolby|vision|dv|atmos|remux|10bit|hdr10)\b/g;
const FILM_WORDS_AND_YEARS = /\b(?:imax|dolby|vision|dv|atmos|remux|10bit|hdr10|(?:19|20)\d{2})\b/g;
const wordsOf = (text: string) => text.replace(/[\s:;,.!?'’"«»…–—&]{2,}|[:;,.!?'’"«»…–—&]/g, ' ').trim();

function withoutTags(lowerCaseName: string) {
  const name = replaceGroups(lowerCaseName, '()', '').replace(VARIANT_WORDS, '');
  // Most names contain none of these, and one test is faster than several replacements.
  return /[+▀▄./_]/.test(name)
    ? name
        .replace(/(?<!\s)\s*\+\+/g, '')
        .replace(/[▀▄]+/g, '')
        .replace(/(?<![./])[./]+(?=\s|$)/g, '')
        .replaceAll('_', ' ')
        .replace(/(?<![\s\-|])[\s\-|]+\+[\s\-|]*$/, '')
    : name;
}

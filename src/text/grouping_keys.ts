import { BLANK_RUNS } from './blanks.ts';
import { replaceGroups } from './bracket_groups.ts';
import { keepTagGroup } from './tag_groups.ts';

/** The key under which streams of one channel or series count as its versions. */
export function stripVariantTags(name: string | null | undefined) {
  const raw = (name ?? '').toLowerCase();
  const key = replaceGroups(raw, '()', '')
    .replace(
      /\b(fhd\+?|uhd|4k|hd|sd|low|h\.?265|hevc|h\.?264|avc|1080p?|720p?|480p?|bkp|backup|lq|full\s*hd|hdr|exclus|exclusive|résolution|resolution|ultra|multi|truefrench|subfrench|vostfr|french|vff|vfq|vfi|vost|vf|vo|fr|en|3d)\b/g,
      '',
    )
    .replace(/(?<!\s)\s*\+\+/g, '')
    .replace(/[▀▄]+/g, '')
    .replace(/(?<![./])[./]+(?=\s|$)/g, '')
    .replace(/[\s_\-|]{2,}|[^\S ]|[_\-|]/g, ' ')
    .replace(/\s+\+\s*$/g, '')
    .trim();
  // Channels called "4K" and "HD" are two, though nothing of either name is left.
  return key || raw.trim();
}

/** The same for films, whose names carry years and punctuation as each provider likes. */
export function movieGroupingKey(name: string | null | undefined) {
  const key = stripVariantTags(name);
  const words = replaceGroups(key, '[]', (group, start) =>
    keepTagGroup(group, key.slice(0, start).trim() === '', false) ? ` ${group} ` : ' ',
  )
    .replace(/\b(imax|dolby|vision|dv|atmos|remux|10bit|hdr10)\b/g, ' ')
    .replace(/[:;,.!?'’"«»…–—&]/g, ' ');
  const withoutYear = collapse(words.replace(/\b(19|20)\d{2}\b/g, ' '));
  // The film "1917" is called by a year.
  return withoutYear || collapse(words) || key;
}

export interface TitleRow {
  /** `movieGroupingKey` or `stripVariantTags` of the name. */
  titleKey: string;
  /** `yearTextOf` the name. */
  year: string | null;
  tmdbId: number | null;
}

/**
 * One key for each row: rows with the same one are versions of one film or series. Where names are equal, TMDB id and
 * year tell titles apart; a row without id joins the only title of its name and year that has one.
 */
export function titleGroupKeys(rows: readonly TitleRow[]) {
  const nameAndYear = ({ titleKey, year }: TitleRow) => `${titleKey}#${year ?? ''}`;
  const identified = new Map<string, Set<string>>();
  const keys = rows.map((row) => {
    if (row.tmdbId === null) return nameAndYear(row);
    const key = `t${row.tmdbId}|${row.titleKey}`;
    if (row.titleKey) {
      const name = nameAndYear(row);
      const known = identified.get(name);
      if (known) known.add(key);
      else identified.set(name, new Set([key]));
    }
    return key;
  });
  return keys.map((key, i) => {
    const candidates = rows[i]!.tmdbId === null ? identified.get(key) : undefined;
    return candidates?.size === 1 ? [...candidates][0]! : key;
  });
}

const collapse = (text: string) => text.replace(BLANK_RUNS, ' ').trim();

import { BLANK_RUNS } from './blanks.ts';
import { replaceGroups } from './bracket_groups.ts';
import { keepTagGroup } from './tag_groups.ts';

// \b would see the end of a word in the middle of "VFé".
const TAGS =
  /(?<![\p{L}\p{N}_])(?:FHD\+(?=[\p{L}\p{N}_])|(?:FHD|UHD|4K|HD|SD|H\.?265|HEVC|H\.?264|AVC|1080P?|720P?|480P?|BKP|BACKUP|LQ|FULL\s*HD|HDR|EXCLUS|EXCLUSIVE|RÉSOLUTION|RESOLUTION|ULTRA|MULTI|TRUEFRENCH|SUBFRENCH|VOSTFR|FRENCH|VFF|VFQ|VFI|VOST|VF|VO|FR)(?![\p{L}\p{N}_]))/giu;
// In small letters it is a word of French titles.
const ENGLISH_TAG = /(?<![\p{L}\p{N}_])EN(?![\p{L}\p{N}_])/gu;

/** The title under which a film or series of the playlist is shown: no quality, no language, no decoration. */
export function cleanStreamTitle(name: string) {
  let title = replaceGroups(name, '()', '');
  title = replaceGroups(title, '||', (group) => (keepTagGroup(group, false, true) ? `|${group}|` : ' '));
  const before = title;
  title = replaceGroups(title, '[]', (group, start) =>
    keepTagGroup(group, before.slice(0, start).trim() === '', false) ? `[${group}]` : ' ',
  );
  title = title
    .replace(/\b(IMAX|DOLBY\s*VISION)\b/gi, '')
    .replace(TAGS, '')
    .replace(ENGLISH_TAG, '');
  // Most names have none of these: to look once takes less than to replace each.
  if (/[▀▄./]/.test(title)) title = title.replace(/[▀▄]+/g, '').replace(/(?<![./])[./]+(?=\s|$)/g, '');
  title = title.replace(BLANK_RUNS, ' ');
  if (title.includes('+')) title = title.replace(/\s+\+\s*$/g, '');
  // What stood between a tag and the title: "FR - Inception".
  title = title.replace(/^[\s\-:]+|(?<![\s|\-:])[\s|\-:]+$/g, '');
  return title || name.trim();
}

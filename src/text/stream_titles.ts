import { BLANK_RUNS } from './blanks.ts';
import { replaceGroups } from './bracket_groups.ts';
import { keepTagGroup } from './tag_groups.ts';

// \b only knows ASCII letters, so it sees a word end inside "VFé". Using \p{L} here would take twice as long.
const TAGS =
  /\b(?<![À-\u1fff\u2c00-\uffff])(?:FHD\+(?=[\wÀ-\u1fff\u2c00-\uffff])|(?:FHD|UHD|4K|HD|SD|H\.?265|HEVC|H\.?264|AVC|1080P?|720P?|480P?|BKP|BACKUP|LQ|FULL\s*HD|HDR|EXCLUS|EXCLUSIVE|RÉSOLUTION|RESOLUTION|ULTRA|MULTI|TRUEFRENCH|SUBFRENCH|VOSTFR|FRENCH|VFF|VFQ|VFI|VOST|VF|VO|FR)(?![\wÀ-\u1fff\u2c00-\uffff]))/gi;
// Case matters here, because "en" is a word in French titles.
const ENGLISH_TAG = /\b(?<![À-\u1fff\u2c00-\uffff])EN(?![\wÀ-\u1fff\u2c00-\uffff])/g;

/** "LE PONT EN FEU" is all in capitals, so its "EN" is the word. */
const keepFrenchWord = (tag: string, start: number, title: string) =>
  /[A-ZÀ-Þ]{2} $/.test(title.slice(0, start)) && /^ [A-ZÀ-Þ]{2}/.test(title.slice(start + 2)) ? tag : '';

/** The title under which a film or series of the playlist is shown: no quality, no language, no decoration. */
export function cleanStreamTitle(name: string) {
  let title = replaceGroups(name, '()', '');
  title = replaceGroups(title, '||', (group) => (keepTagGroup(group, false, true) ? `|${group}|` : ' '));
  const before = title;
  title = replaceGroups(title, '[]', (group, start) =>
    keepTagGroup(group, before.slice(0, start).trim() === '', false) ? `[${group}]` : ' ',
  );
  // Most names contain few of these tags, and a test is faster than a replacement.
  if (/IMAX|DOLBY/i.test(title)) title = title.replace(/\b(IMAX|DOLBY\s*VISION)\b/gi, '');
  title = title.replace(TAGS, '');
  if (title.includes('EN')) title = title.replace(ENGLISH_TAG, keepFrenchWord);
  if (/[▀▄./]/.test(title)) title = title.replace(/[▀▄]+/g, '').replace(/(?<![./])[./]+(?=\s|$)/g, '');
  title = title.replace(BLANK_RUNS, ' ');
  if (title.includes('+')) title = title.replace(/\s+\+\s*$/g, '');
  // Removes the separator that followed a tag, as in "FR - Inception".
  return trimMarks(title) || name.trim();
}

/**
 * Trims blanks, dashes, colons and bars from both ends. At the start, a bar without a blank after it belongs to a group
 * that was kept, such as "|Marvel|".
 */
function trimMarks(text: string) {
  let start = 0;
  let end = text.length;
  while (start < end && (' -:'.includes(text[start]!) || text.startsWith('| ', start))) start++;
  while (end > start && ' -:|'.includes(text[end - 1]!)) end--;
  return text.slice(start, end);
}

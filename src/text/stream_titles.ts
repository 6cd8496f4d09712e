import { replaceGroups } from './bracket_groups.ts';
import { keepTagGroup } from './tag_groups.ts';

/** The title under which a film or series of the playlist is shown: no quality, no language, no decoration. */
export function cleanStreamTitle(name: string) {
  let title = replaceGroups(name, ')', /\(.*?\)/g, () => '');
  title = replaceGroups(title, '|', /\|([^|]*)\|/g, (whole, group) =>
    keepTagGroup(group, false, true) ? whole : ' ',
  );
  const before = title;
  title = replaceGroups(title, ']', /\[([^\]]*)\]/g, (whole, group, offset) =>
    keepTagGroup(group, before.slice(0, offset).trim() === '', false) ? whole : ' ',
  );
  title = title
    .replace(/\b(IMAX|DOLBY\s*VISION)\b/gi, '')
    .replace(
      /(?:(?<=[\p{L}\p{N}_])(?![\p{L}\p{N}_])|(?<![\p{L}\p{N}_])(?=[\p{L}\p{N}_]))(FHD\+?|UHD|4K|HD|SD|H\.?265|HEVC|H\.?264|AVC|1080[pP]?|720[pP]?|480[pP]?|BKP|BACKUP|LQ|FULL\s*HD|HDR|EXCLUS|EXCLUSIVE|RÉSOLUTION|RESOLUTION|ULTRA|MULTI|TRUEFRENCH|SUBFRENCH|VOSTFR|FRENCH|VFF|VFQ|VFI|VOST|VF|VO|FR|EN)(?:(?<=[\p{L}\p{N}_])(?![\p{L}\p{N}_])|(?<![\p{L}\p{N}_])(?=[\p{L}\p{N}_]))/giu,
      // "EN" is a language, "en" a word of French titles.
      (tag) => (tag === 'en' || tag === 'En' ? tag : ''),
    )
    .replace(/[▀▄]+/g, '')
    .replace(/[./]+(?=\s|$)/g, '')
    .replace(/\s+/g, ' ')
    .replace(/\s+\+\s*$/g, '')
    // What stood between a tag and the title: "FR - Inception".
    .replace(/^[\s\-:]+|[\s|\-:]+$/g, '');
  return title || name.trim();
}

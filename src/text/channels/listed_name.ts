import { BLANK_RUNS } from '../blanks.ts';
import { replaceGroups } from '../bracket_groups.ts';

const STREAM_MARKS =
  /\b(?:fhd\+|(?:full\s*hd|fhd|uhd|[48]k|hd|sd|low|[lh]q|hdr|ultra|raw|[hx]\.?26[45]|hevc|avc|av1|mpeg-?[24]|\d{3,4}[pi]\d*|\d+\s*fps|bkp|backup)\b)/gi;

/**
 * Returns what a pair of round brackets says about the channel itself, such as "Tamil" or "+1". Returns an
 * empty string when it holds only a quality, a codec, a backup mark or a bare number.
 */
function qualifierOf(content: string) {
  const rest = content.normalize('NFKC').replace(STREAM_MARKS, '').replace(BLANK_RUNS, ' ').trim();
  return /\p{L}|(?<!\d)[+-]\d/u.test(rest) ? rest : '';
}

/**
 * The name under which a stream's channel was listed when the first favourites were saved. Stored keys come
 * from it, so it may never change. `readChannelName` reads names better.
 */
export function cleanChannelName(name: string) {
  const cleaned = replaceGroups(name, '()', (content) => {
    const qualifier = qualifierOf(content);
    return qualifier && `(${qualifier})`;
  })
    .replace(
      /\b(FHD\+?|UHD|4K|HD|SD|LOW|H\.?265|HEVC|H\.?264|AVC|1080[pP]?|720[pP]?|480[pP]?|BKP|BACKUP|LQ|FULL\s*HD|HDR|EXCLUS|EXCLUSIVE|RÉSOLUTION|RESOLUTION|ULTRA)\b/gi,
      '',
    )
    .replace(/(?<!\s)\s*\+\+/g, '')
    .replace(/[▀▄]+/g, '')
    .replace(/(?<![./])[./]+(?=\s|$)/g, '')
    .replace(BLANK_RUNS, ' ')
    .replace(/\s+\+\s*$/g, '')
    .trim();
  // A channel may be called "4K".
  return cleaned || name.trim();
}

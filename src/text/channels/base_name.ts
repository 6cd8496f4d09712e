/*
 * Reduces a name step by step: decoding, marks in front, bracket groups, then quality words and
 * signs. Most removals leave a blank, so that neighbouring words don't merge, and the blanks are
 * collapsed at the end.
 */
import { BLANK_RUNS } from '../blanks.ts';
import { replaceGroups } from '../bracket_groups.ts';
import { decodeChannelName } from './match_text.ts';

const REMARK = /exclusive|r[eé]solu|uniquement|only|repuesto|audio|backup|bkp|multi|fps|fhd|hd|4k|low/i;

/** The name of a channel without country, quality and remarks: "|FR| TF1 FHD (Backup) ★" becomes "TF1". */
export function channelBaseName(name: string) {
  const decoded = decodeChannelName(name);
  // The group repeats, so stacked marks go together: "|FR| VIP: TF1" leaves "TF1".
  let base = decoded.replace(
    /^(?:\|[^|]{1,12}\|\s*|[▀▄\s]+|(?:vip|skygo|wow|player|sp|esp|es|pt|fr|uk|us|ca|de|se|be|it|br|ar|in|ind|pk|pak|bd|au|nz|za|wt|live)\s*[:|]\s*|(?:vip|skygo|wow)\s*:\s*)+/i,
    '',
  );
  base = replaceGroups(base, '[]', ' ');
  base = replaceGroups(base, '()', (remark) => (REMARK.test(remark) ? ' ' : `(${remark})`))
    .replace(
      /\b(?:fhd\+*|uhd|hdr|hevc|raw|low|sd|hd|4k|8k|1080p?|720p?|480p?|50 ?fps|60 ?fps|h\.?26[45])(?=\s|$|\)|\])/gi,
      ' ',
    )
    .replace(/[◉★☆]+/g, ' ')
    .replace(/(?<!\s)\s*\+\+/g, ' ')
    .replace(BLANK_RUNS, ' ')
    .trim();
  // A channel called "4K" loses everything above and keeps its decoded name.
  return base || decoded;
}

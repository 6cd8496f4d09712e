import { BLANK_RUNS } from './blanks.ts';
import { findGroup, replaceGroups } from './bracket_groups.ts';

interface NamedChannel {
  name: string;
  /** The name that the user gave it. */
  displayName?: string | null;
}

const STREAM_MARKS =
  /\b(?:fhd\+|(?:full\s*hd|fhd|uhd|[48]k|hd|sd|low|[lh]q|hdr|ultra|raw|[hx]\.?26[45]|hevc|avc|av1|mpeg-?[24]|\d{3,4}[pi]\d*|\d+\s*fps|bkp|backup)\b)/gi;

/**
 * Returns what a pair of round brackets says about the channel itself, such as "Tamil" or "+1". Returns an empty
 * string when it holds only a quality, a codec, a backup mark or a bare number.
 */
function qualifierOf(content: string) {
  const rest = content.normalize('NFKC').replace(STREAM_MARKS, '').replace(BLANK_RUNS, ' ').trim();
  return /\p{L}|(?<!\d)[+-]\d/u.test(rest) ? rest : '';
}

/** A key for the round brackets that tell channels of one name apart. Empty for most names. */
export function channelQualifierKey(name: string) {
  let key = '';
  for (let found = findGroup(name, '()'); found; found = findGroup(name, '()', found.end))
    key += qualifierOf(found.content);
  return key.toLowerCase();
}

/** The name of a channel, from that of its best stream. */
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

/** The whole name as a viewer should read it: without "&amp;", nor the brackets that a quality left behind. */
export const channelFullName = ({ name, displayName }: NamedChannel) =>
  displayName ??
  (name
    .replace(/&#0?39;/g, "'")
    .replaceAll('&amp;', '&')
    .replace(/\s*(\[\s*\]|\(\s*\))/g, '')
    .trim() ||
    name);

/** The name shown in rows and panels: without the leading "|FR|" or "[UK]". */
export function channelDisplayName(channel: NamedChannel) {
  const full = channelFullName(channel);
  return full.replace(/^\s*(\|[^|]{1,8}\||\[[^\]]{1,8}\])\s*/, '').trim() || full;
}

/** A key that all qualities of a channel share, so that one favourite covers them. Empty for a channel called "4K". */
export const favoriteKey = ({ name, displayName }: NamedChannel) =>
  (displayName ?? name)
    .toLowerCase()
    .replace(
      /\b(fhd\+?|uhd|4k|hd|sd|h\.?265|hevc|h\.?264|avc|1080p?|720p?|480p?|bkp|backup|lq|full\s*hd)\b/gi,
      '',
    )
    .replace(/[\s_\-|]+/g, ' ')
    .trim();

/** Without country, quality and "plus". */
const looseChannelName = (name: string | null | undefined) =>
  (name ?? '')
    .toLowerCase()
    .replace(/^[a-z]{2}[\s:|-]+/, '')
    .replace(/\b(fhd|uhd|hd|sd|4k|2160p?|1080p?|720p?|480p?|hevc|h\.?265|h\.?264)\b/g, '')
    .replace(/\b(france|french|uk|usa?|de|es|it|ar|eng?|international)\s*$/g, '')
    .replace(/\bfr\b/g, '')
    .replace(/\bplus\b/g, '')
    .replaceAll('+', '');

/** The key by which the backend names a channel. Letters other than a to z are lost. */
export const channelSearchKey = (name: string | null | undefined) =>
  looseChannelName(name)
    .replace(/[^a-z0-9\s]/g, ' ')
    .replace(BLANK_RUNS, ' ')
    .trim();

/**
 * The loose key by which a link or a match finds its channel, in any script: "FR: Canal+ HD" and "Canal Plus" are
 * "canal".
 */
export const channelMatchKey = (name: string | null | undefined) =>
  looseChannelName(name?.normalize('NFKD').replace(/\p{M}/gu, ''))
    .replace(/[^\p{L}\p{N}\s]/gu, ' ')
    .replace(BLANK_RUNS, ' ')
    .trim();

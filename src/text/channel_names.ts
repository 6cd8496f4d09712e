import { BLANK_RUNS } from './blanks.ts';
import { replaceGroups } from './bracket_groups.ts';

interface NamedChannel {
  name: string;
  /** The name that the user gave it. */
  displayName?: string | null;
}

/** The name of a channel, from that of its best stream. */
export function cleanChannelName(name: string) {
  const cleaned = replaceGroups(name, '()', '')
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

/** The loose key by which a link or a match finds its channel: "FR: Canal+ HD" and "Canal Plus" are "canal". */
export const channelSearchKey = (name: string | null | undefined) =>
  (name ?? '')
    .toLowerCase()
    .replace(/^[a-z]{2}[\s:|-]+/, '')
    .replace(/\b(fhd|uhd|hd|sd|4k|2160p?|1080p?|720p?|480p?|hevc|h\.?265|h\.?264)\b/g, '')
    .replace(/\b(france|french|uk|usa?|de|es|it|ar|eng?|international)\s*$/g, '')
    .replace(/\bfr\b/g, '')
    .replace(/\bplus\b/g, '')
    .replaceAll('+', '')
    .replace(/[^a-z0-9\s]/g, ' ')
    .replace(BLANK_RUNS, ' ')
    .trim();

import type { NamedChannel } from './shown_name.ts';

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

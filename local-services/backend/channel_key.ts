const QUALITY =
  /(?<![\p{L}\p{N}])(full\s*hd|fhd\+?|uhd|4k|hd|sd|h\.?265|hevc|h\.?264|avc|1080p?|720p?|480p?|bkp|backup|lq)(?![\p{L}\p{N}])/gu;

/** Returns a key that all qualities of a channel share. It is empty for a name that is only a quality. */
export function channelKey(name: string) {
  return name
    .toLowerCase()
    .replace(QUALITY, '')
    .replace(/[\s_\-|]+/g, ' ')
    .trim();
}

const LABELS = [
  ['4K', /\b(4k|uhd)\b/i],
  ['FHD', /\b(fhd|full\s*hd|1080p?)\b/i],
  ['HD', /\b(hd|720p?)\b/i],
  ['SD', /\b(sd|480p?|lq)\b/i],
] as const;

export function qualityOf(name: string) {
  const at = LABELS.findIndex(([, pattern]) => pattern.test(name));
  const isBackup = /\b(bkp|backup)\b/i.test(name);
  // Best first: 5 is 4K, 0 unknown.
  const rank = [5, 3, 2, 1][at] ?? 0;
  return { label: LABELS[at]?.[0] ?? '', rank, isBackup };
}

/** The key by which devices find a trending channel in their playlist. It must equal the application's own. */
export const channelSearchKey = (name: string) =>
  name
    .toLowerCase()
    .replace(/^[a-z]{2}[\s:|-]+/, '')
    .replace(/\b(fhd|uhd|hd|sd|4k|2160p?|1080p?|720p?|480p?|hevc|h\.?265|h\.?264)\b/g, '')
    .replace(/\b(france|french|uk|usa?|de|es|it|ar|eng?|international)\s*$/g, '')
    .replace(/\b(fr|plus)\b|\+/g, '')
    .replace(/[^a-z0-9]+/g, ' ')
    .trim();

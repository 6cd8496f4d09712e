import { BLANK_RUNS } from '../blanks.ts';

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

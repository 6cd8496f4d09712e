import { channelDisplayName } from './shown_name.ts';
import { favoriteKey } from './stored_key.ts';

interface NamedChannel {
  name: string;
  displayName?: string | null;
}

const PALETTE = ['#1f4fbf', '#5b2a86', '#c8102e', '#e4572e', '#1b6b5a', '#2d3544', '#7a4b12', '#0e5c8a'];
const LONGEST = 7;

/** The short text shown in place of a logo: "Canal+ Sport 360" becomes "Canal 360". */
export function channelMonogram(channel: NamedChannel) {
  const name = channelDisplayName(channel);
  const plain = name
    .replace(/^\s*(\|[^|]{1,6}\||\[[^\]]{1,6}\]|[A-Z]{2,4}\s*[:|-]\s+)/, '')
    .replace(/\b(UHD|FHD\+?|HD|SD|4K|HEVC|H265|1080p?|720p?)\b/gi, '')
    .replace(/[|()[\]]/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
  const text = plain || name.trim();
  const words = text.split(' ');
  if (text.length <= LONGEST || words.length === 1) return text.slice(0, LONGEST);
  const last = words.at(-1)!;
  return `${words[0]!.slice(0, 5)} ${/^\d+$/.test(last) ? last : last.slice(0, 2)}`;
}

/** Returns a stable colour that all qualities of a channel share. */
export function monogramColor(channel: NamedChannel) {
  let hash = 0;
  const key = favoriteKey(channel);
  for (let i = 0; i < key.length; i++) hash = (hash * 31 + key.charCodeAt(i)) & 0x7fffffff;
  return PALETTE[hash % PALETTE.length]!;
}

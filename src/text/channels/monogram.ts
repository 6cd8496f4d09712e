import { tidyName } from '../tidy_name.ts';
import { channelOwnName } from './match_key.ts';
import { channelFullName } from './shown_name.ts';
import { favouriteKey } from './stored_key.ts';

interface NamedChannel {
  name: string;
  displayName?: string | null;
}

const PALETTE = ['#1f4fbf', '#5b2a86', '#c8102e', '#e4572e', '#1b6b5a', '#2d3544', '#7a4b12', '#0e5c8a'];
const LONGEST = 8;

/**
 * The short text shown in place of a logo: the name, or its initials and number when it is long ("CS 360").
 */
export function channelMonogram(channel: NamedChannel) {
  const fullName = channelFullName(channel);
  const name = tidyName(channelOwnName(fullName).replace(/[()]/g, ' ')) ?? fullName;
  if (name.length <= LONGEST) return name;
  const words = name.match(/[\p{L}\p{M}\d+]+/gu) ?? [];
  const number = words.length > 1 && /^\+?\d+$/.test(words.at(-1)!) ? ` ${words.pop()}` : '';
  const initials = words.map((word) => [...word][0]).join('');
  return initials.slice(0, 3).toUpperCase() + number.slice(0, 5);
}

/** Returns a stable colour that all qualities of a channel share. */
export function monogramColor(channel: NamedChannel) {
  let hash = 0;
  const key = favouriteKey(channel);
  for (let i = 0; i < key.length; i++) hash = (hash * 31 + key.charCodeAt(i)) & 0x7fffffff;
  return PALETTE[hash % PALETTE.length]!;
}

import { BLANK_RUNS } from '../blanks.ts';
import { type StoredChannel, storedName, storedNames } from './stored_key.ts';

/** The name that the viewer gave a channel is never sent. */
type Sent = Pick<StoredChannel, 'name' | 'formerNames'>;

/**
 * The key by which the backend names a channel. Letters other than a to z are lost,
 * and this may never change.
 */
export const channelSearchKey = (name: string | null | undefined) =>
  (name ?? '')
    .toLowerCase()
    .replace(/^[a-z]{2}[\s:|-]+/, '')
    .replace(/\b(fhd|uhd|hd|sd|4k|2160p?|1080p?|720p?|480p?|hevc|h\.?265|h\.?264)\b/g, '')
    .replace(/\b(france|french|uk|usa?|de|es|it|ar|eng?|international)\s*$/g, '')
    .replace(/\b(?:fr|plus)\b|\+/g, '')
    .replace(/[^a-z0-9\s]/g, ' ')
    .replace(BLANK_RUNS, ' ')
    .trim();

const HAS_LOST_LETTERS = /(?!\p{Script=Latin})\p{L}/u;

/**
 * The keys by which the backend may mean a channel. None for names in other scripts, because "Матч 1"
 * and "Кино 1" are both "1".
 */
export const channelSearchKeys = ({ name, formerNames }: Sent) =>
  HAS_LOST_LETTERS.test(name) ? [] : storedNames({ name, formerNames }).map(channelSearchKey).filter(Boolean);

/** The name that the backend is told while a channel plays. It makes a search key of it. */
export const sentName = ({ name, formerNames }: Sent) => storedName({ name, formerNames });

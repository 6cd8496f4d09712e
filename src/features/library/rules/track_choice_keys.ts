import type { CatalogueTitle } from '#features/catalogue';
import { stableNumber } from '#text/stable_number.ts';
import type { PlayedPosition, WatchProgressItem } from '../services/watch_progress_item.ts';
import { versionIdsOf } from './compare_saved.ts';

/**
 * Where a profile keeps its choice of sound and subtitles for a film, or for all episodes of a series. The first key
 * holds in every version: it goes by the name and the year under which progress is saved. Earlier versions of the
 * application used the title's number instead. `entries` are the title's progress, and only they tell that a number was
 * this title's.
 */
export function trackChoiceKeys(
  { mediaType, title, year }: Pick<PlayedPosition, 'mediaType' | 'title' | 'year'>,
  entries: readonly WatchProgressItem[],
  series?: CatalogueTitle,
): readonly string[] {
  if (!title) return [];
  const own = entries.filter(({ elsewhere }) => !elsewhere);
  if (mediaType === 'movie') {
    const name = year ? `${title} (${year})` : title;
    return [`movie:${stableNumber(name)}`, ...own.map(({ streamId }) => `movie:${streamId}`)];
  }
  const ids = own.flatMap(({ seriesId }) => seriesId ?? []);
  // Of several versions, the first one gave the number.
  const first = series && versionIdsOf(series).some((id) => ids.includes(id)) ? [series.id] : [];
  return [`series:${stableNumber(title)}`, ...new Set([...first, ...ids].map((id) => `series:${id}`))];
}

import { findEpisodeMark } from './episode_names.ts';
import { isObject, nonEmptyText, objectsOf, type Row, readIntLoose } from './row_values.ts';

type SeasonEpisode = readonly [season: number, episode: Row];

/**
 * Providers file episodes under their season, in a list for each season, or all in one list. Some file the
 * episodes of all seasons under the first one. Then the seasons and numbers in their names count.
 */
export function seasonEpisodeEntries(episodes: unknown): readonly SeasonEpisode[] {
  const listed = [...listedEpisodes(episodes)];
  return namedEpisodes(listed) ?? listed;
}

/** Whether the seasons come from the names of the episodes, because all are filed under one. */
export const areSeasonsNamed = (episodes: unknown) => namedEpisodes([...listedEpisodes(episodes)]) !== null;

function namedEpisodes(listed: readonly SeasonEpisode[]): readonly SeasonEpisode[] | null {
  if (listed.length < 2 || listed.some(([season]) => season !== listed[0]![0])) return null;
  const marks = listed.map(([, { title }]) => findEpisodeMark(nonEmptyText(title) ?? ''));
  const named = marks.flatMap((mark) => mark?.season ?? []);
  // One title alone may look like it: "Room 2x4".
  if (new Set(named).size < 2 || 2 * named.length <= listed.length) return null;
  return listed.map(([season, episode], at) => {
    const mark = marks[at];
    if (!mark || mark.season === null) return [season, episode];
    // The backend's answers write it the second way.
    return [mark.season, { ...episode, episode_num: mark.episode, episodeNum: mark.episode }];
  });
}

function* listedEpisodes(episodes: unknown): Generator<SeasonEpisode> {
  if (Array.isArray(episodes)) {
    for (const [at, element] of episodes.entries())
      if (isObject(element)) yield [readIntLoose(element.season) ?? 1, element];
      else for (const episode of objectsOf(element)) yield [readIntLoose(episode.season) ?? at + 1, episode];
  } else if (isObject(episodes)) {
    for (const [key, value] of Object.entries(episodes))
      for (const episode of objectsOf(isObject(value) ? Object.values(value) : value))
        yield [readIntLoose(key) ?? 0, episode];
  }
}

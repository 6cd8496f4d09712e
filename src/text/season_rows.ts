import { findEpisodeMark } from './episode_names.ts';
import { isObject, nonEmptyText, objectsOf, type Row, readIntLoose } from './row_values.ts';

type SeasonEpisode = readonly [season: number, episode: Row];

/**
 * Providers file episodes under their season, in a list for each season, or all in one list. Some file the
 * episodes of all seasons under the first one. Then the season that each episode names counts, in a field of its own
 * or in its title.
 */
export function seasonEpisodeEntries(episodes: unknown): readonly SeasonEpisode[] {
  const listed = [...listedEpisodes(episodes)];
  return refiled(listed) ?? listed;
}

/** Whether the seasons are those that the episodes name, because all are filed under one. */
export const areSeasonsNamed = (episodes: unknown) => refiled([...listedEpisodes(episodes)]) !== null;

function refiled(listed: readonly SeasonEpisode[]): readonly SeasonEpisode[] | null {
  if (listed.length < 2 || listed.some(([season]) => season !== listed[0]![0])) return null;
  const marks = listed.map(([, { title }]) => findEpisodeMark(nonEmptyText(title) ?? ''));
  const own = listed.map(([season, episode]) => readIntLoose(episode.season) ?? season);
  const hasOwn = new Set(own).size > 1;
  const named = marks.flatMap((mark) => mark?.season ?? []);
  // One title alone may look like it: "Room 2x4".
  if (!hasOwn && (new Set(named).size < 2 || 2 * named.length <= listed.length)) return null;
  return listed.map(([, episode], at) => {
    const mark = marks[at];
    const season = hasOwn ? own[at]! : (mark?.season ?? own[at]!);
    if (mark?.season !== season) return [season, episode];
    // The backend's answers write it the second way.
    return [season, { ...episode, episode_num: mark.episode, episodeNum: mark.episode }];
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

import { isObject, objectsOf, type Row, readIntLoose } from './row_values.ts';

/** Providers file episodes under their season, in a list for each season, or all in one list. */
export function* seasonEpisodeEntries(episodes: unknown): Generator<[season: number, episode: Row]> {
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

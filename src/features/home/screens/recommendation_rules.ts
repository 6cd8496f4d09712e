import type { TFunction } from 'i18next';
import type { KnownTitle } from '#core/titles.ts';
import {
  type BackendTitle,
  type FavouriteActorRail,
  genreLabel,
  type RecommendationReason,
} from '#features/metadata';

const MOST_ACTOR_FILMS = 15;

/** The commonest reason becomes the rail's headline; only the other reasons are shown under their titles. */
export function reasonLines(t: TFunction, items: readonly Pick<BackendTitle, 'reason'>[]) {
  const lines = items.map(({ reason }) => (reason ? reasonOf(t, reason) : null));
  const counts = new Map<string, number>();
  for (const line of lines) if (line) counts.set(line, (counts.get(line) ?? 0) + 1);
  const headline = [...counts].sort(([, one], [, other]) => other - one)[0]?.[0] ?? null;
  return { headline, lines: lines.map((line) => (line === headline ? null : line)) };
}

function reasonOf(t: TFunction, { code, actor, ...reason }: RecommendationReason) {
  const genre = reason.genre && genreLabel(t, reason.genre);
  const decade = reason.decade?.replace(/^19(?=\d\d$)/, '');
  if (code === 'favorite_actor' && actor) return t('discovery.reason.actor', { actor });
  if (code === 'genre_decade' && genre && decade) return t('discovery.reason.genreDecade', { genre, decade });
  if ((code === 'genre' || code === 'genre_decade') && genre) return t('discovery.reason.genre', { genre });
  if (code === 'decade' && decade) return t('discovery.reason.decade', { decade });
  return code === 'popular' ? t('discovery.reason.popular') : null;
}

/** Takes one film of each actor in turn, leaving out those already taken or in `others`. */
export function interleaveActorFilms(
  actors: readonly FavouriteActorRail[],
  others: readonly KnownTitle[] = [],
) {
  const rails = actors.filter(({ items }) => items.length > 0);
  // A single entry may stand for several actors, and then does not say who plays in which film.
  const isMerged = rails.length === 1 && rails[0]!.actorName.includes(',');
  const keyOf = ({ kind, tmdbId, title }: KnownTitle) => `${kind} ${tmdbId ?? title}`;
  const known = new Set(others.map(keyOf));
  const taken = new Map<string, BackendTitle>();
  for (let round = 0; round < MOST_ACTOR_FILMS; round++)
    for (const { actorName, items } of rails) {
      const next = items.find((item) => !taken.has(keyOf(item)) && !known.has(keyOf(item)));
      if (next)
        taken.set(keyOf(next), { ...next, actorName: next.actorName ?? (isMerged ? null : actorName) });
    }
  return [...taken.values()].slice(0, MOST_ACTOR_FILMS);
}

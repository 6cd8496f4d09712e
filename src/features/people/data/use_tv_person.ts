/*
 * Prepares a person for the television: credits with posters and without duplicates, a timeline,
 * groups, a filter and the title to feature. It builds on `usePerson` and asks the film and series
 * lists to load, because the filter and the order depend on what the playlist has. The lists are
 * memoized on the credits and the name, while everything about the playlist is worked out on each
 * render, so it follows the catalogue.
 */
import { useEffect, useMemo, useState } from 'react';
import type { PersonLink } from '#features/catalogue';
import type { FilmographyCredit } from '#features/metadata';
import { usePeople } from '../people_services.ts';
import { buildCharacterGroups } from './character_groups.ts';
import {
  careerTimeline,
  creditKey,
  type FilmographyFilter,
  filterCredits,
  newestFirst,
  uniquePosterCredits,
} from './credit_lists.ts';
import { useIsAtHome, useIsMissing } from './use_credits.ts';
import { usePerson } from './use_person.ts';

export type TvPerson = ReturnType<typeof useTvPerson>;

export const FILTER_LABELS = {
  inPlaylist: 'actorFilmography.inPlaylist',
  all: 'catalog.all',
  movies: 'catalog.unitFilms',
  series: 'catalog.unitSeries',
} as const;
/**
 * With fewer than three dated titles the timeline is left empty.
 */
const SHORTEST_TIMELINE = 3;

/**
 * A person with the rows and the filter of the television's pages, which show only
 * credits that have a poster.
 */
export function useTvPerson(link: PersonLink) {
  const { films, series } = usePeople();
  useEffect(() => {
    for (const list of [films, series]) if (list.knowledge === 'loading') void list.loadItems();
  }, [films, series]);

  const person = usePerson(link);
  const { filmography, topRatedFilms, identity } = person;
  const lists = useMemo(() => {
    const titles = uniquePosterCredits(filmography);
    const timeline = careerTimeline(titles);
    return {
      titles,
      known: uniquePosterCredits(topRatedFilms),
      timeline: timeline.length >= SHORTEST_TIMELINE ? timeline : [],
      ...buildCharacterGroups(titles, identity.name),
    };
  }, [filmography, topRatedFilms, identity.name]);

  // The playlist test runs once per credit here, and later questions are lookups by key. The hook
  // is called once per render, as the argument of `filter`, not once per credit.
  const heldKeys = new Set([...filmography, ...topRatedFilms].filter(useIsAtHome()).map(creditKey));
  const isAtHome = (credit: FilmographyCredit) => heldKeys.has(creditKey(credit));
  const isMissing = useIsMissing();
  // The default follows the catalogue as it loads, until the viewer chooses.
  const [chosenFilter, chooseFilter] = useState<FilmographyFilter>();
  // Falls back to "all" when no title is at home, so the page does not open on an empty list.
  const filter = chosenFilter ?? (lists.titles.some(isAtHome) ? 'inPlaylist' : 'all');
  // The best rated come first, so the featured title is the best one at home, or else the first of
  // all. It is undefined when both lists are empty.
  const bestFirst = [...lists.known, ...lists.titles];
  // The order matters: `lists` overrides the groups of `person` with those built from titles with
  // posters.
  return {
    ...person,
    ...lists,
    isAtHome,
    isMissing,
    filter,
    chooseFilter,
    // Counts over all titles, whatever filter is active, so each chip shows its own total.
    countOf: (counted: FilmographyFilter) => filterCredits(lists.titles, counted, isAtHome).length,
    knownShown: filterCredits(lists.known, filter, isAtHome),
    allShown: newestFirst(filterCredits(lists.titles, filter, isAtHome), isAtHome),
    featured: bestFirst.find(isAtHome) ?? bestFirst[0],
  };
}

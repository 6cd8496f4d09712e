import { useCatalogueMatcher } from '#features/catalogue';
import { findFilmProgress, findUnlistedProgress } from '#features/library';
import type { FilmographyCredit, SharedFilm } from '#features/metadata';
import { useNotifier } from '#kit/use_notifier.ts';
import { usePeople } from '../people_services.ts';
import type { CharacterGroup } from './character_groups.ts';
import { pickMarathonEntry } from './marathons.ts';

type Credit = FilmographyCredit | SharedFilm;

/**
 * Returns the test for whether the active playlist has a title. The caller renders again
 * when the answer may change.
 */
export function useIsAtHome() {
  const matcher = useCatalogueMatcher();
  return (credit: Credit) => matcher.availability(credit) === 'listed';
}

/**
 * Returns the test for titles that are shown dimmed, because the active playlist is known not to have them.
 */
export function useIsMissing() {
  const matcher = useCatalogueMatcher();
  return (credit: Credit) => matcher.availability(credit) === 'missing';
}

export function useOpenCredit() {
  const { titleLinks } = usePeople();
  return (credit: Credit) => void titleLinks.open('title', credit);
}

export function useMarathonEntry(group: CharacterGroup) {
  const { watchProgress } = usePeople();
  const items = useNotifier(watchProgress, (store) => store.items);
  const matcher = useCatalogueMatcher();
  return pickMarathonEntry(group, useIsAtHome(), (credit) => {
    const tile = matcher.tileFor('movie', credit);
    return tile?.kind === 'movie' ? findFilmProgress(items, tile) : findUnlistedProgress(items, credit);
  });
}

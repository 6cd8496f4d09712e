import { useCatalogueMatcher } from '#features/catalogue';
import { findProgressByTmdbId } from '#features/library';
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
  return (credit: Credit) => matcher.isInActivePlaylist(credit);
}

/**
 * Returns the test for titles that are shown dimmed, because the active playlist is known not to have them.
 */
export function useIsMissing() {
  const matcher = useCatalogueMatcher();
  return (credit: Credit) => matcher.isMissing(credit);
}

export function useOpenCredit() {
  const { titleLinks } = usePeople();
  return (credit: Credit) => void titleLinks.open('title', credit);
}

export function useMarathonEntry(group: CharacterGroup) {
  const { watchProgress } = usePeople();
  const items = useNotifier(watchProgress, (store) => store.items);
  return pickMarathonEntry(group, useIsAtHome(), ({ tmdbId }) => findProgressByTmdbId(items, tmdbId));
}

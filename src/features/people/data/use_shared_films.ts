/*
 * Loads the films that two people have in common by their ids, with the loading, problem and retry
 * handling of `usePageData`.
 */
import { usePeople } from '../people_services.ts';
import { usePageData } from './use_page_data.ts';
import type { PersonIdentity } from './use_person.ts';

export interface PersonPair {
  person1: PersonIdentity;
  person2: PersonIdentity;
}

export function useSharedFilms({ person1, person2 }: PersonPair) {
  const { explorerService } = usePeople();
  return usePageData(() => explorerService.getSharedFilms(person1.id, person2.id));
}

/*
 * Loads a person's filmography and derives from it what the pages show, including the character
 * groups. Data comes through `usePageData`; credits that are still being checked against the
 * playlist keep `useMatchingEnd` active. When matching ends, `endChecking` replaces the two credit
 * lists in the loaded data, and the derived values follow from that. Until data arrives, the link
 * supplies the identity.
 */
import { useMemo } from 'react';
import type { PersonLink } from '#features/catalogue';
import { type FilmographyCredit, type MatchingStatus, useMatchingEnd } from '#features/metadata';
import { usePeople } from '../people_services.ts';
import { buildCharacterGroups } from './character_groups.ts';
import { usePageData } from './use_page_data.ts';

export type Person = ReturnType<typeof usePerson>;
/** One of the two people of a shared-films page. */
export interface PersonIdentity {
  readonly id: number;
  readonly name: string;
  readonly photo: string | null;
}

/**
 * One shared array keeps its identity between renders, so the memoized groups are not rebuilt
 * while nothing is loaded.
 */
const NONE: readonly never[] = [];
const asChecked = (credits: readonly FilmographyCredit[]) =>
  credits.map((credit) => ({ ...credit, isChecking: false }));

/** Loads a person. The name and photo of the link stand in until then. */
export function usePerson(link: PersonLink) {
  const { explorerService, catalogueMatcher, device } = usePeople();
  const { data, problem, retry, replace } = usePageData(async () => {
    const found = await explorerService.fetchActorFilmography(link.tmdbId);
    // Null becomes the problem "noResponse" in `usePageData`.
    if (!found) return null;
    const warming = catalogueMatcher.warmTitleIndex(
      [...found.filmography, ...found.topRatedFilms].map(({ title }) => title),
    );
    // The television chooses its first filter by what the playlist has, so it must know
    // that before it shows rows.
    if (device.isTvDevice) await warming;
    return found;
  });

  const { filmography = NONE, topRatedFilms = NONE, frequentCollaborators = NONE } = data ?? {};
  const isChecking = [...filmography, ...topRatedFilms].some((credit) => credit.isChecking);
  const endChecking = async (status: MatchingStatus) => {
    if (!data) return;
    // Any status other than "completed" gives false here, so no second request is made.
    const answer = status === 'completed' && (await explorerService.fetchActorFilmography(link.tmdbId));
    // A missing or partial answer must not replace fuller data. The old lists are then kept, and
    // just their checking marks are cleared.
    const fresh = answer && !answer.isPartial ? answer : data;
    // The rest, such as the actor and the collaborators, stays from the first answer.
    replace({
      ...data,
      filmography: asChecked(fresh.filmography),
      topRatedFilms: asChecked(fresh.topRatedFilms),
    });
  };
  useMatchingEnd(isChecking, (status) => void endChecking(status));

  const name = data?.actor.name ?? link.name;
  const identity: PersonIdentity = {
    id: link.tmdbId,
    name,
    photo: data?.actor.photo ?? link.photoUrl ?? null,
  };
  return {
    identity,
    profile: data?.actor ?? null,
    biography: data?.actor.biography?.trim() ?? '',
    filmography,
    topRatedFilms,
    frequentCollaborators,
    ...useMemo(() => buildCharacterGroups(filmography, name), [filmography, name]),
    isLoading: !data && !problem,
    problem,
    retry,
  };
}

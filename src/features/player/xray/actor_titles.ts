import { useEffect, useState } from 'react';
import { type TitleLink, useCatalogueMatcher } from '#features/catalogue';
import { type FilmographyCredit, normalizeTitleKey, type PersonFilmography } from '#features/metadata';
import type { XrayCastEntry } from '#provider/catalogue/media_credits.ts';
import { isStillTitle } from '#text/same_title.ts';
import { readTitleName } from '#text/title_names.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

const MOST_ALSO_IN = 3;
/** A shorter name inside the playing title is likely a coincidence. */
const DISTINCT_LENGTH = 10;

/** The actor's other titles: a few to name, and those that the active playlist can play. */
export function useActorTitles(page: PlayerScreenState, { id }: XrayCastEntry) {
  const { explorerService } = page.services;
  const matcher = useCatalogueMatcher();
  const [found, setFound] = useState<PersonFilmography | null>(null);
  useEffect(() => {
    if (id > 0) void explorerService.sharedActorFilmography(id).then(setFound);
  }, [explorerService, id]);

  const { topRatedFilms = [], filmography = [] } = found ?? {};
  const isOther = (credit: FilmographyCredit) => credit.title.trim() && !isCurrentTitle(page, credit);
  const named = (topRatedFilms.length > 0 ? topRatedFilms : filmography).filter(isOther);
  const playable = new Map<string, TitleLink>();
  for (const credit of [...topRatedFilms, ...filmography])
    if (isOther(credit) && matcher.availability(credit) === 'listed')
      playable.set(`${credit.kind}:${credit.tmdbId ?? credit.title}`, credit);
  return {
    alsoIn: [...new Set(named.map(({ title }) => title.trim()))].slice(0, MOST_ALSO_IN),
    inPlaylist: [...playable.values()],
  };
}

/** Whether the actor's credit is what plays. */
export function isCurrentTitle(
  { view, vodLaunch, titleKind }: Pick<PlayerScreenState, 'view' | 'vodLaunch' | 'titleKind'>,
  { kind, tmdbId, title, year }: Pick<FilmographyCredit, 'kind' | 'tmdbId' | 'title' | 'year'>,
) {
  if (kind !== titleKind) return false;
  if (tmdbId && vodLaunch?.tmdbId)
    return isStillTitle(
      { kind, name: view.title, tmdbId: vodLaunch.tmdbId, year: vodLaunch.year },
      { kind, name: title, tmdbId, year },
    );
  const [playing, credit] = [normalizeTitleKey(readTitleName(view.title).title), normalizeTitleKey(title)];
  // The playlist's name often carries more words.
  return (
    credit !== '' && (playing === credit || (credit.length >= DISTINCT_LENGTH && playing.includes(credit)))
  );
}

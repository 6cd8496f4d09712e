import { useEffect, useState } from 'react';
import { type TitleLink, useCatalogueMatcher } from '#features/catalogue';
import { type FilmographyCredit, normalizeTitleKey, type PersonFilmography } from '#features/metadata';
import type { XrayCastEntry } from '#provider/catalogue/media_credits.ts';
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
  { kind, tmdbId, title }: Pick<FilmographyCredit, 'kind' | 'tmdbId' | 'title'>,
) {
  if (kind !== titleKind) return false;
  // The playlist's name for a title can be in another language than the credit.
  if (tmdbId !== null && tmdbId === vodLaunch?.tmdbId) return true;
  const [playing, credit] = [normalizeTitleKey(readTitleName(view.title).title), normalizeTitleKey(title)];
  // It also often carries more words.
  return (
    credit !== '' && (playing === credit || (credit.length >= DISTINCT_LENGTH && playing.includes(credit)))
  );
}

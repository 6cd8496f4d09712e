import { setTimeout as pause } from 'node:timers/promises';
import type { Context } from 'hono';
import type { SignedIn } from '../calls.ts';
import { optional } from '../film_data/film_database.ts';
import type { Playlist } from '../playlists.ts';
import type { ShownTitles } from './own_titles.ts';
import { shownTitlesOf } from './shown_titles.ts';
import { type ExplorerParts, openTitleView, type TitleView } from './title_view.ts';

/** Devices wait for 15 s, in which the playlist may have to be read, too. */
const FILM_DATA_MS = 5000;

interface Sources<Answer> {
  filmData: (view: TitleView) => Promise<Answer>;
  /** `titles` is undefined while nothing is known of the list. */
  list: (playlist: Playlist, titles: ShownTitles | undefined) => Promise<Answer>;
}

/**
 * Asks film data, or the titles of the list for a playlist without them. The list also stands in for film data
 * that fail or take too long. They go on loading then, so a later call finds them.
 */
export async function filmDataOrList<Answer extends object>(
  context: Context<SignedIn>,
  parts: ExplorerParts,
  { filmData, list }: Sources<Answer>,
): Promise<{ answer: Answer; isStandIn: boolean }> {
  const view = await openTitleView(context, parts);
  const { playlist, matching } = view;
  const shownTitles = () => playlist && shownTitlesOf(context, playlist, parts.matchings);
  if (playlist && !parts.hasFilmData(playlist))
    return { answer: await list(playlist, shownTitles()), isStandIn: false };
  const asked = filmData(view);
  const inTime = await Promise.race([optional(asked), pause(FILM_DATA_MS, undefined, { ref: false })]);
  if (inTime) return { answer: inTime, isStandIn: false };
  const titles = shownTitles();
  // While the list is being read, its titles are still to come.
  const hasTitles = titles && !matching?.hasFailed && matching?.titles?.size !== 0;
  return playlist && hasTitles
    ? { answer: await list(playlist, titles), isStandIn: true }
    : { answer: await asked, isStandIn: false };
}

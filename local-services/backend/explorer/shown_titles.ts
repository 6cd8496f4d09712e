import type { Context } from 'hono';
import { profileOf, type SignedIn } from '../calls.ts';
import type { Playlist } from '../playlists.ts';
import { hiddenTitlesOf } from '../profiles.ts';
import { PLAYLIST_KINDS } from '../provider_clients/playlist_kinds.ts';
import type { Matchings } from './matching.ts';
import type { ShownTitles } from './own_titles.ts';
import { portalTitles } from './portal_titles.ts';

/**
 * What the home and the wishes choose from where film data do not answer. Undefined while nothing is known, and
 * for a portal until a device has sent its newest titles.
 */
export function shownTitlesOf(
  context: Context<SignedIn>,
  playlist: Playlist,
  matchings: Matchings,
): ShownTitles | undefined {
  const { household } = context.var;
  const { isReadByDevices } = PLAYLIST_KINDS[playlist.type];
  const { id } = profileOf(context);
  const titles = isReadByDevices ? portalTitles(household, playlist.id, id) : matchings.of(playlist).own;
  return titles?.shownTo(hiddenTitlesOf(household, id, playlist.id) ?? { movie: [], tv: [] });
}

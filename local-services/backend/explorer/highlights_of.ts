import type { Household } from '../household.ts';
import type { Playlist } from '../playlists.ts';
import type { Matchings } from './matching.ts';
import { portalHighlights } from './portal_titles.ts';

/**
 * What the home and the wishes choose from for a playlist without film data. Undefined while nothing is known, and for a
 * portal until a device has sent its newest titles.
 */
export async function highlightsOf(household: Household, playlist: Playlist, matchings: Matchings) {
  const matching = matchings.of(playlist);
  await matching.prepare();
  return playlist.type === 'MAC_PORTAL' ? portalHighlights(household, playlist.id) : matching.highlights;
}

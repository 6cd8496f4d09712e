import { isInvented } from '../../world.ts';
import type { Household } from '../household.ts';
import { playlistsOf } from '../playlists.ts';

/** Leaves out the titles and people that were marked in the demo, once the account no longer has it. */
export function withoutLostDemo<Row extends { tmdbId?: number | null | undefined }>(
  rows: readonly Row[],
  household: Household,
  demoAddress: string,
) {
  const hasDemo = playlistsOf(household).some(({ url }) => url.startsWith(demoAddress));
  return rows.filter(({ tmdbId }) => hasDemo || !isInvented(tmdbId ?? 0));
}

import { numericId } from '#core/titles.ts';
import { entryOf, episodesOf } from '#features/catalogue';
import {
  type AddressFault,
  type DownloadEntry,
  type DownloadPlace,
  episodeOf,
  listedNameOf,
} from '#features/downloads';
import { versionIdsOf } from '#features/library';
import { episodeByNumber } from '../rules/episode_lists.ts';
import { episodeStream } from './episode_launch.ts';
import { chooseFilm, filmStream } from './film_launch.ts';
import type { LaunchContext } from './launch_parts.ts';

/**
 * Where the playlist has the title of a download now, because providers give its number to other titles. 'taken' if
 * another title has that number and this one is gone, 'awaited' as long as a portal does not say where this one is. Null
 * if nobody can tell, so that the old address counts. Undefined while the list is not there. After a fault, what was read
 * hours ago is read again: the old address serves the title no more. If it serves another file, what cannot be read again
 * counts as not there, as does the list of another playlist.
 */
export async function downloadPlace(
  context: LaunchContext,
  download: DownloadEntry,
  fault: AddressFault | null = null,
) {
  const { films, series } = context.services;
  const ticket = films.takeTicket();
  const isListed = download.playlistId === context.playlistId;
  const isRecent = fault && isListed && (await (download.kind === 'movie' ? films : series).revalidate());
  if (fault === 'changed' && !isRecent) return undefined;
  const place = await findPlace(context, download, fault);
  // The viewer may have gone over to another playlist, whose list says nothing of the download.
  return films.isStale(ticket) ? undefined : place;
}

async function findPlace(
  context: LaunchContext,
  download: DownloadEntry,
  fault: AddressFault | null,
): Promise<DownloadPlace | 'taken' | 'awaited' | null | undefined> {
  const { films, series, catalogueMatcher, episodeLists } = context.services;
  const { playlistId, kind, contentId, seriesId, tmdbId, year, stream } = download;
  const known = stream ? { contentId, seriesId, stream } : null;
  // At a start, nobody knows yet which playlist is active.
  if (!context.playlistId) return undefined;
  // The list of another playlist is not there, but the backend knows its addresses.
  if (playlistId !== context.playlistId) return known;
  const titles = kind === 'movie' ? films : series;
  if (!titles.isLoaded) return undefined;
  await titles.titlesIndexed();
  // The film may be loaded in another language than that of its tile, which is the viewer's.
  const streamId = (stream && numericId(stream.item)) ?? contentId;
  const heldId = (kind === 'movie' ? streamId : seriesId) ?? 0;
  const title = listedNameOf(download);
  const found = catalogueMatcher.find({
    kind: titles.kind,
    item: { playlistId, id: `${heldId}` },
    listedName: stream?.name,
    title,
    tmdbId,
    year,
    isOwn: true,
    sameKindOnly: true,
  });
  const listed = entryOf(found);
  const place = !listed || versionIdsOf(listed).includes(heldId) ? heldId : listed.id;
  // A portal has more titles than its list, which may know others by the numbers of before.
  const saved = { kind: titles.kind, name: title, tmdbId, year: kind === 'movie' ? year : null };
  const presentId = await titles.presentId(heldId, listed ?? saved, place);
  if (!presentId) return presentId === null ? 'taken' : 'awaited';
  const hasMoved = presentId !== heldId;
  const entry = hasMoved ? titles.byId(presentId) : listed;
  if (!entry) {
    if (titles.byId(heldId) && !titles.hasPages) return 'taken';
    return found.status === 'unsure' ? known : null;
  }
  if (entry.kind === 'movie') {
    if (known && !hasMoved && versionIdsOf(entry).includes(streamId)) return known;
    const moved = { film: entry, item: { playlistId, id: `${presentId}` } };
    const chosen = hasMoved ? moved : await chooseFilm(context, { kind: 'film', film: entry });
    return { contentId: entry.id, stream: filmStream(context, chosen) };
  }
  const wanted = episodeOf(download);
  const listedId = versionIdsOf(entry).find((id) => id === presentId);
  // As the device has read the series last.
  const same = listedId && episodeLists.of([listedId]).episodes.find(({ id }) => id === `${contentId}`);
  const isSame = !fault && same && same.season === wanted?.season && same.episodeNum === wanted.episodeNum;
  if (known && (isSame || (listedId && !wanted))) return known;
  const detail = await episodeLists.read(listedId ?? entry.id);
  // The provider does not answer.
  if (!detail && listedId) return fault === 'changed' ? undefined : known;
  const episode = wanted && episodeByNumber(detail, wanted);
  const id = episode && numericId(episode);
  if (id)
    return { contentId: id, seriesId: listedId ?? entry.id, stream: episodeStream(playlistId, episode) };
  return episodesOf(detail).some((other) => other.id === `${contentId}`) ? 'taken' : null;
}

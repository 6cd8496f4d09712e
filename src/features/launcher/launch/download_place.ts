import { numericId } from '#core/titles.ts';
import { entryOf, episodesOf } from '#features/catalogue';
import { type DownloadEntry, type DownloadPlace, episodeOf, listedNameOf } from '#features/downloads';
import { versionIdsOf } from '#features/library';
import { episodeByNumber } from '../rules/episode_lists.ts';
import { episodeStream } from './episode_launch.ts';
import { chooseFilm, filmStream } from './film_launch.ts';
import type { LaunchContext } from './launch_parts.ts';

/**
 * Where the playlist has the title of a download now, because providers give its number to other titles. 'taken' if
 * another title has that number and this one is gone. Null if nobody can tell, so that the old address counts. Undefined
 * while the list is not there.
 */
export async function downloadPlace(context: LaunchContext, download: DownloadEntry) {
  const { films } = context.services;
  const ticket = films.takeTicket();
  const place = await findPlace(context, download);
  // The viewer may have gone over to another playlist, whose list says nothing of the download.
  return films.isStale(ticket) ? undefined : place;
}

async function findPlace(
  context: LaunchContext,
  download: DownloadEntry,
): Promise<DownloadPlace | 'taken' | null | undefined> {
  const { films, series, catalogueMatcher, episodeLists } = context.services;
  const { playlistId, kind, contentId, seriesId, tmdbId, year, stream } = download;
  const known = stream ? { contentId, seriesId, stream } : null;
  // The list of another playlist is not there, but the backend knows its addresses.
  if (playlistId !== context.playlistId) return known;
  const titles = kind === 'movie' ? films : series;
  if (!titles.isLoaded) return undefined;
  await titles.titlesIndexed();
  // The film may be loaded in another language than that of its tile, which is the viewer's.
  const streamId = (stream && numericId(stream.item)) ?? contentId;
  const found = catalogueMatcher.find({
    kind: kind === 'movie' ? 'movie' : 'series',
    item: { playlistId, id: `${kind === 'movie' ? streamId : seriesId}` },
    listedName: stream?.name,
    title: listedNameOf(download),
    tmdbId,
    year,
    isOwn: true,
    sameKindOnly: true,
  });
  const entry = entryOf(found);
  if (!entry) {
    // A portal has more titles than its list, and is asked for them by name.
    const isListed = titles.byId((kind === 'movie' ? streamId : seriesId) ?? 0) !== null;
    if (isListed && !titles.hasPages) return 'taken';
    return found.status === 'unsure' ? known : null;
  }
  if (entry.kind === 'movie') {
    if (known && versionIdsOf(entry).includes(streamId)) return known;
    const chosen = await chooseFilm(context, { kind: 'film', film: entry });
    return { contentId: entry.id, stream: filmStream(context, chosen) };
  }
  const wanted = episodeOf(download);
  const listedId = versionIdsOf(entry).find((id) => id === seriesId);
  // As the device has read the series last.
  const same = listedId && episodeLists.of([listedId]).episodes.find(({ id }) => id === `${contentId}`);
  const isSame = same && same.season === wanted?.season && same.episodeNum === wanted.episodeNum;
  if (known && (isSame || (listedId && !wanted))) return known;
  const detail = await episodeLists.read(listedId ?? entry.id);
  // The provider does not answer.
  if (!detail && listedId) return known;
  const episode = wanted && episodeByNumber(detail, wanted);
  const id = episode && numericId(episode);
  if (id)
    return { contentId: id, seriesId: listedId ?? entry.id, stream: episodeStream(playlistId, episode) };
  return episodesOf(detail).some((other) => other.id === `${contentId}`) ? 'taken' : null;
}

import { numericId } from '#core/titles.ts';
import { entryOf, episodesOf } from '#features/catalogue';
import { type DownloadEntry, type DownloadPlace, episodeOf, listedNameOf } from '#features/downloads';
import { versionIdsOf } from '#features/library';
import { episodeStream } from './episode_launch.ts';
import { chooseFilm, filmStream } from './film_launch.ts';
import type { LaunchContext } from './launch_parts.ts';

/**
 * Where the playlist has the title of a download now, because providers give its number to other titles. Null while that
 * playlist's list is not there, or if it lacks the title.
 */
export async function downloadPlace(
  context: LaunchContext,
  download: DownloadEntry,
): Promise<DownloadPlace | null> {
  const { films, series, catalogueMatcher, episodeLists } = context.services;
  const { playlistId, kind, contentId, seriesId, tmdbId, year, stream } = download;
  const titles = kind === 'movie' ? films : series;
  if (playlistId !== context.playlistId || !titles.isLoaded) return null;
  await titles.titlesIndexed();
  const known = stream && { contentId, seriesId, stream };
  const found = catalogueMatcher.find({
    kind: kind === 'movie' ? 'movie' : 'series',
    item: { playlistId, id: `${kind === 'movie' ? contentId : seriesId}` },
    title: listedNameOf(download),
    tmdbId,
    year,
    isOwn: true,
    sameKindOnly: true,
  });
  // A portal has more titles than its list.
  if (found.status === 'unsure') return known ?? null;
  const entry = entryOf(found);
  if (!entry) return null;
  if (entry.kind === 'movie') {
    const streamId = stream ? numericId(stream.item) : contentId;
    if (known && versionIdsOf(entry).includes(streamId ?? 0)) return known;
    const chosen = await chooseFilm(context, { kind: 'film', film: entry });
    return { contentId: entry.id, stream: filmStream(context, chosen) };
  }
  if (known && versionIdsOf(entry).includes(seriesId ?? 0)) return known;
  const wanted = episodeOf(download);
  const episode = episodesOf(await episodeLists.read(entry.id)).find(
    ({ season, episodeNum }) => season === wanted?.season && episodeNum === wanted.episodeNum,
  );
  const id = episode && numericId(episode);
  return id ? { contentId: id, seriesId: entry.id, stream: episodeStream(playlistId, episode) } : null;
}

/*
 * Answers /get.php with a playlist of the catalogue's live streams, films and episodes, written
 * for the account that asks. The route checks the account and how long ago it last got a list,
 * then passes a chain of generators to streamText. linesOf turns catalogue entries into Line
 * objects, listOf adds the header and the referer, and plain or withFacts makes the text. Being
 * generators, they build a line only when the next one is asked for.
 */
import { setTimeout as pause } from 'node:timers/promises';
import { type Context, Hono } from 'hono';
import { pick } from '../world.ts';
import { streamText } from './answers.ts';
import { originOf, type ProviderParts, pictureOf, REFERER } from './provider_parts.ts';
import type { ViewerAccount } from './viewers.ts';

interface Line {
  id: number;
  name: string;
  logo: string;
  group: string;
  guideId?: string | null;
  address: string;
}

export function m3uRoutes(parts: ProviderParts) {
  /** When each account was sent a list last. */
  const sentAt = new Map<string, number>();
  return new Hono().get('/get.php', async (context) => {
    const { username, password, type, output } = context.req.query();
    const viewer = parts.viewers.byPassword(username, password);
    if (viewer?.status !== 'Active') return context.text('', 403);
    const { packsList, msBetweenLists, listDelayMs } = parts.troubles;
    // An account that has had no list counts from 1970, so its first request passes.
    const ageMs = Date.now() - (sentAt.get(viewer.username) ?? 0);
    if (ageMs < Math.max(msBetweenLists, listDelayMs)) return context.text('', 403);
    // Noted before the pause, so that a second request during the delay is refused instead of
    // starting another list.
    sentAt.set(viewer.username, Date.now());
    await pause(listDelayMs);
    const isPlain = type === 'm3u';
    const list = streamText(listOf(context, parts, viewer, output ?? 'ts', isPlain), 'audio/x-mpegurl');
    if (!packsList) return list;
    // The packed body goes out under the headers of the plain list; no Content-Encoding is added
    // here.
    return new Response(list.body!.pipeThrough(new CompressionStream('gzip')), { headers: list.headers });
  });
}

function* listOf(
  context: Context,
  parts: ProviderParts,
  viewer: ViewerAccount,
  output: string,
  isPlain: boolean,
) {
  const origin = originOf(context);
  const account = `${encodeURIComponent(viewer.username)}/${encodeURIComponent(viewer.password)}`;
  const query = `username=${encodeURIComponent(viewer.username)}&password=${encodeURIComponent(viewer.password)}`;
  yield isPlain ? '#EXTM3U\n' : `#EXTM3U url-tvg="${origin}/xmltv.php?${query}"\n`;
  const facts = parts.troubles.wantsReferer ? `|Referer=${REFERER}` : '';
  for (const line of linesOf(parts, `${origin}/`, account, output)) {
    line.address += facts;
    yield isPlain ? plain(line) : withFacts(line);
  }
}

function* linesOf(parts: ProviderParts, origin: string, account: string, output: string): Generator<Line> {
  const { catalogue } = parts;
  const { liveCategories, filmCategories, seriesCategories } = catalogue;
  // One map serves all three kinds, so an id that two kinds shared would take the name of the
  // later kind.
  const names = new Map(
    [...liveCategories, ...filmCategories, ...seriesCategories].map(({ id, name }) => [id, name]),
  );
  const groupOf = (categoryId: number) => names.get(categoryId) ?? '';
  for (const stream of catalogue.live()) {
    // For "ts" the address is just account and id, with neither folder nor extension. Any other
    // output gives the "live/" folder and ".m3u8".
    const id = catalogue.liveId(stream);
    yield {
      id,
      name: stream.name,
      logo: stream.channel ? pictureOf(parts, stream.channel.logoPath) : '',
      group: groupOf(stream.categoryId),
      guideId: stream.guideId,
      address: output === 'ts' ? `${origin}${account}/${id}` : `${origin}live/${account}/${id}.m3u8`,
    };
  }
  for (const stream of catalogue.films()) {
    const id = catalogue.filmId(stream);
    yield {
      id,
      name: stream.name,
      logo: stream.hasPicture ? pictureOf(parts, stream.title.posterPath) : '',
      group: stream.categoryIds.map(groupOf).join(';'),
      address: `${origin}movie/${account}/${id}.${stream.container}`,
    };
  }
  for (const episode of catalogue.episodes()) {
    const id = catalogue.episodeId(episode);
    yield {
      id,
      name: episode.name,
      logo: pictureOf(parts, episode.series.title.posterPath),
      group: groupOf(episode.series.categoryId),
      address: `${origin}series/${account}/${id}.mkv`,
    };
  }
}

const plain = ({ name, address }: Line) => `#EXTINF:-1,${name}\n${address}\n`;

/** Most lines are well-formed. The rest imitate hand-written lists and old programs. */
function withFacts({ id, name, logo, group, guideId = '', address }: Line) {
  // The default above covers only undefined; a guideId of null becomes empty here.
  const facts = `tvg-id="${guideId ?? ''}" tvg-name="${name}" tvg-logo="${logo}" group-title="${group}"`;
  switch (pick(24, id, 95)) {
    case 0:
      return `#EXTINF:-1 group-title="${group}" tvg-id='' tvg-logo="${logo}" ,${name}\r\n${address}\r\n`;
    // The number has no quotes, and a blank line parts the facts from the address.
    case 1:
      return `#EXTINF:-1 tvg-chno=${id} ${facts}, ${name} \n\n${address}\n`;
    case 2:
      return `#EXTINF:0,${name}\n#EXTGRP:${group}\n#EXTVLCOPT:http-user-agent=Mozilla/5.0\n${address}\n`;
    default:
      return `#EXTINF:-1 ${facts},${name}\n${address}\n`;
  }
}

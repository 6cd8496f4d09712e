/*
 * Answers requests for live channels, replays, films, episodes and plain clips. The routes at the
 * end look up the viewer and hand over to `Media`, which checks the account, finds the item in the
 * catalogue and picks a way to send it. Live channels and replays are generated group by group and
 * streamed through `#broadcast`, while films and episodes go through `sendFile` as files that can
 * be read from any place. Groups are numbered by wall-clock time since the epoch, so a live
 * stream, a segment and a replay of the same moment ask the studio for the same group. The
 * `troubles` switches change the behaviour at many of these steps.
 */
import { readFile } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';
import { type Context, Hono } from 'hono';
import { CLIPS, type ClipName, SUBTITLES } from '../clips/index.ts';
import { type Readable, sendFile } from './answers.ts';
import type { LiveStream } from './catalogue/live.ts';
import type { Quality } from './catalogue/marks.ts';
import { GROUP_SECONDS } from './media/clip.ts';
import { clockText } from './media/drawn_group.ts';
import type { Container } from './media/studio.ts';
import { type ProviderParts, REFERER } from './provider_parts.ts';
import type { ViewerAccount } from './viewers.ts';

const CLIP_OF: Record<Quality, ClipName> = { SD: 'sd', HD: 'hd', FHD: 'fhd', '4K': 'fhd' };
/** This many groups are sent at once to a new viewer, so that players start immediately. */
const GROUPS_AT_ONCE = 2;
const MANY_GROUPS_AT_ONCE = 4;
const GROUPS_IN_SEGMENT = 2;
const SEGMENT_SECONDS = GROUPS_IN_SEGMENT * GROUP_SECONDS;
const LISTED_SEGMENTS = 4;
const LONGEST_ARCHIVE_MINUTES = 24 * 60;

export interface MediaOptions extends ProviderParts {
  /** Speeds channels up by this factor, for tests that would otherwise take hours. */
  pace: number;
}

/**
 * `12.ts` gives 12. Without leading digits the result is NaN, which fails every comparison.
 */
const numberIn = (file: string) => Number(/^\d+/.exec(file)?.[0]);
const refused = () => new Response(null, { status: 403 });
const missing = () => new Response(null, { status: 404 });
const nowSeconds = () => Date.now() / 1000;

/** Serves the streams of channels, films, episodes and replays. */
export class Media {
  readonly #options: MediaOptions;

  constructor(options: MediaOptions) {
    this.#options = options;
  }

  /** "12.ts" runs without end, "12.m3u8" is a list of pieces. */
  async live(context: Context, viewer: ViewerAccount | undefined, file: string) {
    const stream = this.#options.catalogue.liveById(numberIn(file));
    // The account is checked before the stream, so an inactive viewer gets 403 even for a number
    // that does not exist.
    if (viewer?.status !== 'Active') return refused();
    if (!stream?.channel) return missing();
    if (this.#options.troubles.refusesRanges && context.req.header('Range'))
      return new Response(null, { status: 400 });
    if (!file.endsWith('.m3u8')) {
      const atOnce = this.#options.troubles.sendsAhead ? MANY_GROUPS_AT_ONCE : GROUPS_AT_ONCE;
      return this.#broadcast(context, viewer, (signal) => this.#onAir(stream, atOnce, signal));
    }
    const id = numberIn(file);
    // The list and its pieces share this key, so the text must stay the same as in `segment`; only
    // the last argument differs.
    if (!this.#options.viewers.askPieces(viewer, `pieces of ${id}`, true)) return refused();
    // The segment now on air is left out, because it is not complete. If its number is 100, the
    // list holds 96 to 99.
    const next = Math.floor(nowSeconds() / SEGMENT_SECONDS);
    const segments = Array.from({ length: LISTED_SEGMENTS }, (_, at) => next - LISTED_SEGMENTS + at);
    const ending = this.#options.troubles.hidesEndings ? '' : '.ts';
    const lines = segments.flatMap((segment) => [
      `#EXTINF:${SEGMENT_SECONDS.toFixed(3)},`,
      `/hls/${encodeURIComponent(viewer.username)}/${encodeURIComponent(viewer.password)}/${id}/${segment}${ending}`,
    ]);
    // The sequence number is that of the first listed segment. It comes from the time alone, so it
    // goes up by one whenever the window moves, without any state per viewer.
    const head = [
      '#EXTM3U',
      '#EXT-X-VERSION:3',
      '#EXT-X-TARGETDURATION:4',
      `#EXT-X-MEDIA-SEQUENCE:${segments[0]}`,
    ];
    return context.body(`${[...head, ...lines].join('\n')}\n`, 200, {
      'Content-Type': 'application/vnd.apple.mpegurl',
      'Cache-Control': 'no-cache',
    });
  }

  async segment(viewer: ViewerAccount | undefined, id: number, file: string) {
    const [stream, segment] = [this.#options.catalogue.liveById(id), numberIn(file)];
    if (viewer?.status !== 'Active') return refused();
    // A segment that has not begun yet is reported as missing.
    if (!stream?.channel || segment * SEGMENT_SECONDS > nowSeconds()) return missing();
    if (!this.#options.viewers.askPieces(viewer, `pieces of ${id}`, false)) return refused();
    // Segment 50 consists of groups 100 and 101.
    const groups = Array.from({ length: GROUPS_IN_SEGMENT }, (_, at) =>
      this.#group(stream, segment * GROUPS_IN_SEGMENT + at),
    );
    return new Response(Buffer.concat(await Promise.all(groups)), {
      headers: { 'Content-Type': 'video/mp2t' },
    });
  }

  /** A past programme. `start` is on the provider's clock. */
  async archive(
    context: Context,
    viewer: ViewerAccount | undefined,
    file: string,
    start: string,
    minutes: number,
  ) {
    const stream = this.#options.catalogue.liveById(numberIn(file));
    const from = this.#options.clock.read(start);
    if (viewer?.status !== 'Active') return refused();
    const oldest = nowSeconds() - (stream?.archiveDays ?? 0) * 86_400;
    // The start has to be readable, in the past and within the days that the channel keeps. A
    // channel without `archiveDays` keeps none.
    const isKept = stream?.channel && from !== null && from > oldest && from < nowSeconds();
    // Written as a negation so that NaN, from a missing or malformed duration, is turned away too.
    if (!isKept || !(minutes > 0)) return missing();
    // The start is rounded up and the end down, so only whole groups inside the span are sent. As
    // the end is never later than now, these groups are all over already.
    const first = Math.ceil(from / GROUP_SECONDS);
    const to = Math.min(from + Math.min(minutes, LONGEST_ARCHIVE_MINUTES) * 60, nowSeconds());
    return this.#broadcast(context, viewer, () =>
      this.#recorded(stream, first, Math.floor(to / GROUP_SECONDS)),
    );
  }

  async film(context: Context, viewer: ViewerAccount | undefined, file: string) {
    const film = this.#options.catalogue.filmById(numberIn(file));
    if (viewer?.status !== 'Active') return refused();
    if (!film) return missing();
    const { container, quality, title } = film;
    const name = CLIP_OF[quality];
    return this.longClip(context, name, container, numberIn(file), title.runtimeMinutes * 60, viewer);
  }

  async episode(context: Context, viewer: ViewerAccount | undefined, file: string) {
    const episode = this.#options.catalogue.episodeById(numberIn(file));
    if (viewer?.status !== 'Active') return refused();
    if (!episode) return missing();
    const { quality, title } = episode.series;
    const name = CLIP_OF[quality];
    return this.longClip(context, name, 'mkv', numberIn(file), title.runtimeMinutes * 60, viewer);
  }

  async clip(context: Context, name: ClipName) {
    const bytes = await readFile(CLIPS[name]);
    // Wraps the loaded bytes in the shape that `sendFile` reads from, so this short file takes the
    // same path as the long ones.
    const file = { bytes: bytes.length, read: (from: number, to: number) => [bytes.subarray(from, to)] };
    return sendFile(context, file, 'video/mp4');
  }

  async longClip(
    context: Context,
    name: ClipName,
    container: Container,
    number: number,
    seconds: number,
    viewer?: ViewerAccount,
  ) {
    const film = await this.#options.studio.film(name, container, number, seconds);
    // Clips asked for without a viewer never take up a connection.
    const isCounted = viewer && this.#options.troubles.endsOldest;
    const type = container === 'mp4' ? 'video/mp4' : 'video/x-matroska';
    return sendFile(context, isCounted ? this.#counted(film, viewer) : film, type);
  }

  /**
   * Wraps a film so that reading it occupies one of the viewer's connections. The generator's body
   * runs only once reading starts, so the place is taken then and not when the wrapper is made.
   */
  #counted(film: Readable, viewer: ViewerAccount): Readable {
    const { viewers } = this.#options;
    return {
      bytes: film.bytes,
      *read(from, to) {
        let isEnded = false;
        const leave = viewers.replaceOldest(viewer, () => {
          isEnded = true;
        });
        try {
          for (const piece of film.read(from, to)) {
            // The callback can only set a flag; the reading stops here, before the next piece is
            // handed out.
            if (isEnded) throw new Error('A newer stream has taken the connection');
            yield piece;
          }
        } finally {
          // Also runs when the reader stops early or an error is thrown, so the place is given
          // back in those cases too.
          leave();
        }
      },
    };
  }

  async #broadcast(
    context: Context,
    viewer: ViewerAccount,
    run: (signal: AbortSignal) => AsyncGenerator<Buffer>,
  ) {
    const headers = { 'Content-Type': 'video/mp2t' };
    // Answered before `connect`, so a HEAD request does not use up a connection.
    if (context.req.method === 'HEAD') return new Response(null, { headers });
    const stopped = new AbortController();
    const leave = await this.#options.viewers.connect(viewer, () => stopped.abort());
    if (!leave) return refused();
    // The end of the groups, a cancelled body and the callback given to `connect` all abort this
    // one signal. It fires once, so `leave` is called once whichever comes first.
    stopped.signal.addEventListener('abort', leave);
    const groups = run(stopped.signal);
    // With a high water mark of 0 a group is made only when the reader asks for it, not ahead of
    // time.
    const body = new ReadableStream<Uint8Array>(
      {
        async pull(controller) {
          const { done, value } = await groups.next();
          // The signal may have been aborted while the group was being made, in which case the
          // group is dropped.
          if (!done && !stopped.signal.aborted) return controller.enqueue(value);
          stopped.abort();
          controller.close();
        },
        cancel: () => stopped.abort(),
      },
      { highWaterMark: 0 },
    );
    return new Response(body, { headers });
  }

  async *#onAir(stream: LiveStream, atOnce: number, signal: AbortSignal) {
    // Begins `atOnce` groups back, so that the groups sent immediately are already complete.
    const first = Math.floor(nowSeconds() / GROUP_SECONDS) - atOnce;
    const start = performance.now();
    for (let at = 0; ; at++) {
      // With `atOnce` at 2, the first two groups are due at once, the third after one group's
      // length and so on, divided by the pace. Due times count from the start, so delays do not
      // add up.
      const dueMs = ((at - atOnce + 1) * GROUP_SECONDS * 1000) / this.#options.pace;
      // An abort ends the wait early with an error. It is swallowed here, and the check below ends
      // the generator.
      await wait(Math.max(0, start + dueMs - performance.now()), null, { signal }).catch(() => {}); // stopped
      // Due times go on during a freeze, so the groups that were held back follow without waiting
      // once it ends.
      while (this.#options.troubles.isFrozen && !signal.aborted) await wait(100);
      if (signal.aborted) return;
      yield await this.#group(stream, first + at);
    }
  }

  async *#recorded(stream: LiveStream, first: number, end: number) {
    for (let group = first; group < end; group++) {
      yield await this.#group(stream, group);
      // Replays are not paced, so this gives other work a turn between groups.
      await wait(0);
    }
  }

  #group(stream: LiveStream, group: number) {
    const { catalogue, clock, studio, troubles } = this.#options;
    // Gives the time of day: 90000 seconds with an offset of 3600 make 93600, which leaves 7200,
    // or two o'clock. The studio's cache key does not include this text, so it has to depend on
    // the group alone.
    const clockAt = (seconds: number) => clockText((seconds + clock.offset(seconds)) % 86_400);
    const id = catalogue.liveId(stream);
    return studio.channelGroup(CLIP_OF[stream.quality], id, group, clockAt, troubles.hidesLanguages);
  }
}

export function mediaRoutes(options: MediaOptions, media: Media) {
  const { troubles } = options;
  // Without the wanted referer the viewer is undefined, which the handlers answer with 403, just
  // as for an account that is not active.
  const viewerOf = (context: Context) =>
    troubles.wantsReferer && context.req.header('Referer') !== REFERER
      ? undefined
      : options.viewers.byPassword(context.req.param('username'), context.req.param('password'));
  // Routes are tried in this order. The last one takes any path of three parts that ends in
  // digits, such as `/clips/sd/60`, so it has to stay behind the more specific ones.
  return new Hono()
    .get('/live/:username/:password/:file', (context) =>
      media.live(context, viewerOf(context), context.req.param('file')),
    )
    .get('/hls/:username/:password/:id/:file', (context) =>
      media.segment(viewerOf(context), numberIn(context.req.param('id')), context.req.param('file')),
    )
    .get('/timeshift/:username/:password/:minutes/:start/:file', (context) => {
      // Replays are served either here or by the script below, depending on one switch; the other
      // address answers 404.
      if (troubles.replaysByScript) return missing();
      const { minutes, start, file } = context.req.param();
      return media.archive(context, viewerOf(context), file, start, Number(minutes));
    })
    .get('/streaming/timeshift.php', (context) => {
      // Parameters may be absent. A missing duration becomes NaN, which `archive` answers with
      // 404.
      const { username, password, stream = '', start = '', duration } = context.req.query();
      const viewer = options.viewers.byPassword(username, password);
      return troubles.replaysByScript
        ? media.archive(context, viewer, stream, start, Number(duration))
        : missing();
    })
    .get('/movie/:username/:password/:file', (context) =>
      media.film(context, viewerOf(context), context.req.param('file')),
    )
    .get('/series/:username/:password/:file', (context) =>
      media.episode(context, viewerOf(context), context.req.param('file')),
    )
    .get('/clips/:name/:file', (context) => {
      const { name, file } = context.req.param();
      const seconds = numberIn(file);
      if (!isClip(name) || !(seconds > 0)) return missing();
      return media.longClip(context, name, 'mkv', 0, seconds);
    })
    .get('/clips/:file', async (context) => {
      // `fr.srt` splits into `fr` and `srt`. Only the two known subtitle names and the names in
      // `CLIPS` reach a file.
      const [name = '', kind] = context.req.param('file').split('.');
      if (kind === 'srt' && (name === 'fr' || name === 'en'))
        return context.text(await readFile(SUBTITLES[name], 'utf8'));
      return kind === 'mp4' && isClip(name) ? media.clip(context, name) : missing();
    })
    .get('/:username/:password/:file{[0-9]+}', (context) =>
      media.live(context, viewerOf(context), context.req.param('file')),
    );
}

/**
 * `hasOwn` keeps inherited names such as `constructor` from passing as clips.
 */
const isClip = (name: string): name is ClipName => Object.hasOwn(CLIPS, name);

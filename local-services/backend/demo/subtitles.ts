/*
 * Imitates a subtitle service: link an account, search, ask for a download, fetch the file. The
 * file id ties the steps together, since search packs title, season, episode and variant into it,
 * and the file route reads the variant back from its last digit. The account and the day's count
 * of downloads are stored in the household. Fetching the file needs neither, so the limits apply
 * when the link is handed out.
 */
import { readFile } from 'node:fs/promises';
import { type Context, Hono } from 'hono';
import { SUBTITLES } from '../../clips/index.ts';
import { DAY_MS, HOUR_MS } from '../../durations.ts';
import { TitleSearch } from '../../titles/search.ts';
import { integerOf, textOf, trimmedTextOf } from '../../unknown.ts';
import { pick, type Title, titleById } from '../../world.ts';
import { missing, originOf, type SignedIn } from '../calls.ts';
import { playlistFor } from '../playlists.ts';
import { Refused } from '../refused.ts';
import { answer, bodyOf, done, queryOf, routes } from '../routes.ts';

/** The only subtitle account there is. It guards nothing but the demo's own files. */
const DEMO_LOGIN = 'demo';
const DOWNLOADS_PER_DAY = 20;
const CLIP_MS = 19_200;
const LONGEST_FILM_MS = 3 * HOUR_MS;
/** The last digit of a file id is an index into this list. */
const FILES = [
  { language: 'fr', source: 'WEB', hearingImpaired: false },
  { language: 'fr', source: 'BluRay', hearingImpaired: true },
  { language: 'en', source: 'WEB', hearingImpaired: false },
  { language: 'en', source: 'BluRay', hearingImpaired: true },
] as const;

/** Online subtitles. They exist only for the demo provider's titles, so other playlists get no results. */
export function subtitleRoutes(demoAddress: string) {
  const titles = new TitleSearch();
  const accountOf = (context: Context<SignedIn>) => {
    // Unlinking stores an empty object, so the account counts as configured only if a username is
    // in it.
    const username = context.var.household.get<{ username?: string }>('subtitles-account')?.username;
    return { configured: username !== undefined, username };
  };
  return routes()
    .get('/subtitles/account', (context) => answer(context, accountOf(context)))
    .post('/subtitles/account', async (context) => {
      const body = await bodyOf(context);
      const username = trimmedTextOf(body.username) ?? missing('username');
      const password = textOf(body.password) || missing('password');
      if (username !== DEMO_LOGIN || password !== DEMO_LOGIN) throw new Refused(422, 'The login was refused');
      await context.var.household.put('subtitles-account', { username });
      return answer(context, accountOf(context));
    })
    .delete('/subtitles/account', async (context) => {
      await context.var.household.put('subtitles-account', {});
      return done(context);
    })
    .get('/subtitles/search', (context) => {
      if (!playlistFor(context)?.url.startsWith(demoAddress)) return answer(context, { results: [] });
      const { tmdbId, query = '', languages, ...numbers } = queryOf(context);
      // Missing or unreadable numbers become 0. Unless both are set, the search is for a film,
      // whose file ids then carry zeros in these places.
      const [season, episode] = [Number(numbers.season) || 0, Number(numbers.episode) || 0];
      const kind = season && episode ? 'tv' : 'movie';
      // Without an id the name decides, less a year at its end: "Some Film 1999" is looked up as
      // "Some Film".
      const title = tmdbId
        ? titleById(kind, Number(tmdbId))
        : titles.find(kind, query.replace(/\s(19|20)\d\d$/, ''))[0];
      // An episode beyond the end of its season gets no results, nor does a season that the title
      // lacks.
      const exists = title && (kind === 'movie' || episode <= (title.seasons[season - 1] ?? 0));
      const results = exists ? filesOf(title, season, episode) : [];
      // Without a list of languages no file is filtered out.
      const wanted = languages?.split(',');
      return answer(context, { results: results.filter((file) => wanted?.includes(file.language) ?? true) });
    })
    .post('/subtitles/download', async (context) => {
      const fileId = integerOf((await bodyOf(context)).fileId) ?? missing('fileId');
      if (!accountOf(context).configured) throw new Refused(409, 'No subtitle account is linked');
      const { household } = context.var;
      // Days are counted in UTC. A count stored on another day is ignored, so no job has to reset
      // it.
      const today = Math.floor(Date.now() / DAY_MS);
      const used = household.get<{ day: number; count: number }>('subtitles-quota');
      const count = used?.day === today ? used.count : 0;
      // With 19 used, the twentieth download still passes; the next is refused until midnight UTC.
      if (count >= DOWNLOADS_PER_DAY) {
        const resetTimeUtc = new Date((today + 1) * DAY_MS).toISOString();
        throw new Refused(429, 'No more downloads today', { code: 'SUBTITLES_QUOTA_EXCEEDED', resetTimeUtc });
      }
      // Asking for the same file again counts again.
      await household.put('subtitles-quota', { day: today, count: count + 1 });
      return answer(context, { link: `${originOf(context)}/api/subtitles/files/${fileId}` });
    });
}

/** Download links are fetched without a token. */
export const subtitleFileRoutes = () =>
  new Hono().get('/subtitles/files/:id', async (context) => {
    // Digits 4 to 9 and ids that are no number find no entry and end in 404. The rest of the id is
    // not looked at.
    const file = FILES[Number(context.req.param('id')) % 10];
    if (!file) throw new Refused(404, 'No such file', { code: 'NOT_FOUND' });
    return context.text(repeatCues(await readFile(SUBTITLES[file.language], 'utf8')));
  });

function filesOf(title: Title, season: number, episode: number) {
  const twoDigits = (number: number) => String(number).padStart(2, '0');
  const part = title.kind === 'tv' ? `S${twoDigits(season)}E${twoDigits(episode)}` : title.year;
  // Title 7, season 2, episode 5 and index 3 give ((7 * 10 + 2) * 100 + 5) * 10 + 3 = 72053. A
  // season thus has one digit of its own and an episode two.
  return FILES.map(({ language, source, hearingImpaired }, index) => {
    const release = `${title.names.en.replaceAll(' ', '.')}.${part}.1080p.${source}`;
    return {
      language,
      fileId: ((title.tmdbId * 10 + season) * 100 + episode) * 10 + index,
      fileName: `${release}.${language}.srt`,
      release,
      downloadCount: (hearingImpaired ? 100 : 2000) + pick(1900, title.index, episode, index),
      hearingImpaired,
      hd: true,
      fromTrusted: !hearingImpaired,
      aiTranslated: false,
    };
  });
}

/** Demo films loop one clip, so their subtitles loop its cues. */
function repeatCues(clip: string) {
  const cues = clip.trim().split(/\n\n/);
  const repeated: string[] = [];
  // Three hours hold 562.5 clips, so the cues are repeated 563 times.
  for (let offsetMs = 0; offsetMs < LONGEST_FILM_MS; offsetMs += CLIP_MS) {
    // A subtitle time has a comma where a date needs a point, so it is swapped and swapped back.
    // In the second round 00:00:02,500 becomes 00:00:21,700.
    const shift = (time: string) =>
      new Date(Date.parse(`1970-01-01T${time.replace(',', '.')}Z`) + offsetMs)
        .toISOString()
        .slice(11, 23)
        .replace('.', ',');
    // Cue numbers run on through the repetitions, because they come from the count of cues written
    // so far.
    for (const cue of cues)
      repeated.push(cue.replace(/^\d+/, `${repeated.length + 1}`).replace(/\d\d:\d\d:\d\d,\d{3}/g, shift));
  }
  return `${repeated.join('\n\n')}\n`;
}

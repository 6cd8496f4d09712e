import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseEnv } from 'node:util';
import { SETTINGS, type SettingName } from '#platform/contract.ts';

export type Settings = Partial<Record<SettingName, string>>;

/**
 * Settings with the same prefix belong to one service and are taken together: a key fits only its own server.
 */
const SERVICES = [
  'KORVELLO_API',
  'KORVELLO_ACCOUNTS',
  'KORVELLO_REFERENCE',
  'KORVELLO_PROBE',
  'KORVELLO_TRAILER',
  'KORVELLO_DEMO',
];
/**
 * These come with the embedded backend only: a hosted one knows real films, and would save the addresses of
 * the embedded teams' pictures with the viewer's follows.
 */
const BACKEND_SERVICES = ['KORVELLO_TMDB', 'KORVELLO_SPORTS'];

/** The user's own key is used with the public film database unless another address is set. */
const PUBLIC_TMDB = {
  KORVELLO_TMDB_URL: 'https://api.themoviedb.org',
  KORVELLO_TMDB_IMAGES_URL: 'https://image.tmdb.org',
};

/** Plays its trailers. The embedded stand-in knows only those of the demo. */
const PUBLIC_TRAILERS = 'https://www.youtube.com/embed';

/** Without these nobody can sign in. */
const NEEDED: readonly SettingName[] = ['KORVELLO_API_URL', 'KORVELLO_ACCOUNTS_URL'];
const LONGEST_ANSWER_MS = 10_000;

/** The settings page of the film database shows both, and many copy the wrong one. */
export const FILM_KEY_REFUSED =
  'KORVELLO_TMDB_KEY is refused, so your own playlists have no film data. ' +
  'It has to be the short "API Key", not the longer token beside it.';

/** Environment variables first, then the settings file. */
export function readSettings(own: string, environment: NodeJS.ProcessEnv = process.env) {
  const file = parseEnv(readIfThere(join(own, 'settings.env')));
  const read = (name: string) => environment[name] || file[name] || undefined;
  const given: Settings = {};
  for (const name of SETTINGS) {
    const value = read(name);
    if (value) given[name] = value;
  }
  return { given, environment: read('ENVIRONMENT') };
}

/** Uses the embedded settings for every service that has no setting of its own. */
export function fillSettings(given: Settings, embedded: Settings): Settings {
  const filled = { ...(given.KORVELLO_TMDB_KEY && PUBLIC_TMDB), ...given };
  const { KORVELLO_TMDB_IMAGES_URL } = PUBLIC_TMDB;
  const isHosted =
    hostOf(given.KORVELLO_API_URL ?? embedded.KORVELLO_API_URL) !== hostOf(embedded.KORVELLO_API_URL);
  // Without a key too, since a hosted backend sends the paths of pictures.
  if (isHosted && !given.KORVELLO_TMDB_URL) filled.KORVELLO_TMDB_IMAGES_URL ??= KORVELLO_TMDB_IMAGES_URL;
  for (const service of isHosted ? SERVICES : [...SERVICES, ...BACKEND_SERVICES]) {
    const names = SETTINGS.filter((name) => name.startsWith(service));
    if (names.some((name) => given[name])) continue;
    for (const name of names) if (embedded[name]) filled[name] = embedded[name];
  }
  if (filled.KORVELLO_TMDB_URL === PUBLIC_TMDB.KORVELLO_TMDB_URL)
    filled.KORVELLO_TRAILER_EMBED_URL = given.KORVELLO_TRAILER_EMBED_URL ?? PUBLIC_TRAILERS;
  return filled;
}

/** With the port, because a hosted backend can run on this machine, too. */
const hostOf = (address = '') => (URL.canParse(address) ? new URL(address).host : address);

/** The film database that the user configured, which the embedded backend then uses too. */
export function configuredTmdb(given: Settings) {
  const { KORVELLO_TMDB_URL: url, KORVELLO_TMDB_IMAGES_URL, KORVELLO_TMDB_KEY } = fillSettings(given, {});
  return url ? { url, imagesUrl: KORVELLO_TMDB_IMAGES_URL ?? url, key: KORVELLO_TMDB_KEY ?? '' } : undefined;
}

/** The page could only say that there is no connection. */
export async function describeWrongAddresses(given: Settings) {
  const lines = SETTINGS.map(async (name) => {
    const address = given[name];
    if (!address || !/_URL$/.test(name)) return [];
    if (!/^https?:\/\//i.test(address) || !URL.canParse(address))
      return [`${name} is no address like https://example.org, so nothing can be reached there.`];
    if (!NEEDED.includes(name)) return [];
    const question = { method: 'HEAD', signal: AbortSignal.timeout(LONGEST_ANSWER_MS) };
    // Any response will do. Its status says nothing about the address.
    const failure = await fetch(address, question).then(() => null, toReason);
    return failure ? [`${name} does not answer: ${new URL(address).host}, ${failure}.`] : [];
  });
  return (await Promise.all(lines)).flat();
}

/** fetch() itself only says "fetch failed". */
const toReason = (error: Error) => (error.cause instanceof Error ? error.cause : error).message;

function readIfThere(path: string) {
  try {
    return readFileSync(path, 'utf8');
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return '';
    throw error;
  }
}

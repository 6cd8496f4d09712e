import type { TitleKind } from '#core/titles.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import { titlesOf } from '#features/catalogue';
import { contentId, isCompleted, kindOfEntry } from '#features/library';
import type { KitServices } from '#kit/kit_services.ts';
import type { TitlesServices } from '../titles_services.ts';

/** After this many attempts a link opens with whatever has loaded. */
const MOST_WAITS = 5;
const WAIT_MS = 2500;

type LinkServices = TitlesServices & KitServices;

/** Opens korvello://share?tmdb=603&type=movie. */
export async function openShareLink({ searchParams }: URL, services: LinkServices, attempts: number) {
  const tmdbId = idOf(searchParams.get('tmdb'));
  if (!tmdbId) return undefined;
  const kind = searchParams.get('type') === 'series' ? 'series' : 'movie';
  if (!(await hasLoaded(services, kind)) && attempts < MOST_WAITS) return 'later';
  void services.titleLinks.open('title', { kind, tmdbId, title: '' });
  return undefined;
}

/** Opens korvello://content/movie/123?tmdb=603&resume=1, and the same for "series". */
export async function openContentLink(
  { pathname, searchParams }: URL,
  services: LinkServices,
  attempts: number,
) {
  const { watchProgress, launcher, pendingAutoplay, titleLinks, device, catalogueMatcher } = services;
  const [segment, idText] = pathname.split('/').filter(Boolean);
  const kind = segment === 'series' ? 'series' : 'movie';
  // Saved progress can have a negative number.
  const id = idText?.startsWith('-') ? Number(idText) || undefined : idOf(idText);
  const tmdbId = idOf(searchParams.get('tmdb'));
  if (!idText || (!id && !tmdbId)) return undefined;
  const resumes = id !== undefined && searchParams.get('resume') === '1';
  if (!(await hasLoaded(services, kind, resumes)) && attempts < MOST_WAITS) return 'later';

  // The unfinished titles first: a seen episode may be newer than the one that the link was made for.
  const entry = [...watchProgress.continueWatchingItems, ...watchProgress.items].find(
    (item) =>
      !item.elsewhere &&
      kindOfEntry(item) === kind &&
      contentId(item) === id &&
      (!tmdbId || !item.tmdbId || item.tmdbId === tmdbId),
  );
  // After a seen episode the page knows which one follows.
  if (resumes && entry && !isCompleted(entry) && device.isTvDevice)
    return void launcher.playWatchItem(services, entry);
  if (resumes) pendingAutoplay.armPendingAutoplay({ contentId: id, kind, tmdbId });
  // The entry's name lets the opener notice an id that the provider has given to another title.
  const title = (resumes && entry?.title) || '';
  const item = catalogueMatcher.itemOf(id);
  void titleLinks.open('title', { kind, item, tmdbId, title, isOwn: entry ? true : undefined });
  return undefined;
}

const idOf = (text: string | null | undefined) => (/^[1-9]\d*$/.test(text ?? '') ? Number(text) : undefined);

/** Without the catalogue, a title of the playlist would open as one that is not in it. */
async function hasLoaded(
  { films, series, playlists, watchProgress }: LinkServices,
  kind: TitleKind,
  needsProgress = false,
) {
  const titles = titlesOf({ films, series }, kind);
  const isReady = () => titles.knowledge !== 'loading' && (!needsProgress || watchProgress.loaded);
  const loadList = async () => {
    // The link may have started the application.
    if (!playlists.activePlaylist) await playlists.loadPlaylists();
    if (titles.knowledge === 'loading') await titles.loadItems();
  };
  if (playlists.activePlaylist && isReady()) return true;
  await waitAtMost(
    WAIT_MS,
    Promise.all([loadList(), needsProgress && watchProgress.loadContinueWatching()]),
    null,
  );
  return isReady();
}

import type { InteractionType } from '#core/services/interaction_service.ts';
import { type CatalogueTitle, entryOf, type TitleLink } from '#features/catalogue';
import type { TitlesServices } from '../titles_services.ts';
import { readItemId } from './item_id.ts';
import { type TitlePages, titlePagesFor } from './title_pages.ts';

const RAIL_CLICKS: Readonly<Record<string, InteractionType>> = {
  for_you: 'RECO_CLICK',
  trending: 'TRENDING_CLICK',
  because_watched: 'BECAUSE_WATCHED_CLICK',
};

/**
 * Opens the playlist's own page of a title, or else the page that shows it from TMDB.
 * Resolves when it has closed.
 */
export function openTitleInPlaylist(services: TitlesServices, given: TitleLink) {
  const tmdbId = given.tmdbId ?? readItemId(given.itemId ?? '').tmdbId;
  const link = { ...given, tmdbId };
  const entry = link.entry ?? entryOf(services.catalogueMatcher.find(link));
  const pages = titlePagesFor(services.device.isTvDevice);
  trackOpening(services, link, !entry);
  const page = entry ? playlistPageOf(pages, entry) : <pages.Unlisted link={link} />;
  return services.navigator.push(page, pages.route);
}

export const playlistPageOf = (
  { Film, Series }: Pick<TitlePages, 'Film' | 'Series'>,
  entry: CatalogueTitle,
) => (entry.kind === 'series' ? <Series series={entry} /> : <Film film={entry} />);

/** The facts of the tapped rail, which go with every event that the tap leads to. */
export const railContextOf = ({ rail }: TitleLink) =>
  rail && { rail: rail.name, position: Math.max(0, rail.position) };

function trackOpening({ interactions }: TitlesServices, link: TitleLink, isUnlisted: boolean) {
  const { tmdbId, genres } = link;
  const [rating, releaseYear] = [link.rating ?? undefined, link.year ?? undefined];
  if (!tmdbId) return;
  const mediaType = link.kind === 'series' ? 'SERIES' : 'MOVIE';
  const track = (interactionType: InteractionType, metadata: Record<string, unknown>) =>
    interactions.trackInteraction({ tmdbId, interactionType, mediaType, metadata });
  const rail = railContextOf(link);
  const click = rail && RAIL_CLICKS[rail.rail];
  if (click) track(click, rail);
  if (isUnlisted) track('DETAIL_VIEW', { genres, rating, releaseYear, ...rail });
  else if (rail) track('DETAIL_VIEW', rail);
}

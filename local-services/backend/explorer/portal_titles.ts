import { categoryLanguage } from '#text/category_names.ts';
import { replaces } from '#text/provider_answer.ts';
import { integerOf, numberOf, oneOf, trimmedTextOf } from '../../unknown.ts';
import { profileOf } from '../calls.ts';
import { rowsOf } from '../film_data/film_records.ts';
import type { Household } from '../household.ts';
import { findPlaylist } from '../playlists.ts';
import type { ListedTitle } from '../provider_clients/provider_client.ts';
import { bodyOf, done, routes } from '../routes.ts';
import { OwnTitles } from './own_titles.ts';

const MOST_TITLES = 1000;
/** Without a profile: where earlier versions kept them for all. */
const keyOf = (playlistId: string, profileId?: string) =>
  ['playlist', playlistId, 'newest-titles', profileId].filter(Boolean).join('/');

/**
 * Takes in titles of portals, which only the viewer's devices open. They are those that the profile sees which uses the
 * device.
 */
export const portalTitleRoutes = () =>
  routes().post('/playlists/:id/newest-titles', async (context) => {
    const { household } = context.var;
    const key = keyOf(findPlaylist(household, context.req.param('id')).id, profileOf(context).id);
    const titles = rowsOf((await bodyOf(context)).items)
      .slice(0, MOST_TITLES)
      .flatMap((row) => readTitle(row) ?? []);
    if (replaces(household.list(key).length, titles.length)) await household.put(key, titles);
    return done(context);
  });

/** Undefined until a device has sent some. */
export function portalTitles(household: Household, playlistId: string, profileId: string) {
  const stored =
    household.get<ListedTitle[]>(keyOf(playlistId, profileId)) ??
    household.get<ListedTitle[]>(keyOf(playlistId));
  if (!stored) return undefined;
  const titles = new OwnTitles();
  // Earlier versions stored one category.
  for (const title of stored) if (title.looks?.categories) titles.add(title);
  return titles;
}

function readTitle(row: Record<string, unknown>): ListedTitle | undefined {
  const type = oneOf(['movie', 'series'], row.type);
  const [name, streamId] = [trimmedTextOf(row.name), trimmedTextOf(row.streamId)];
  if (!type || !name || !streamId) return undefined;
  const [category, categoryId] = [trimmedTextOf(row.category), trimmedTextOf(row.categoryId)];
  return {
    kind: type === 'series' ? 'tv' : 'movie',
    name,
    streamId,
    added: integerOf(row.added),
    categoryLanguage: categoryLanguage(category ?? '') ?? undefined,
    looks: {
      categories: category ? [category] : [],
      categoryIds: categoryId ? [categoryId] : [],
      picture: trimmedTextOf(row.imageUrl),
      rating: numberOf(row.rating),
      year: integerOf(row.year),
      plot: trimmedTextOf(row.overview),
    },
  };
}

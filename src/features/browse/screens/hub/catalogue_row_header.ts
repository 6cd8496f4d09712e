/*
 * Chooses the heading of a hub row. Rows to resume and platform rows are settled by their kind,
 * the others by their id. The result is plain data: translated texts and, for rows about one
 * platform, its key, name and colour. `CatalogueSection` shows the texts and uses the key to
 * decide what "See all" opens.
 */
import type { TFunction } from 'i18next';
import type { TitleKind } from '#core/titles.ts';
import { platformStyles, titleCountText } from '#features/posters';
import type { PlatformKey } from '#text/platforms.ts';
import type { HubRow } from '../../hub_data/hub.ts';

export interface CatalogueRowHeader {
  readonly title: string;
  readonly subtitle?: string | undefined;
  /** Its name follows the title in its own colour, and "See all" opens its page. */
  readonly platform?: PlatformKey | undefined;
  readonly platformWord?: string | undefined;
  readonly platformWordColour?: string | undefined;
}

export function catalogueRowHeader(t: TFunction, row: HubRow<unknown>, kind: TitleKind): CatalogueRowHeader {
  if (row.kind === 'resume')
    return { title: t('catalog.resume'), subtitle: t('catalog.resumeSub', { count: row.resume.length }) };
  if (row.kind === 'platforms') return { title: t('catalog.platforms'), subtitle: t('catalog.inPlaylist') };
  const { id, total, platform } = row;
  // A total of 0 still gives a subtitle, because the test is for a number and not for truth.
  // Without a total there is none.
  const counted = (title: string) => ({
    title,
    subtitle: typeof total === 'number' ? titleCountText(t, total, kind) : undefined,
  });
  // There is no default case, so under strict null checks the compiler reports an id that has no
  // heading.
  switch (id) {
    case 'top10':
      return { title: t('catalog.top10'), subtitle: t('catalog.inPlaylist') };
    // The loaded entries are counted when no total is given: 12 entries without a total give a
    // count of 12.
    case 'recent':
      return {
        title: t('catalog.recent'),
        subtitle: t('catalog.recentSub', { count: total ?? row.entries.length }),
      };
    case 'short':
    case 'newEpisodes':
    case 'korean':
      return { title: t(`catalog.${id}`), subtitle: t(`catalog.${id}Sub`) };
    case 'favorites':
      return { title: t('catalog.myList') };
    case 'classics':
    case 'hubTop10':
    case 'hubTopRated':
      return { title: t(`catalog.${id}`) };
    case 'bestOf':
    case 'gems': {
      // The ids above are the ones that pass `platform` on. Without a platform the name and colour
      // stay undefined, and the header shows the title alone.
      const style = platform && platformStyles[platform];
      return {
        title: t(`catalog.${id}`),
        platform,
        platformWord: style?.displayName,
        platformWordColour: style?.accent,
      };
    }
    case 'hubRecent':
    case 'hubMini':
    case 'hubKorean':
      return counted(t(`catalog.${id}`));
    case 'hubGenre':
      return counted(row.genreName ?? '');
    case 'listAdded':
      return { title: t('catalog.recent') };
    // Shares its title text with `hubRecent`, but shows no count.
    case 'listNewest':
      return { title: t('catalog.hubRecent') };
    case 'listRated':
      return { title: t('catalog.hubTopRated') };
    case 'listUhd':
      return { title: t('vod.available4K') };
    case 'listCategory':
      return counted(row.category?.label ?? '');
    case 'listAll':
      return { title: t(kind === 'series' ? 'series.allSeries' : 'vod.allMovies') };
    case 'hubFrench':
      return counted(t(kind === 'series' ? 'catalog.hubFrenchSeries' : 'catalog.hubFrenchFilms'));
  }
}

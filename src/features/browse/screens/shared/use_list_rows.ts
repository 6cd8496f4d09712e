import { useEffect, useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { reportBug } from '#core/services/failure.ts';
import { catalogueIdOf, type KnownTitle } from '#core/titles.ts';
import { type CatalogueTitle, ROW_LENGTH } from '#features/catalogue';
import { useNotifier } from '#kit/use_notifier.ts';
import { useBrowse } from '../../browse_services.ts';
import type { EntryRow, HubTitles } from '../../hub_data/hub.ts';
import { catalogueRowHeader } from '../hub/catalogue_row_header.ts';

/** A shorter row would leave most of a wide window empty. */
const FEWEST_IN_ROW = 8;

/**
 * The films of a list in 4K and of its largest categories, for the home. They are in none of the rows above.
 */
export function useListRows(shown: readonly Pick<KnownTitle, 'item'>[], most: number) {
  const { t } = useTranslation();
  const { hubs, films } = useBrowse();
  useEffect(() => void hubs.ensureKindIndexed('movie').catch(reportBug), [hubs]);
  const { rows } = useNotifier(hubs, (store) => store.hubOf('movie'));
  return useMemo(() => {
    const list: HubTitles = films;
    let above: readonly CatalogueTitle[] = shown.flatMap(({ item }) => {
      const id = item && catalogueIdOf(item, films.activePlaylistId);
      return (id && films.byId(id)) || [];
    });
    return rows
      .filter((row): row is EntryRow => row.id === 'listUhd' || row.id === 'listCategory')
      .flatMap((row) => {
        const listed = row.entries.map(({ entry }) => entry);
        const titles = new Set<CatalogueTitle>(list.distinct(listed, ROW_LENGTH, above));
        if (titles.size < FEWEST_IN_ROW) return [];
        above = [...above, ...titles];
        const entries = row.entries.filter(({ entry }) => titles.has(entry));
        return [{ ...catalogueRowHeader(t, row, 'movie'), entries }];
      })
      .slice(0, most);
  }, [rows, shown, most, films, t]);
}

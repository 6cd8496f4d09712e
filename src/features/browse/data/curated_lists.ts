import { createLog } from '#core/log.ts';
import { toFailure } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import type { CuratedList, MetadataServices } from '#features/metadata';

const log = createLog('Browse');

/**
 * The editorial lists of the home's feed, cut down to films or to series. Empty when they cannot be loaded.
 */
export async function loadCuratedLists(
  explorer: Pick<MetadataServices['explorerService'], 'readExplorerCache' | 'fetchExplorerAll'>,
  kind: TitleKind,
) {
  const ofKind = (lists: readonly CuratedList[] = []) =>
    lists
      .filter(({ type }) => type !== 'PERSONALIZED')
      .map((list): CuratedList => ({ ...list, items: list.items.filter((item) => item.kind === kind) }))
      .filter(({ items }) => items.length > 0);
  try {
    const stored = ofKind((await explorer.readExplorerCache())?.lists);
    return stored.length > 0 ? stored : ofKind((await explorer.fetchExplorerAll()).lists);
  } catch (error) {
    log('Curated lists fetch error:', toFailure(error).code);
    return [];
  }
}

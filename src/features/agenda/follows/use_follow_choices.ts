import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda, useCrests } from '../agenda_services.ts';
import { FollowPickerState } from './follow_picker_state.ts';
import { buildPickSections, type FollowTileData, tileOfResult, tileOfSuggestion } from './follow_tiles.ts';

/**
 * What a wizard offers to follow: suggestions and popular teams, competitions and players, or what a search
 * finds. `saved` are the ones that it has already followed; the others that the viewer follows are left out.
 */
export function useFollowChoices(text: string, saved: readonly FollowTileData[]) {
  const { t } = useTranslation();
  const { discovery, followEditor } = useAgenda();
  const crests = useCrests();
  const [picker] = useState(() => new FollowPickerState(discovery, followEditor));
  useEffect(() => {
    void picker.load();
    return () => picker.stop();
  }, [picker]);
  useEffect(() => picker.search(text), [picker, text]);
  const view = useNotifier(picker, (state) => state.view);

  const context = { t, crests, follows: view.follows };
  const found = view.query
    ? view.results.map((result) => tileOfResult(context, result))
    : [
        ...view.suggestions.map((suggestion) => tileOfSuggestion(context, suggestion)),
        ...buildPickSections(context).flatMap(({ tiles }) => tiles),
      ];
  // One team can be a suggestion, a popular team and a result. It has the same key each time.
  const choices = new Map(saved.filter(() => !view.query).map((tile) => [tile.key, tile]));
  for (const tile of found) {
    const key = `${tile.request?.entityType} ${tile.externalId}`;
    const isSaved = saved.some((each) => each.key === key);
    if (!choices.has(key) && (isSaved || !tile.follow)) choices.set(key, { ...tile, key });
  }
  const hasFailed = view.query ? view.hasSearchFailed : view.status === 'failed';
  const isLoading = view.query ? view.isSearching : view.status === 'loading';
  return {
    status: isLoading ? 'loading' : hasFailed ? 'failed' : 'done',
    items: view.status === 'unavailable' ? [] : [...choices.values()],
    emptyText:
      view.status === 'unavailable'
        ? t('discovery.follow.unavailable')
        : t('discovery.follow.noResults', { query: text.trim() }),
    retry: () => (view.query ? picker.searchAgain() : void picker.load()),
  } as const;
}

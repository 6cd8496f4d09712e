import { useLayoutEffect } from 'react';
import { useCatalogue } from '../catalogue_services.ts';

/**
 * Two entries often turn out to be the same film only when their tiles are drawn. One of the tiles goes
 * before the viewer sees another screen, because nothing may move in a row that they are looking at. Screens
 * that show titles call it; `part` is what they show at the moment, such as the selected tab.
 */
export function useJoinedCopies(part?: string | null) {
  const { films, series } = useCatalogue();
  // biome-ignore lint/correctness/useExhaustiveDependencies: each part is a screen of its own
  useLayoutEffect(() => {
    for (const titles of [films, series]) titles.joinCopies();
  }, [films, series, part]);
}

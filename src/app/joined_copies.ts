import { useEffect, useEffectEvent, useLayoutEffect } from 'react';
import type { Route } from '#kit/navigation/navigator.ts';
import { useServices } from './services.ts';

/**
 * Two entries often turn out to be the same film only when their tiles are drawn. One of the tiles then goes as soon as
 * the viewer opens a tab or a page, or closes one: nothing moves in a row that they are looking at.
 */
export function useJoinedCopies(selectedTab: string) {
  const { films, series, navigator } = useServices();
  const join = useEffectEvent(() => {
    for (const titles of [films, series]) titles.joinCopies();
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs before another tab is painted
  useLayoutEffect(() => join(), [selectedTab]);
  useEffect(() => {
    // What lies below a sheet or a dialog stays in view.
    const joinUnder = ({ style }: Route) => style?.isOpaque && join();
    return navigator.observe({ didPush: joinUnder, didPop: joinUnder });
  }, [navigator]);
}

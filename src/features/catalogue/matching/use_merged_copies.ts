import { useLayoutEffect } from 'react';
import { useCatalogue } from '../catalogue_services.ts';

/**
 * Leaves one tile of each film before a screen is drawn. Often two entries turn out to be the same film only
 * after their tiles have been shown, and then nothing may move while the viewer looks at them. Screens that
 * show titles call it; `part` is what they show at the moment, such as the selected tab.
 */
export function useMergedCopies(part?: string | null) {
  const { films, series } = useCatalogue();
  // biome-ignore lint/correctness/useExhaustiveDependencies: each part is a screen of its own
  useLayoutEffect(() => {
    for (const titles of [films, series]) titles.mergeCopies();
  }, [films, series, part]);
}

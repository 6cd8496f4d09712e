import { useEffect, useState } from 'react';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { SubtitleSearchResult } from './subtitle_results.ts';
import { SubtitleSearch } from './subtitle_search.ts';

/**
 * Searches for what is playing, and again when the next episode starts. `onApplied` runs after a download,
 * unless the caller has unmounted.
 */
export function useSubtitleSearch(
  page: PlayerScreenState,
  onApplied: (result: SubtitleSearchResult) => void,
) {
  const screen = useScreen();
  const [search] = useState(() => new SubtitleSearch(page));
  useEffect(() => search.follow(), [search]);
  const download = async (result: SubtitleSearchResult) => {
    if ((await search.download(result)) && screen.isMounted()) onApplied(result);
  };
  return { search, download, ...useNotifier(search, ({ view }) => view) };
}

import { useEffect, useEffectEvent, useState } from 'react';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMetadata } from '../metadata_services.ts';
import type { TmdbImageSize } from './artwork_urls.ts';
import type { NamedTitle } from './shown_titles.ts';

const LONGEST_WAIT_MS = 2000;

interface Shown {
  readonly name: string | null;
  /** The same for screen readers and dialogs, which cannot wait: until there is a name, the playlist's. */
  readonly label: string;
  readonly posterUrl: string | null;
}

interface Options {
  isNear?: boolean;
  posterSize?: TmdbImageSize;
  isPage?: boolean;
}

/**
 * What to draw of a title. Name and poster are null while TMDB is asked, for two seconds at most; a title that has no TMDB id yet
 * shows the playlist's poster meanwhile. From then on the name stays, and a better one is used when the title is drawn
 * again. No other tile or page of the title waits after that. `isNear` is false for a tile that is too far away to ask for.
 * With `isPage` the name is that of the tile below the page, and stays while the page is open.
 */
export function useShownTitle(
  title: NamedTitle,
  { isNear = true, posterSize, isPage = false }: Options = {},
): Shown {
  const { shownTitles } = useMetadata();
  const language = useNotifier(shownTitles, (titles) => titles.language);
  const key = shownTitles.keyOnScreen(title);
  // A page can move on to another entry of its title.
  const drawnKey = isPage ? language : key;
  const isSettled = shownTitles.isSettled(title);
  const [, drawAgain] = useState({});
  const [drawn, setDrawn] = useState(() => ({
    key: drawnKey,
    name: (isPage && shownTitles.nameOnScreen(key)) || null,
  }));

  const load = useEffectEvent((signal: AbortSignal) => shownTitles.load(title, signal));
  useEffect(() => {
    if (isSettled || !isNear) return;
    const gone = new AbortController();
    // Called again when all has loaded, so that a late poster replaces the playlist's.
    const settle = () => {
      if (gone.signal.aborted) return;
      shownTitles.waitedFor.add(key);
      drawAgain({});
    };
    const timer = setTimeout(settle, LONGEST_WAIT_MS);
    void load(gone.signal).then(settle);
    return () => {
      gone.abort();
      clearTimeout(timer);
    };
  }, [shownTitles, key, isSettled, isNear]);

  const known = shownTitles.of(title, posterSize);
  const kept = drawn.key === drawnKey ? drawn.name : null;
  const name = kept ?? (isSettled || shownTitles.waitedFor.has(key) ? known.name : null);
  if (name !== kept) setDrawn({ key: drawnKey, name });
  useEffect(() => (name ? shownTitles.noteOnScreen(key, name) : undefined), [shownTitles, key, name]);
  if (name !== null) return { name, label: name, posterUrl: known.posterUrl };
  const posterUrl = shownTitles.tmdbIdOf(title) ? null : (title.posterUrl ?? null);
  return { name, label: known.name, posterUrl };
}

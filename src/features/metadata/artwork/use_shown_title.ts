import { useEffect, useEffectEvent, useState } from 'react';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMetadata } from '../metadata_services.ts';
import type { TmdbImageSize } from './artwork_urls.ts';
import type { NamedTitle } from './shown_titles.ts';

const LONGEST_WAIT_MS = 2000;
/** While the viewer types, the results are on their way out again. */
const PASSING_WAIT_MS = 800;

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
  isPassing?: boolean;
}

/**
 * What to draw of a title. Name and poster are null while TMDB is asked, for two seconds at most; a title that has no TMDB id yet
 * shows the playlist's poster meanwhile. From then on the name stays, and a better one is used when the title is drawn
 * again. No other tile or page of the title waits after that. `isNear` is false for a tile that is too far away to ask for.
 * With `isPage` the name is that of the tile below the page, and stays while the page is open. With `isPassing`, for the
 * results of a search, there is a name at once and a better one as soon as it is known.
 */
export function useShownTitle(
  title: NamedTitle,
  { isNear = true, posterSize, isPage = false, isPassing = false }: Options = {},
): Shown {
  const { shownTitles } = useMetadata();
  const language = useNotifier(shownTitles, (titles) => titles.language);
  const key = shownTitles.keyOnScreen(title);
  // A page can move on to another entry of its title.
  const drawnKey = isPage ? language : key;
  const isSettled = useNotifier(shownTitles, (titles) => titles.isSettled(title));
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
    const ask = () => void load(gone.signal).then(settle);
    const timers = [setTimeout(settle, LONGEST_WAIT_MS)];
    if (isPassing) timers.push(setTimeout(ask, PASSING_WAIT_MS));
    else ask();
    return () => {
      gone.abort();
      timers.forEach(clearTimeout);
    };
  }, [shownTitles, key, isSettled, isNear, isPassing]);

  const known = shownTitles.of(title, posterSize);
  const kept = drawn.key === drawnKey && !isPassing ? drawn.name : null;
  const mayShow = isPassing || isSettled || shownTitles.waitedFor.has(key);
  const name = kept ?? (mayShow ? known.name : null);
  if (name !== kept && !isPassing) setDrawn({ key: drawnKey, name });
  useEffect(() => (name ? shownTitles.noteOnScreen(key, name) : undefined), [shownTitles, key, name]);
  if (name !== null) return { name, label: name, posterUrl: known.posterUrl };
  const posterUrl = shownTitles.tmdbIdOf(title) ? null : (title.posterUrl ?? null);
  return { name, label: known.name, posterUrl };
}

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

/**
 * What to draw of a title. Name and poster are null while TMDB is asked, for two seconds at most; a title that has no TMDB id yet
 * shows the playlist's poster meanwhile. From then on the name stays, and a better one is used when the title is drawn
 * again. No other tile or page of the title waits after that. `isNear` is false for a tile that is too far away to ask for.
 */
export function useShownTitle(
  title: NamedTitle,
  { isNear = true, posterSize }: { isNear?: boolean; posterSize?: TmdbImageSize } = {},
): Shown {
  const { shownTitles } = useMetadata();
  const language = useNotifier(shownTitles, (titles) => titles.language);
  // A title page finds the TMDB id of its title while it is open, and keeps the name all the same.
  const { kind, item, listedName } = title;
  const identity = listedName ? [item?.playlistId, item?.id, listedName] : [title.tmdbId, title.title];
  const key = JSON.stringify([language, kind, ...identity]);
  const isSettled = shownTitles.isSettled(title);
  const [, drawAgain] = useState({});
  const [drawn, setDrawn] = useState({ key: '', name: '' });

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

  if (!isSettled && !shownTitles.waitedFor.has(key))
    return {
      name: null,
      label: shownTitles.of(title).name,
      posterUrl: shownTitles.tmdbIdOf(title) ? null : (title.posterUrl ?? null),
    };
  const { name, posterUrl } = shownTitles.of(title, posterSize);
  if (drawn.key === key) return { name: drawn.name, label: drawn.name, posterUrl };
  setDrawn({ key, name });
  return { name, label: name, posterUrl };
}

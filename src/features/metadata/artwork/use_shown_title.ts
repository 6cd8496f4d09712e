import { useEffect, useEffectEvent, useState } from 'react';
import type { TitleLook } from '#core/titles.ts';
import { pause } from '#core/wait_at_most.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMetadata } from '../metadata_services.ts';
import type { TmdbImageSize } from './artwork_urls.ts';
import type { NamedTitle, ShownTitle } from './shown_titles.ts';

const LONGEST_WAIT_MS = 2000;
/** While the viewer types, the results are on their way out again. */
const ASK_FOR_RESULT_MS = 800;

/** TMDB is asked again after these times, while the title is on the screen. */
const RETRIES_MS = [5000, 15_000, 45_000];

interface Shown extends TitleLook {
  /** The same for screen readers and dialogs, which cannot wait: until there is a name, the playlist's. */
  readonly label: string;
}

interface Drawn {
  readonly name: string | null;
  /** The TMDB id whose name a page keeps. */
  readonly finalId: number | null;
}

interface Options {
  isNear?: boolean;
  posterSize?: TmdbImageSize;
  isPage?: boolean;
  isWide?: boolean;
}

/**
 * What to draw of a title. Name and poster are null while TMDB is asked, for two seconds at most; a title
 * that has no TMDB id yet shows the playlist's poster meanwhile. If TMDB needs longer, the playlist's name
 * stays until TMDB's name and poster replace both at once. No other tile or page of the title waits after
 * that. `isNear` is false for a tile that is too far away to ask for. `isWide` says that the title is drawn in
 * a wide frame, so that its wide picture is asked for as well. With `isPage` the name is that of the
 * tile below the page until TMDB's is known, and then stays while the page is open, unless the title turns out
 * to be another one.
 */
export function useShownTitle(
  title: NamedTitle,
  { isNear = true, posterSize, isPage = false, isWide = false }: Options = {},
): Shown {
  const { shownTitles } = useMetadata();
  const language = useNotifier(shownTitles, (titles) => titles.language);
  const key = shownTitles.keyOnScreen(title);
  const { isSettled, hasWaited } = useLookup(title, { isNear, isWide });
  // A title's page can find the TMDB id that one search could not.
  const tmdbId = useNotifier(shownTitles, (titles) => titles.tmdbIdOf(title));
  const isFound = isSettled && tmdbId !== null;
  // A tile that takes another's place is drawn before that one has left.
  useNotifier(shownTitles, (titles) => titles.isOutdated(title));
  // A page can move on to another entry of its title.
  const drawnKey = isPage ? language : key;
  const [drawn, setDrawn] = useState<Drawn & { key: string }>(() => ({
    key: drawnKey,
    name: (isPage && shownTitles.nameOnScreen(key)) || null,
    finalId: null,
  }));
  const known = shownTitles.of(title, posterSize, isPage);
  const kept: Drawn = drawn.key === drawnKey ? drawn : { name: null, finalId: null };
  const isReady = kept.name === null ? hasWaited : isFound && kept.finalId !== tmdbId;
  const name = isReady ? known.name : kept.name;
  const finalId = isPage && isFound ? tmdbId : kept.finalId;
  if (name !== kept.name || finalId !== kept.finalId) setDrawn({ key: drawnKey, name, finalId });
  useNameOnScreen(title, name);
  const isAwaited = isWide && !hasWaited && !known.backdropUrl;
  const backdropUrl = isAwaited ? undefined : known.backdropUrl;
  if (name !== null) return { name, label: name, posterUrl: known.posterUrl, backdropUrl };
  const posterUrl = shownTitles.tmdbIdOf(title) ? null : known.posterUrl;
  return { name, label: known.name, posterUrl, backdropUrl };
}

/**
 * The same for a search result, which cannot wait: the playlist's name and poster at once, and TMDB's as soon
 * as they are known. Null for a result that is no title.
 */
export function useShownResult(title: NamedTitle | null, isNear: boolean): ShownTitle | null {
  const { shownTitles } = useMetadata();
  useLookup(title, { isNear, delayMs: ASK_FOR_RESULT_MS });
  const shown = title && shownTitles.of(title);
  useNameOnScreen(title, shown?.name);
  return shown;
}

/**
 * Asks TMDB for what is unknown of the title. `hasWaited` is true once its tiles have no more to wait for.
 */
function useLookup(
  title: NamedTitle | null,
  { isNear, isWide = false, delayMs = 0 }: { isNear: boolean; isWide?: boolean; delayMs?: number },
) {
  const { shownTitles } = useMetadata();
  const key = title && shownTitles.keyOnScreen(title);
  const isSettled = useNotifier(shownTitles, (titles) => title === null || titles.isSettled(title, isWide));
  const [, drawAgain] = useState({});
  const load = useEffectEvent((signal: AbortSignal) => shownTitles.load(title!, signal, isWide));
  const isComplete = useEffectEvent(() => shownTitles.isComplete(title!, isWide));
  useEffect(() => {
    if (key === null || !isNear || (isSettled && isComplete())) return;
    const gone = new AbortController();
    const settle = () => {
      if (gone.signal.aborted) return;
      shownTitles.waitedFor.add(key);
      drawAgain({});
    };
    const ask = async () => {
      await load(gone.signal);
      settle();
      for (const waitMs of RETRIES_MS) {
        await pause(waitMs);
        if (gone.signal.aborted) return;
        await load(gone.signal);
      }
    };
    const asking = setTimeout(ask, delayMs);
    const waiting = setTimeout(settle, LONGEST_WAIT_MS);
    return () => {
      gone.abort();
      clearTimeout(asking);
      clearTimeout(waiting);
    };
  }, [shownTitles, key, isSettled, isNear, delayMs]);
  return { isSettled, hasWaited: isSettled || (key !== null && shownTitles.waitedFor.has(key)) };
}

/** The page that a tile opens takes over its name. */
function useNameOnScreen(title: NamedTitle | null, name: string | null | undefined) {
  const { shownTitles } = useMetadata();
  const key = title && shownTitles.keyOnScreen(title);
  const tmdbId = title && shownTitles.drawnIdOf(title);
  const note = useEffectEvent((shown: string) => shownTitles.noteOnScreen(title!, shown));
  // biome-ignore lint/correctness/useExhaustiveDependencies: the title counts as another one once its id is known
  useEffect(() => (key && name ? note(name) : undefined), [key, name, tmdbId]);
}

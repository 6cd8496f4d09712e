import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import { useCatalogMatcher } from '#features/catalogue';
import type { HeroItem } from '#features/metadata';
import { MutedPreview, usePlayerServices } from '#features/player';
import { useRoute } from '#kit/navigation/route_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { HeroPreview } from '../hero/explorer_hero.tsx';

const PREVIEW_DELAY_MS = 800;
/** Time for the provider to notice that the preview's connection has closed. */
const RELEASE_MS = 150;

/** Plays the focused hero's film silently, for as long as the viewer can see it and nothing else needs the stream. */
export function useHeroPreview(isActive: boolean): HeroPreview {
  const { streamAddresses } = usePlayerServices();
  const [focused, setFocused] = useState<HeroItem | null>(null);
  const [address, setAddress] = useState<string | null>(null);
  const canPreview = useCanPreview();
  const film = useFilmOf(isActive && canPreview ? focused : null);
  // A refreshed catalogue holds new objects for the same films, which must not restart the preview.
  const { streamId, containerExtension, categoryId } = film ?? {};

  useEffect(() => {
    if (streamId === undefined) return;
    let isWanted = true;
    const timer = setTimeout(async () => {
      const resolved = await streamAddresses
        .resolveMovieStreamUrl(streamId, containerExtension ?? undefined, categoryId)
        .catch(ignoreExpectedFailure);
      if (isWanted) setAddress(resolved || null);
    }, PREVIEW_DELAY_MS);
    return () => {
      isWanted = false;
      clearTimeout(timer);
      setAddress(null);
    };
  }, [streamAddresses, streamId, containerExtension, categoryId]);

  return {
    view: address && <MutedPreview address={address} onEnd={() => setAddress(null)} />,
    onFocusChange: setFocused,
    async beforeOpen() {
      setFocused(null);
      if (address) await pause(RELEASE_MS);
    },
  };
}

function useCanPreview() {
  const { device, platform, playback } = usePlayerServices();
  const { isCurrent } = useRoute();
  const isPlaying = useNotifier(playback, (activity) => activity.isPlaying);
  const { surroundings } = platform;
  const isInForeground = useSyncExternalStore(
    useCallback((listener) => surroundings.onLifecycle(listener), [surroundings]),
    () => surroundings.lifecycle !== 'paused' && surroundings.lifecycle !== 'detached',
  );
  return device.performanceTier === 'high' && isCurrent && isInForeground && !isPlaying;
}

/** The active playlist's copy of a hero that is a film. */
function useFilmOf(hero: HeroItem | null) {
  const matcher = useCatalogMatcher();
  // A television loads its films after the home is already on screen.
  useNotifier(usePlayerServices().films, (films) => films.items);
  return hero?.kind === 'movie' ? matcher.matchMovie(hero) : null;
}

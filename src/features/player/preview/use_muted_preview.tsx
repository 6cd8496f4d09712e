import { useEffect, useState } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { pause } from '#core/wait_at_most.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { useIsInFront } from '#kit/navigation/use_is_in_front.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { MutedPreview } from '../pages.ts';
import { usePlayerServices } from '../player_services.ts';

const PREVIEW_DELAY_MS = 800;
/** Time for the provider to notice that the preview's connection has closed. */
const RELEASE_MS = 150;
/** A television can be left alone for hours, and the stream holds a connection. */
const LONGEST_MS = 30_000;

/**
 * Plays a stream silently for half a minute, while the viewer can see it and nothing else needs the connection.
 * `resolve` gives its address; null stops the preview, and a new function starts another one. Await
 * `release` before opening a player.
 */
export function useMutedPreview(
  resolve: (() => Promise<string | null | undefined>) | null,
  { isLive = false } = {},
) {
  const [address, setAddress] = useState<string | null>(null);
  const [released, setReleased] = useState<typeof resolve>(null);
  const wanted = useCanPreview() && resolve !== released ? resolve : null;
  useEffect(() => {
    if (!wanted) return;
    let isWanted = true;
    const timer = setTimeout(async () => {
      const resolved = await wanted().catch(ignoreExpectedFailure);
      if (isWanted) setAddress(resolved || null);
    }, PREVIEW_DELAY_MS);
    return () => {
      isWanted = false;
      clearTimeout(timer);
      setAddress(null);
    };
  }, [wanted]);
  useEffect(() => {
    if (address === null) return;
    const timer = setTimeout(() => setAddress(null), LONGEST_MS);
    return () => clearTimeout(timer);
  }, [address]);
  return {
    view: address && <MutedPreview address={address} isLive={isLive} onEnd={() => setAddress(null)} />,
    async release() {
      // Also stops a preview that has not begun yet.
      setReleased(() => resolve);
      if (address) await pause(RELEASE_MS);
    },
  };
}

function useCanPreview() {
  const { device, playback, playlists } = usePlayerServices();
  // Another device may be watching over the only one, and some providers end the older stream.
  const hasSeveralConnections = useNotifier(
    playlists,
    ({ activeAccount }) => (activeAccount?.connections ?? 1) > 1,
  );
  const { isCurrent } = useRoute();
  const isPlaying = useNotifier(playback, (activity) => activity.isPlaying);
  const isInFront = useIsInFront();
  const isFree = isCurrent && isInFront && !isPlaying;
  return device.performanceTier === 'high' && hasSeveralConnections && isFree;
}

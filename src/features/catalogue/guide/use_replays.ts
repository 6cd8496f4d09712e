import { useEffect, useState } from 'react';
import type { LiveTvStore } from '../live/live_tv_store.ts';
import type { CatchUpEntry } from './catch_up.ts';

export type ReplayList =
  | { readonly kind: 'loading' | 'failed' | 'none' }
  | { readonly kind: 'entries'; readonly entries: readonly CatchUpEntry[] };

/**
 * The past programmes of a channel that can be played, newest first. A stream
 * without an id is in no playlist.
 */
export function useReplays(
  liveTv: Pick<LiveTvStore, 'buildCatchupList' | 'endedProgrammesOf'>,
  streamId: number | undefined,
): ReplayList {
  const [found, setFound] = useState<{ streamId: number; list: ReplayList } | null>(null);
  useEffect(() => {
    if (streamId === undefined) return;
    let isShown = true;
    const show = (list: ReplayList) => isShown && setFound({ streamId, list });
    // The provider's list can take half a minute, so the guide's ended programmes stand in for it.
    const ended = liveTv.endedProgrammesOf(streamId);
    if (ended.length > 0) show({ kind: 'entries', entries: ended });
    void liveTv.buildCatchupList(streamId).then((entries) => {
      if (!entries) show({ kind: 'failed' });
      else show(entries.length > 0 ? { kind: 'entries', entries } : { kind: 'none' });
    });
    return () => {
      isShown = false;
    };
  }, [liveTv, streamId]);
  if (streamId === undefined) return { kind: 'none' };
  return found?.streamId === streamId ? found.list : { kind: 'loading' };
}

import { useCallback, useEffect, useEffectEvent, useRef } from 'react';
import type { LiveChannel } from '#sources/catalogue/records.ts';
import { unsettledNear } from '../guide/guide_near.ts';
import { useLive } from '../live_services.ts';

const SETTLED_MS = 300;

interface GuideInView {
  /** Another list asks at once. */
  channels: readonly LiveChannel[];
  /** With each tick those are asked for again whose last programme has ended. */
  now: number;
  margin: number;
  cap?: number;
  /** Also what has run: that of the rows in view alone, since it is much. */
  withPast?: boolean;
}

/** Loads the programmes of the channels in view. The list tells which those are: `onVisibleChange={guideInView}`. */
export function useGuideInView({ channels, now, margin, cap, withPast = false }: GuideInView) {
  const { liveTv } = useLive();
  const view = useRef({ first: 0, last: 0 });
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const ask = useEffectEvent(() => {
    const streamIds = unsettledNear(liveTv, channels, { ...view.current, margin, cap });
    if (streamIds.length > 0) void liveTv.requestEpg(streamIds);
    const { first, last } = view.current;
    if (withPast)
      void liveTv.requestPastProgrammes(channels.slice(first, last + 1).map(({ streamId }) => streamId));
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: these are the reasons to ask
  useEffect(() => ask(), [channels, now]);
  useEffect(() => () => clearTimeout(timer.current), []);
  return useCallback((first: number, last: number) => {
    view.current = { first, last };
    clearTimeout(timer.current);
    timer.current = setTimeout(() => ask(), SETTLED_MS);
  }, []);
}

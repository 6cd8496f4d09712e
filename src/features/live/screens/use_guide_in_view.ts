import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { unsettledNear } from '../guide/guide_near.ts';
import { useLive } from '../live_services.ts';

const SETTLED_MS = 300;

interface GuideInView {
  /** A new list triggers a request at once. */
  channels: readonly LiveChannel[];
  /** On each tick, channels whose last programme has ended are requested again. */
  now: number;
  margin: number;
  cap?: number;
  /** Also load past programmes. They are large, so only the rows in view get them. */
  withPast?: boolean;
  /** The row of the remote. Only for this channel is the backend asked for past programmes. */
  focused?: number;
}

/** Loads the programmes of the channels in view. Pass `onVisibleChange` on to the list. */
export function useGuideInView({ channels, now, margin, cap, withPast = false, focused }: GuideInView) {
  const { liveTv } = useLive();
  const view = useRef({ first: 0, last: 0 });
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [requests, setRequests] = useState(0);
  const ask = useEffectEvent(() => {
    const streamIds = unsettledNear(liveTv, channels, { ...view.current, margin, cap });
    if (streamIds.length > 0) void liveTv.requestEpg(streamIds);
    const { first, last } = view.current;
    if (withPast)
      void liveTv.requestPastProgrammes(
        channels.slice(first, last + 1).map(({ streamId }) => streamId),
        focused === undefined ? undefined : channels[focused]?.streamId,
      );
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: only these changes trigger a request
  useEffect(() => ask(), [channels, now, requests]);
  useEffect(() => () => clearTimeout(timer.current), []);
  const askLater = useEffectEvent(() => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => ask(), SETTLED_MS);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: the backend is asked about each row that stays focused
  useEffect(() => {
    if (withPast) askLater();
  }, [focused]);
  const onVisibleChange = useCallback((first: number, last: number) => {
    view.current = { first, last };
    askLater();
  }, []);
  return { onVisibleChange, requestAgain: useCallback(() => setRequests((count) => count + 1), []) };
}

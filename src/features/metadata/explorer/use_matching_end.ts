/*
 * Ties one `MatchingService` to the life of a component: the effect listens before it starts
 * polling, so the first reading is not missed, and its cleanup stops the run. `useEffectEvent`
 * lets `onEnd` change without restarting it.
 */
import { useEffect, useEffectEvent } from 'react';
import { useMetadata } from '../metadata_services.ts';
import { isFinalMatchingStatus, MatchingService, type MatchingStatus } from './matching_service.ts';

/** While `isChecking`, follows the backend's matching and calls `onEnd` with its final status. */
export function useMatchingEnd(isChecking: boolean, onEnd: (status: MatchingStatus) => void) {
  const { http } = useMetadata();
  const end = useEffectEvent(onEnd);
  useEffect(() => {
    if (!isChecking) return;
    const matching = new MatchingService(http);
    matching.statusStream.listen((status) => isFinalMatchingStatus(status) && end(status));
    void matching.startPolling();
    return () => matching.stopPolling();
  }, [http, isChecking]);
}

import { useEffect, useEffectEvent } from 'react';
import { useEngagement } from '../../engagement_services.ts';
import type { FeatureHintId } from '../../stores/feature_hints_store.ts';

/**
 * Asks for the hint whenever `isWanted` turns true, and hides it while that is false. A tab
 * passes its `isActive`, because hidden tabs stay mounted. `show` is for a feature that the
 * hint's button can show right here.
 */
export function useFeatureHint(id: FeatureHintId, isWanted = true, show?: () => void) {
  const { featureHints } = useEngagement();
  const request = useEffectEvent(() => featureHints.maybeShowFeatureHint(id, show));
  // biome-ignore lint/correctness/useExhaustiveDependencies: another hint is another request
  useEffect(() => {
    if (!isWanted) return;
    request();
    return () => featureHints.leavePage(id);
  }, [id, isWanted]);
}

import { useEffect } from 'react';
import { useEngagement } from '../../engagement_services.ts';
import type { FeatureHintId } from '../../providers/feature_hints_provider.ts';

/** Asks for the hint whenever `isWanted` turns true. A tab passes its `isActive`, because hidden tabs stay mounted. */
export function useFeatureHint(id: FeatureHintId, isWanted = true) {
  const { featureHints } = useEngagement();
  useEffect(() => {
    if (isWanted) featureHints.maybeShowFeatureHint(id);
  }, [featureHints, id, isWanted]);
}

import { useEffect } from 'react';
import { useSettings } from '../settings_services.ts';

/** Opening a settings page counts as having tried its feature. */
export function useFeatureUsed(id: string) {
  const { featureUsage } = useSettings();
  useEffect(() => featureUsage.markFeatureUsed(id), [featureUsage, id]);
}

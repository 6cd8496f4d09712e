import { useEffect, useEffectEvent } from 'react';
import { useServices } from './services.ts';

/** The mood roulette is part of the search, which each shell opens in its own way. */
export function useMoodRouletteRequests(openSearch: () => void) {
  const { destinations, featureUsage } = useServices();
  const open = useEffectEvent(openSearch);
  useEffect(() => {
    let handled = destinations.moodRouletteRequests;
    return destinations.subscribe(() => {
      if (destinations.moodRouletteRequests === handled) return;
      handled = destinations.moodRouletteRequests;
      featureUsage.markFeatureUsed('moodRoulette');
      open();
    });
  }, [destinations, featureUsage]);
}

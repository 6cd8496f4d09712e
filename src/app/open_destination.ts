import type { FeatureDestination } from '#core/services/destinations.ts';
import { openSettingsDestination } from '#features/settings';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { allPlaces } from './places.ts';
import type { Services } from './services.ts';

/**
 * Opens a destination that is not a tab as a page above the shell. Ignores
 * destinations that no feature provides.
 */
export function openDestination(
  destination: FeatureDestination,
  {
    places,
    screen,
    services,
  }: { places: typeof allPlaces; screen: Required<ScreenContext>; services: Services },
) {
  const open = places.others[destination];
  if (open) open(screen, services);
  else openSettingsDestination(screen, places.settings, destination);
}

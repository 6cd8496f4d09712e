import type { FeatureDestination } from '#core/services/destinations.ts';
import { openSettingsDestination } from '#features/settings';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { allPlaces } from './places.ts';
import type { Services } from './services.ts';

/** Opens what is no tab of the shell above everything else. What does not stand yet is left alone. */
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

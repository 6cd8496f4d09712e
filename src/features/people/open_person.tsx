/*
 * Opens a person's page above the current one, choosing between the television and the touch
 * layout by device. Each screen is brought in by a dynamic import, so a device need not load the
 * layout it does not use.
 */
import type { PersonLink } from '#features/catalogue';
import type { KitServices } from '#kit/kit_services.ts';
import { lazyPage } from '#kit/navigation/lazy_page.tsx';
import { fadeInRoute, tvFadeRoute } from '#kit/navigation/routes.tsx';

const ActorFilmographyScreen = lazyPage(
  async () => (await import('./screens/touch/actor_filmography_screen.tsx')).ActorFilmographyScreen,
);
const TvActorPage = lazyPage(async () => (await import('./screens/tv/tv_actor_page.tsx')).TvActorPage);

/** Resolves when the person's page has closed. */
export function openPerson(
  { navigator, device }: Pick<KitServices, 'navigator' | 'device'>,
  link: PersonLink,
) {
  if (!device.isTvDevice) return navigator.push(<ActorFilmographyScreen link={link} />, fadeInRoute);
  return navigator.push(<TvActorPage link={link} />, tvFadeRoute);
}

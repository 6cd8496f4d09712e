import { MeScreen, MyFavouritesPage, showFavouritesScreen } from '#features/me';
import { lazyPage } from '#kit/navigation/lazy_page.tsx';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { Places } from '../places.ts';

const MePage = lazyPage(async () => {
  const [{ MePage }] = await Promise.all([import('../touch/me_page.tsx'), MeScreen.preload()]);
  return MePage;
});

export default {
  header: {
    me: { open: ({ navigator }) => navigator.push(<MePage />, fadeInRoute) },
    favourites: {
      // Only films, series, stars and teams that film data knows can be added there.
      open: (screen, { offers }) =>
        offers.has('filmData')
          ? showFavouritesScreen(screen)
          : screen.navigator.push(<MyFavouritesPage />, fadeInRoute),
    },
  },
} satisfies Places;

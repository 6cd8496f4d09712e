import { lazyPage } from '#kit/navigation/lazy_page.tsx';

export const PlayerScreen = lazyPage(async () => (await import('./page/player_screen.tsx')).PlayerScreen);

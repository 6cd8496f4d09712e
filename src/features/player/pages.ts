/*
 * Defers the trailer, player, subtitles account and muted preview modules to dynamic imports, so
 * that importing these names does not load their code at once.
 */
import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const openTrailer = lazyOpener(async () => (await import('./trailer/open_trailer.tsx')).openTrailer);
export const PlayerScreen = lazyPage(async () => (await import('./page/player_screen.tsx')).PlayerScreen);
export const SubtitlesAccountPage = lazyPage(
  async () => (await import('./subtitles/subtitles_account_page.tsx')).SubtitlesAccountPage,
);
export const MutedPreview = lazyPage(async () => (await import('./preview/muted_preview.tsx')).MutedPreview);

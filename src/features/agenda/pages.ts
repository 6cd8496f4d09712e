import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const AgendaScreen = lazyPage(
  async () => (await import('./tab/touch/agenda_screen.tsx')).AgendaScreen,
);
export const TvAgendaScreen = lazyPage(
  async () => (await import('./tab/tv/tv_agenda_screen.tsx')).TvAgendaScreen,
);
export const openMatchDetailPage = lazyOpener(
  async () => (await import('./match/match_detail_page.tsx')).openMatchDetailPage,
);
export const openFollowPicker = lazyOpener(
  async () => (await import('./follows/follow_picker_screen.tsx')).openFollowPicker,
);
export const showFollowConfirmSheet = lazyOpener(
  async () => (await import('./follows/follow_confirm_sheet.tsx')).showFollowConfirmSheet,
);
export const NextUpScreen = lazyPage(async () => (await import('./next_up/next_up_screen.tsx')).NextUpScreen);
export const openNextUpPage = lazyOpener(
  async () => (await import('./next_up/next_up_page.tsx')).openNextUpPage,
);

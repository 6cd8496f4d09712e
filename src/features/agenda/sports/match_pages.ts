import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const FollowPickerStep = lazyPage(
  async () => (await import('./follows/follow_picker_screen.tsx')).FollowPickerStep,
);
export const openFollowPicker = lazyOpener(
  async () => (await import('./follows/follow_picker_screen.tsx')).openFollowPicker,
);
export const showFollowConfirmSheet = lazyOpener(
  async () => (await import('./follows/follow_confirm_sheet.tsx')).showFollowConfirmSheet,
);
export const openMatchDetailPage = lazyOpener(
  async () => (await import('./match/match_detail_page.tsx')).openMatchDetailPage,
);
export const TvAgendaScreen = lazyPage(
  async () => (await import('./tv/tv_agenda_screen.tsx')).TvAgendaScreen,
);

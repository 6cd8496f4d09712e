import { lazyOpener } from '#kit/navigation/lazy_page.tsx';

export const showVersionsDialog = lazyOpener(
  async () => (await import('./screens/versions_dialog.tsx')).showVersionsDialog,
);

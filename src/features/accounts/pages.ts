/*
 * Wraps the account screens so that the module of each is imported on demand, not together with
 * this one. Every loader picks a named export from its module. A static import of a screen
 * elsewhere in the starting code would undo the separation.
 */
import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const AccountScreen = lazyPage(
  async () => (await import('./screens/touch/account_screen.tsx')).AccountScreen,
);
export const AuthScreen = lazyPage(async () => (await import('./screens/touch/auth_screen.tsx')).AuthScreen);
export const TvAccountPanel = lazyPage(
  async () => (await import('./screens/tv/tv_account_panel.tsx')).TvAccountPanel,
);
export const TvSignInScreen = lazyPage(
  async () => (await import('./screens/tv/tv_sign_in_screen.tsx')).TvSignInScreen,
);
/**
 * A function to call, not a component to render, hence `lazyOpener`.
 */
export const openLegalDocument = lazyOpener(
  async () => (await import('./screens/touch/legal_documents.tsx')).openLegalDocument,
);
export const openTvPairing = lazyOpener(
  async () => (await import('./screens/touch/pair_tv_screen.tsx')).openTvPairing,
);
/**
 * Used within the feature: `openAccountLink` pushes it after a recovery link, and the index does
 * not export it.
 */
export const ResetPasswordScreen = lazyPage(
  async () => (await import('./screens/touch/reset_password_screen.tsx')).ResetPasswordScreen,
);
export const LegalPage = lazyPage(async () => (await import('./screens/touch/legal_page.tsx')).LegalPage);
export const GuestUpgradeCard = lazyPage(
  async () => (await import('./screens/touch/guest_upgrade_card.tsx')).GuestUpgradeCard,
);
export const PartnerCodeDialog = lazyPage(
  async () => (await import('./screens/touch/partner_code_dialog.tsx')).PartnerCodeDialog,
);

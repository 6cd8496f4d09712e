export { openAccountLink } from './open_account_link.tsx';
export {
  AccountScreen,
  AuthScreen,
  GuestUpgradeCard,
  LegalPage,
  openLegalDocument,
  openTvPairing,
  PartnerCodeDialog,
  TvAccountPanel,
  TvSignInScreen,
} from './pages.ts';
export { TvPairingApi } from './services/tv_pairing_api.ts';

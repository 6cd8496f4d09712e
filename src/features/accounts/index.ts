export { openAccountLink } from './open_account_link.tsx';
export {
  AccountScreen,
  AuthScreen,
  LegalPage,
  openLegalDocument,
  openTvPairing,
  TvAccountPanel,
  TvSignInScreen,
} from './pages.ts';
export { GuestUpgradeCard } from './screens/phone/guest_upgrade_card.tsx';
export { PartnerCodeDialog } from './screens/phone/partner_code_dialog.tsx';
export { TvPairingApi } from './services/tv_pairing_api.ts';

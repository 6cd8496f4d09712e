export { openAccountLink } from './open_account_link.tsx';
export { AccountScreen } from './screens/phone/account_screen.tsx';
export { AuthScreen } from './screens/phone/auth_screen.tsx';
export { GuestUpgradeCard } from './screens/phone/guest_upgrade_card.tsx';
export { openLegalDocument } from './screens/phone/legal_documents.tsx';
export { PartnerCodeDialog } from './screens/phone/partner_code_dialog.tsx';

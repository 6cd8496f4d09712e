/*
 * Names in one type what the account feature needs, and makes the hook that hands it to
 * components. Functions outside components, such as `openAccountLink` and `signOutWithProgress`,
 * take the same object as their first argument.
 */
import type { i18n } from 'i18next';
import type { AuthService } from '#core/auth/auth_service.ts';
import type { PartnerCodes } from '#core/auth/partner_codes.ts';
import type { SessionStore } from '#core/auth/session_store.ts';
import type { AppLanguage } from '#core/services/app_language.ts';
import type { FeatureUsageTracker } from '#core/services/feature_usage_tracker.ts';
import type { FeatureHintsStore, FeedbackService } from '#features/engagement';
import type { NotificationServices } from '#features/notifications';
import type { KitServices } from '#kit/kit_services.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { TvPairingApi } from './services/tv_pairing_api.ts';

/**
 * The services that the account screens read. `navigator`, `toasts` and `snackBars` outlive
 * the screen that uses them.
 */
export interface AccountsServices
  extends Pick<KitServices, 'navigator' | 'toasts' | 'snackBars' | 'platform' | 'device'> {
  readonly texts: i18n;
  readonly auth: AuthService;
  readonly session: SessionStore;
  readonly partnerCodes: PartnerCodes;
  readonly pairing: TvPairingApi;
  readonly appLanguage: AppLanguage;
  readonly featureUsage: FeatureUsageTracker;
  readonly featureHints: FeatureHintsStore;
  /**
   * Signing out and deleting the account both unregister the token, and wait 3 s at most for it.
   */
  readonly pushNotifications: NotificationServices['pushNotifications'];
  /**
   * Used when deleting the account fails, since unregistering the token was already attempted by
   * then.
   */
  readonly pushPermission: NotificationServices['pushPermission'];
  readonly feedback: FeedbackService;
  /**
   * Either address can be null, and `mailsUrl` may also be left out, so readers must handle both
   * cases.
   */
  readonly environment: { readonly webSiteUrl: string | null; readonly mailsUrl?: string | null };
}
export const useAccounts = servicesHook<AccountsServices>();

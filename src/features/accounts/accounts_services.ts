import type { AuthService } from '#core/auth/auth_service.ts';
import type { PartnerCodeStore } from '#core/auth/partner_code_store.ts';
import type { SupabaseService } from '#core/auth/supabase_service.ts';
import type { AppLanguage } from '#core/services/app_language.ts';
import type { FeedbackService } from '#features/engagement';
import { servicesHook } from '#kit/services_context.ts';
import type { Platform } from '#platform/platform.ts';
import type { PairingService } from './services/pairing_service.ts';

/** What the screens of accounts read of the application. */
export interface AccountsContext {
  readonly auth: AuthService;
  readonly session: SupabaseService;
  readonly partnerCodes: PartnerCodeStore;
  readonly pairing: PairingService;
  readonly appLanguage: AppLanguage;
  readonly feedback: FeedbackService;
  readonly platform: Platform;
  readonly environment: { readonly webSiteUrl: string | null };
}
export const useAccounts = servicesHook<AccountsContext>();

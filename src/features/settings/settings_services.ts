import type { i18n } from 'i18next';
import type { SupabaseService } from '#core/auth/supabase_service.ts';
import type { AppLanguage } from '#core/services/app_language.ts';
import type { LiveQuality } from '#features/player';
import { servicesHook } from '#kit/services_context.ts';

/** The services that the settings screens read. */
interface SettingsScreenServices {
  readonly texts: i18n;
  readonly session: SupabaseService;
  readonly appLanguage: AppLanguage;
  readonly liveQuality: LiveQuality;
}
export const useSettings = servicesHook<SettingsScreenServices>();

import { useTranslation } from 'react-i18next';
import type { SupabaseService } from '#core/auth/supabase_service.ts';
import { usePlaylists } from '#features/playlists';
import { servicesHook } from '#kit/services_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useLanguageName } from './language_screen.tsx';
import type { SettingsPageName } from './settings_pages.ts';

const useSession = servicesHook<{ readonly session: SupabaseService }>();

/** Longer addresses keep their beginning. */
const LONGEST_EMAIL = 22;
const SHOWN_OF_LONGER = 19;

export function shortEmail(email: string) {
  return email.length > LONGEST_EMAIL ? `${email.slice(0, SHOWN_OF_LONGER)}…` : email;
}

function useEmail() {
  const { session } = useSession();
  const email = useNotifier(session, (s) => s.currentSession()?.user.email);
  return email ? shortEmail(email) : undefined;
}

function usePlaylistCount() {
  const { t } = useTranslation();
  const count = useNotifier(usePlaylists().playlists, (p) => p.playlists.length);
  return count > 0 ? t('settings.value.playlistCount', { count }) : undefined;
}

/** What the rows show at their end when the page itself says nothing. */
export const ROW_VALUES: { readonly [Name in SettingsPageName]?: () => string | undefined } = {
  account: useEmail,
  language: useLanguageName,
  playlists: usePlaylistCount,
};

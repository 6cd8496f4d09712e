import type { i18n } from 'i18next';
import { type AppLanguage, languageOfDevice } from '#core/services/app_language.ts';
import { showConfirmDialog } from '#kit/overlays/show_confirm_dialog.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import type { Platform } from '#platform/platform.ts';

const SHOWN = 'language_invite_pt_shown';

/** Offers Portuguese once, if the device uses it and the application does not. */
export async function offerLanguageInvite(
  screen: ScreenContext,
  {
    platform: { device, preferences },
    texts,
    appLanguage,
  }: {
    readonly platform: Pick<Platform, 'device' | 'preferences'>;
    readonly texts: i18n;
    readonly appLanguage: AppLanguage;
  },
) {
  const language = languageOfDevice((await device.facts()).locale);
  const isWanted = language.startsWith('pt') && !appLanguage.code.startsWith('pt');
  if (!isWanted || preferences.getFlag(SHOWN)) return;
  // Saved before the viewer answers, so that quitting during the prompt does not bring it back.
  await preferences.set(SHOWN, true);
  const isAccepted = await showConfirmDialog(screen, {
    title: texts.t('languageInvite.title'),
    message: texts.t('languageInvite.body'),
    confirmLabel: texts.t('languageInvite.accept'),
    cancelLabel: texts.t('languageInvite.decline'),
    colour: 'var(--accent-colour)',
    icon: 'language',
  });
  if (isAccepted) await appLanguage.change(language);
}

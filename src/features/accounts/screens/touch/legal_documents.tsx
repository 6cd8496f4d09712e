/*
 * Shows the terms of use or the privacy policy. The page on the web site comes first, and the text
 * built into the translations is the fallback. `DOCUMENTS` ties each document name to its title,
 * text and icon, and the same name is the last part of the web address.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Language } from '#core/services/app_language.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { DialogButton } from '#kit/overlays/dialog_button.tsx';
import { DialogCard } from '#kit/overlays/dialog_card.tsx';
import { cardRoute } from '#kit/overlays/dialog_frame.tsx';
import { isGone, type ScreenContext } from '#kit/screen_context.ts';
import type { AccountsServices } from '../../accounts_services.ts';
import styles from './legal_documents.module.css';

const DOCUMENTS = {
  terms: { titleKey: 'legal.termsOfUse', textKey: 'legal.termsContent', glyph: 'legal' },
  privacy: { titleKey: 'legal.privacyPolicy', textKey: 'legal.privacyContent', glyph: 'privacyPolicy' },
} as const;
export type LegalDocument = keyof typeof DOCUMENTS;

/** The language codes that the web site uses in its addresses. */
const SITE_LANGUAGES: Partial<Record<Language, string>> = { 'pt-PT': 'pt', 'pt-BR': 'pt-br' };

/**
 * Slashes at the end of the site address are dropped first, so that none are doubled. For `pt-PT`
 * and `terms` the path becomes `/pt/terms`; a language without an entry in the table keeps its own
 * code.
 */
function legalPageUrl(webSiteUrl: string, language: Language, name: LegalDocument) {
  return `${webSiteUrl.replace(/\/+$/, '')}/${SITE_LANGUAGES[language] ?? language}/${name}`;
}

/** Opens a document on the web site, or inside the application when there is no site or no browser. */
export async function openLegalDocument(
  screen: ScreenContext,
  { platform, environment, appLanguage }: Pick<AccountsServices, 'platform' | 'environment' | 'appLanguage'>,
  name: LegalDocument,
) {
  if (environment.webSiteUrl) {
    const address = legalPageUrl(environment.webSiteUrl, appLanguage.code, name);
    const isOpened = await platform.device.openOutside(address).then(
      () => true,
      () => false, // falls back to the built-in page
    );
    // Opening the browser takes time, and the screen may have gone meanwhile; a dialog must not be
    // pushed onto it then.
    if (isOpened || isGone(screen)) return;
  }
  // Not awaited, so the caller continues while the dialog is still open.
  void screen.navigator.push(<LegalTextDialog name={name} />, cardRoute);
}

function LegalTextDialog({ name }: { name: LegalDocument }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { titleKey, textKey, glyph } = DOCUMENTS[name];
  const text = useRef<HTMLDivElement>(null);
  const [isCut, setIsCut] = useState(false);
  // Measured once, before the first paint. Text that overflows its box becomes focusable, so that
  // it can be scrolled with the keyboard; text that fits is no needless tab stop.
  useLayoutEffect(() => setIsCut(text.current!.scrollHeight > text.current!.clientHeight), []);
  return (
    <DialogCard glyph={glyph} title={t(titleKey)}>
      <div ref={text} className={styles.text} tabIndex={isCut ? 0 : undefined}>
        {t(textKey)}
      </div>
      <div className={styles.close}>
        <DialogButton kind="confirm" label={t('legal.close')} onPress={() => close()} autofocus />
      </div>
    </DialogCard>
  );
}

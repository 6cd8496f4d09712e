import { useTranslation } from 'react-i18next';
import type { TitleKind } from '#core/titles.ts';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useKit } from '#kit/kit_services.ts';
import { showErrorToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useTitles } from '../../titles_services.ts';

/** Hands a title's link to the browser's share sheet, or copies it where there is none. */
export function ShareButton({ kind, tmdbId, title }: { kind: TitleKind; tmdbId: number; title: string }) {
  const { t, i18n } = useTranslation();
  const { environment, interactions } = useTitles();
  const { platform } = useKit();
  const screen = useScreen();

  async function shareMedia() {
    // Without a web site, the link opens the application directly.
    const address = environment.webSiteUrl
      ? `${environment.webSiteUrl.replace(/\/+$/, '')}/s/${kind}/${tmdbId}?lang=${i18n.language.split('-')[0]}`
      : `korvello://share?tmdb=${tmdbId}&type=${kind}`;
    const text = title ? `${title}\n${address}` : address;
    interactions.trackInteraction({
      tmdbId,
      interactionType: 'SHARE',
      mediaType: kind === 'series' ? 'SERIES' : 'MOVIE',
    });
    if (await offerToShareSheet(text)) return;
    await platform.surroundings.writeClipboard(text).then(
      () => showSuccessToast(screen, t('mediaDetail.linkCopied')),
      () => showErrorToast(screen, t('mediaDetail.shareFailed')),
    );
  }
  return <IconButton glyph="share" label={t('common.share')} filled onPress={() => void shareMedia()} />;
}

/** Resolves with whether a sheet was shown. A viewer who dismisses it wants nothing copied either. */
const offerToShareSheet = async (text: string) =>
  'share' in navigator &&
  navigator.share({ text }).then(
    () => true,
    (error: Error) => error.name === 'AbortError',
  );

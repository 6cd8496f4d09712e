import { useTranslation } from 'react-i18next';
import { useDetailFailureText } from '#features/catalogue';
import { openFeedbackScreen } from '#features/engagement';
import type { PanelAction } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import type { useFilmDetail, useSeriesDetail } from '../../data/use_playlist_title.ts';

/** What a `TitlePage` gets in the same way from a film and from a series of the playlist. */
export function usePlaylistPage(
  title: ReturnType<typeof useFilmDetail | typeof useSeriesDetail>,
  failure: {
    title: string;
    /** Leads from the failure view to what is on the device. */
    offline: PanelAction | false;
  },
) {
  const { t } = useTranslation();
  const failureText = useDetailFailureText();
  const screen = useScreen();
  const { detail, hasFailed, chooseVersion, page } = title;
  const actions = [
    ...(failure.offline ? [failure.offline] : []),
    // Without it, a remembered version that has gone bad would lock the viewer out of the others.
    ...(chooseVersion ? [{ label: t('mediaDetail.actionVersion'), onPress: chooseVersion }] : []),
    { label: t('providerReachability.report'), onPress: () => void openFeedbackScreen(screen) },
  ];
  return {
    title,
    status: detail ? 'ready' : hasFailed ? 'failed' : 'loading',
    failure: {
      title: failure.title,
      text: failureText,
      onRetry: page.reload,
      actions,
    },
    xray: detail?.xray,
    cast: detail?.tmdbCast,
  } as const;
}

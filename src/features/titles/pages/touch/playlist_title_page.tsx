import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { openFeedbackScreen } from '#features/engagement';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import type { PanelAction } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import type { useMovieDetail, useSeriesDetail } from '../../data/use_playlist_title.ts';
import type { DetailHeader } from '../../parts/header/use_detail_header.ts';
import { TitleLoadFailed, TitleLoading } from '../../parts/title_states.tsx';
import { useTitleActions } from '../../parts/use_title_actions.ts';
import { TitleActionButton, TitleActions } from './title_actions.tsx';
import { TitlePageFrame } from './title_page_frame.tsx';

/** What the film page and the series page share: the frame, the loading and failure views, and the actions. */
export function PlaylistTitlePage({
  title,
  header,
  failureTitle,
  offlineAction,
  mainButton,
  download,
  children,
}: {
  title: ReturnType<typeof useMovieDetail | typeof useSeriesDetail>;
  header: DetailHeader;
  failureTitle: string;
  /** Leads from the failure view to what is on the device. */
  offlineAction: PanelAction | false;
  mainButton: ReactNode;
  download?: ReactNode;
  /** The sections, shown once there is a detail. */
  children: ReactNode;
}) {
  const { t } = useTranslation();
  const screen = useScreen();
  const { isWideLayout } = useLayoutMetrics();
  const { name, detail, chooseVersion } = title;
  const { trailer, watchLater, like } = useTitleActions(isWideLayout ? 'wide' : 'phone', title);
  return (
    <TitlePageFrame header={header} title={name} facts={title.facts} isLoading={title.isLoading}>
      {title.isLoading && <TitleLoading />}
      {title.hasFailed && (
        <TitleLoadFailed
          title={failureTitle}
          onRetry={title.page.reload}
          actions={[
            ...(offlineAction ? [offlineAction] : []),
            // Without it, a remembered version that has gone bad would lock the viewer out of the others.
            ...(chooseVersion ? [{ label: t('mediaDetail.actionVersion'), onPress: chooseVersion }] : []),
            { label: t('providerReachability.report'), onPress: () => void openFeedbackScreen(screen) },
          ]}
        />
      )}
      {detail && (
        <>
          <TitleActions primary={mainButton}>
            {[trailer, watchLater, title.favourite && like].map(
              (action) => action && <TitleActionButton key={action.id} {...action} />,
            )}
            {download}
            {chooseVersion && (
              <TitleActionButton
                icon="playlistFeatures"
                label={t('mediaDetail.actionVersion')}
                onPress={chooseVersion}
              />
            )}
          </TitleActions>
          {children}
        </>
      )}
    </TitlePageFrame>
  );
}

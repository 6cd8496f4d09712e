import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useHaveFavouritesFailed, useListFailureText } from '#features/catalogue';
import { useSubscriptionEndText } from '#features/playlists';
import { EmptyState, LoadFailedPanel } from '#kit/panels/panels.tsx';
import { isTouched } from '#kit/pressable/is_touched.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useLive } from '../../live_services.ts';
import styles from './live_notices.module.css';

export function LiveLoadFailed() {
  const { t } = useTranslation();
  const { liveTv, liveView } = useLive();
  const failure = useNotifier(liveTv, (live) => live.failure);
  return (
    <div className={styles.notice} role="alert">
      <EmptyState
        glyph="loadFailed"
        title={t('playerControls.loadingError')}
        text={useListFailureText(failure)}
        actions={[{ label: t('playerControls.retry'), onPress: () => liveView.retry() }]}
      />
    </div>
  );
}

export function NoChannels() {
  const { t } = useTranslation();
  const { liveView } = useLive();
  const endText = useSubscriptionEndText();
  return (
    <div className={styles.notice}>
      <EmptyState
        glyph="noChannel"
        title={t('playerControls.noChannelAvailable')}
        text={endText ?? t('playerControls.checkPlaylistSupportsLive')}
        actions={[{ label: t('playerControls.retry'), onPress: () => liveView.retry() }]}
      />
    </div>
  );
}

export function NoPlaylist({ onAddPlaylist, children }: { onAddPlaylist: () => void; children: ReactNode }) {
  const { t } = useTranslation();
  const { playlists } = useLive();
  if (useNotifier(playlists, (p) => p.areUnknown))
    return (
      <div className={styles.notice}>
        <LoadFailedPanel onRetry={() => void playlists.loadPlaylists({ force: true })} />
      </div>
    );
  return (
    <div className={`${styles.notice} ${styles.stacked}`}>
      <EmptyState
        glyph="television"
        title={t('explorer.noIptvSource')}
        text={t('explorer.addPlaylistToDiscover')}
        actions={[{ label: t('explorer.addSource'), onPress: onAddPlaylist }]}
      />
      {children}
    </div>
  );
}

/** In place of the channels of a category that has none. */
export function EmptyCategory({ isFavourites }: { isFavourites: boolean }) {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const hasFailed = useHaveFavouritesFailed(liveTv);
  return (
    <div className={styles.notice}>
      {isFavourites && hasFailed ? (
        <EmptyState
          glyph="loadFailed"
          title={t('common.loadFailedTitle')}
          actions={[{ label: t('playerControls.retry'), onPress: () => void liveTv.loadFavouriteChannels() }]}
        />
      ) : isFavourites ? (
        <EmptyState
          glyph="favouriteOff"
          title={t('playerControls.noFavoriteChannel')}
          text={t(
            isTouched() ? 'contentMessages.longPressToFavorite' : 'contentMessages.rightClickToFavorite',
          )}
        />
      ) : (
        <EmptyState glyph="noChannel" title={t('playerControls.noChannelInCategory')} />
      )}
    </div>
  );
}

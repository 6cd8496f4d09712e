import { useTranslation } from 'react-i18next';
import type { FailureCode } from '../../../../platform/contract.ts';
import { EmptyState } from '../../../../ui/kit/panels/panels.tsx';
import { useNotifier } from '../../../../ui/kit/use_notifier.ts';
import { useLive } from '../../live_services.ts';
import styles from './live_notices.module.css';

/** The viewer can do something about these. */
const NETWORK: ReadonlySet<FailureCode> = new Set(['dns', 'refused', 'reset', 'socket', 'unreachable']);

export function LiveLoadFailed() {
  const { t } = useTranslation();
  const { liveTv, liveView } = useLive();
  const code = useNotifier(liveTv, (live) => live.failure?.code);
  return (
    <div className={styles.notice} role="alert">
      <EmptyState
        glyph="loadFailed"
        title={t('playerControls.loadingError')}
        text={t(code && NETWORK.has(code) ? 'errors.connectionRetry' : 'playerControls.providerSilent')}
        actions={[{ label: t('playerControls.retry'), onPress: () => liveView.retry() }]}
      />
    </div>
  );
}

export function NoChannels() {
  const { t } = useTranslation();
  const { liveView } = useLive();
  return (
    <div className={styles.notice}>
      <EmptyState
        glyph="noChannel"
        title={t('playerControls.noChannelAvailable')}
        text={t('playerControls.checkPlaylistSupportsLive')}
        actions={[{ label: t('playerControls.retry'), onPress: () => liveView.retry() }]}
      />
    </div>
  );
}

export function NoSource({ onAddSource }: { onAddSource: () => void }) {
  const { t } = useTranslation();
  return (
    <div className={styles.notice}>
      <EmptyState
        glyph="television"
        title={t('explorer.noIptvSource')}
        text={t('explorer.addPlaylistToDiscover')}
        actions={[{ label: t('explorer.addSource'), onPress: onAddSource }]}
      />
    </div>
  );
}

/** In place of the channels of a category that has none. */
export function EmptyCategory({ isFavorites }: { isFavorites: boolean }) {
  const { t } = useTranslation();
  return (
    <div className={styles.notice}>
      {isFavorites ? (
        <EmptyState
          glyph="favouriteOff"
          title={t('playerControls.noFavoriteChannel')}
          text={t('contentMessages.longPressToFavorite')}
        />
      ) : (
        <EmptyState glyph="noChannel" title={t('playerControls.noChannelInCategory')} />
      )}
    </div>
  );
}

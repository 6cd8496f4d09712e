import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMonitoring } from '../../monitoring_services.ts';
import styles from './accounts_notice.module.css';

/**
 * Says that the accounts service is down, for as long as it is. The pages make room for the notice. A player
 * does not: there it lies over the picture, together with the controls.
 */
export function AccountsNotice() {
  const { t } = useTranslation();
  const { session, reachability, playback } = useMonitoring();
  const isDegraded = useNotifier(session.outage, (outage) => outage.degraded);
  const isUnreachable = useNotifier(reachability, (r) => r.backendUnreachable);
  const isPlaying = useNotifier(playback, (p) => p.isPlaying);
  if (!isDegraded || isUnreachable) return null;
  return (
    <div
      key={`${isPlaying}`}
      ref={isPlaying ? undefined : makeRoom}
      role="alert"
      className={styles.notice}
      data-over-player={isPlaying || undefined}
    >
      <AppIcon glyph="warning" size="1.5em" colour="var(--warning-colour)" />
      <p>
        <b>{t('serviceHealth.title')}</b> {t('serviceHealth.body')}
      </p>
    </div>
  );
}

function makeRoom(notice: HTMLElement | null) {
  if (!notice) return;
  const { style } = document.documentElement;
  const measure = () => style.setProperty('--notice-height', `${notice.offsetHeight}px`);
  measure();
  const observer = new ResizeObserver(measure);
  observer.observe(notice);
  return () => {
    observer.disconnect();
    style.removeProperty('--notice-height');
  };
}

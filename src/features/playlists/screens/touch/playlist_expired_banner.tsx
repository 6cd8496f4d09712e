/*
 * Draws a fixed warning that the playlist has expired. It has the alert role, so screen readers
 * announce it when it appears, and the caller decides when that is.
 */
import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './playlist_expired_banner.module.css';

export function PlaylistExpiredBanner() {
  const { t } = useTranslation();
  return (
    <div className={styles.banner} role="alert">
      <AppIcon glyph="warning" size={24} colour="var(--warning-colour)" />
      <p>
        <strong>{t('playlist.expired.title')}</strong>
        {t('playlist.expired.message')}
      </p>
    </div>
  );
}

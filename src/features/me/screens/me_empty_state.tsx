import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { EmptyState, LoadFailedPanel } from '#kit/panels/panels.tsx';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import styles from './library_pages.module.css';

/** Stands in for a list without entries. `onRetry` is given when the list could not be loaded. */
export function MeEmptyState({
  icon,
  message,
  loading,
  onRetry,
}: {
  icon: Glyph;
  message: string;
  loading: boolean;
  onRetry: (() => unknown) | false;
}) {
  const { t } = useTranslation();
  return (
    <div className={styles.empty}>
      {loading ? (
        <Spinner size={22} colour="var(--accent-colour)" label={t('common.loading')} />
      ) : onRetry ? (
        <LoadFailedPanel onRetry={onRetry} />
      ) : (
        <EmptyState glyph={icon} text={message} />
      )}
    </div>
  );
}

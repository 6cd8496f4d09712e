import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { EmptyState, LoadFailedPanel, type PanelAction } from '#kit/panels/panels.tsx';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import styles from './library_pages.module.css';

/** Stands in for a list without entries. `onRetry` is given when the list could not be loaded. */
export function MeEmptyState({
  icon,
  message,
  text,
  actions = [],
  loading,
  onRetry,
}: {
  icon: Glyph;
  message: string;
  text?: string;
  actions?: readonly PanelAction[];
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
        <EmptyState glyph={icon} title={message} text={text} actions={actions} />
      )}
    </div>
  );
}

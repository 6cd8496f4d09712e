import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { EmptyState, LoadFailedPanel } from '#kit/panels/panels.tsx';
import styles from './shared.module.css';
import type { PortalPaging } from './use_portal_paging.ts';

export function LoadingRing() {
  const { t } = useTranslation();
  return (
    <div className={styles.loading}>
      <Spinner size={28} colour="var(--accent-colour)" label={t('common.loading')} />
    </div>
  );
}

/** What follows a grid: a spinner, a retry for a failed page, or a note that nothing was found. */
export function GridFooter({
  shownCount,
  paging,
  clearance,
}: {
  /** Undefined while the titles are being sorted. */
  shownCount: number | undefined;
  paging?: PortalPaging | undefined;
  /** The free space at the end, in pixels. */
  clearance: number;
}) {
  const { t } = useTranslation();
  return (
    <div style={{ paddingBottom: clearance }}>
      {shownCount === undefined || paging?.isLoading ? (
        <LoadingRing />
      ) : paging?.hasFailed ? (
        <LoadFailedPanel onRetry={paging.retry} />
      ) : (
        shownCount === 0 && <EmptyState glyph="nothingFound" text={t('catalog.categoryNoMatch')} />
      )}
    </div>
  );
}

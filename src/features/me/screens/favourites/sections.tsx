import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useIsInsideAppSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { EmptyState, LoadFailedPanel } from '#kit/panels/panels.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './favourites_screen.module.css';

/** The count shows in the wide layout only, and the trend mark on phones only. */
export function SectionHeader({
  title,
  count,
  isHot = false,
}: {
  title: string;
  count?: number;
  isHot?: boolean;
}) {
  const isWide = useIsInsideAppSheet();
  return (
    <h3 className={isWide ? styles.wideTitle : styles.title}>
      {isHot && !isWide && <AppIcon glyph="trending" size={14} colour="var(--amber-colour)" />}
      {title}
      {isWide && count !== undefined && <b>{count}</b>}
    </h3>
  );
}

export const SectionNote = ({ text }: { text: string }) => <p className={styles.note}>{text}</p>;

export function SectionSpinner() {
  const { t } = useTranslation();
  return (
    <div className={styles.note}>
      <Spinner colour="var(--accent-colour)" label={t('common.loading')} />
    </div>
  );
}

export const SectionFailure = ({ onRetry }: { onRetry: () => void }) => (
  <div>
    <LoadFailedPanel onRetry={onRetry} />
  </div>
);

export function NoResults() {
  const { t } = useTranslation();
  return (
    <EmptyState
      glyph="nothingFound"
      title={t('favorites.noResults')}
      text={t('common.tryDifferentKeywords')}
    />
  );
}

import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import styles from './mood_flow.module.css';

/** The frame of the steps before the results. */
export function MoodStepPage({
  title,
  subtitle,
  onBack,
  trailing,
  children,
}: {
  title: string;
  subtitle?: string;
  /** Also called for the Back key. Steps without it are closed by that key. */
  onBack?: () => void;
  /** At the end of the title's line. */
  trailing?: ReactNode;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  useBackInterceptor(() => {
    onBack?.();
    return true;
  }, !!onBack);
  return (
    <div className={styles.page}>
      <header className={styles.header}>
        {onBack && <IconButton filled glyph="back" label={t('common.back')} onPress={onBack} />}
        <h1>{title}</h1>
        {trailing}
      </header>
      {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
      <main className={styles.content}>{children}</main>
    </div>
  );
}

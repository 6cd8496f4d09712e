/*
 * Shows a synopsis and a director, either of which may be missing, and renders nothing when both
 * are. On narrow layouts a long text starts out shortened, with a button that switches between the
 * cut and the full version. The expanded state lives in this component, so it starts closed on
 * each mount.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { DetailSectionHeader } from '../../parts/sections.tsx';
import styles from './synopsis.module.css';

const CUT_LENGTH = 200;

/** The synopsis and director under a heading. Where there is little room, a long text is cut after 200 characters. */
export function SynopsisCard({
  overview,
  director,
}: {
  overview: string | null | undefined;
  director?: string | null | undefined;
}) {
  const { t } = useTranslation();
  const { isWideLayout } = useLayoutMetrics();
  const [isExpanded, setIsExpanded] = useState(false);
  // A text of blanks alone becomes empty here and counts as missing.
  const text = overview?.trim() ?? '';
  if (!text && !director) return null;

  // The comparison is strict: 200 characters are shown whole, while 201 become at most 200 plus an
  // ellipsis. In a wide layout this is false, so there is neither a cut nor a button.
  const isLong = !isWideLayout && text.length > CUT_LENGTH;
  const toggle = () => {
    selectionHaptic();
    setIsExpanded(!isExpanded);
  };
  // `data-expanded` is left out when closed, because React would otherwise write the text "false"
  // and the attribute would still be present.
  return (
    <section className={styles.card} data-expanded={isExpanded || undefined}>
      {text && (
        <>
          <DetailSectionHeader title={t('mediaDetail.synopsis')} glyph="synopsis" />
          <p dir="auto">{isLong && !isExpanded ? `${text.slice(0, CUT_LENGTH).trimEnd()}…` : text}</p>
        </>
      )}
      {isLong && (
        <button type="button" className={styles.toggle} aria-expanded={isExpanded} onClick={toggle}>
          {t(isExpanded ? 'common.less' : 'common.more')}
          <AppIcon glyph="expand" size="1.3em" />
        </button>
      )}
      {director && (
        <div className={styles.director}>
          <AppIcon glyph="director" size="1.35em" colour="var(--light-accent-colour)" />
          <span>{t('movieDetail.director')}</span>
          <b dir="auto">{director}</b>
        </div>
      )}
    </section>
  );
}

/*
 * Shows a title's synopsis and director, in a small card or in large type. Both exported
 * components hand over to one inner component, which decides from the trimmed text whether it is
 * long enough to fold. A long text gets a focusable wrapper and a toggle, and a short one is a
 * plain section. With neither text nor director, nothing is drawn.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { useKit } from '#kit/kit_services.ts';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { DetailSectionHeader } from './sections.tsx';
import styles from './synopsis.module.css';

const CUT_LENGTH = 200;
/**
 * Applies to the large type only: 300 characters fold in the small card but not in the large one.
 */
const LONGEST_UNCLAMPED = 360;

interface SynopsisProps {
  overview: string | null | undefined;
  director?: string | null | undefined;
}

/** The synopsis and director under a heading. A long text is cut after 200 characters. */
export const SynopsisCard = (props: SynopsisProps) => <Synopsis {...props} isLarge={false} />;

/** The same in the explorer pages' large type. A long text is cut after four lines. */
export const DetailOverviewBlock = (props: SynopsisProps) => <Synopsis {...props} isLarge />;

function Synopsis({ overview, director, isLarge }: SynopsisProps & { isLarge: boolean }) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const [isExpanded, setIsExpanded] = useState(false);
  const text = overview?.trim() ?? '';
  if (!text && !director) return null;

  // A text of exactly 200 characters still counts as short in the small card. Length alone
  // decides, not the number of lines on screen.
  const isLong = text.length > (isLarge ? LONGEST_UNCLAMPED : CUT_LENGTH);
  const isCut = isLong && !isExpanded;
  // Shared by the wrapper's select and the button.
  const toggle = () => {
    selectionHaptic();
    setIsExpanded(!isExpanded);
  };
  const toggleLabel = (
    <>
      {t(isExpanded ? 'common.less' : 'common.more')}
      <AppIcon glyph="expand" size="1.3em" />
    </>
  );
  // The small card shortens the string itself, whereas the large one keeps the full text and
  // leaves the cut to the `clamped` style. On a television the toggle is a mere span, because
  // selecting the whole card does its work.
  const card = (focused: boolean) => (
    <section
      className={`${styles.card} ${isLarge ? styles.large : ''}`}
      data-focused={focused || undefined}
      data-expanded={isExpanded || undefined}
    >
      {text && !isLarge && <DetailSectionHeader title={t('mediaDetail.synopsis')} glyph="synopsis" />}
      {text && (
        <p className={isCut && isLarge ? styles.clamped : undefined} dir="auto">
          {isCut && !isLarge ? `${text.slice(0, CUT_LENGTH).trimEnd()}…` : text}
        </p>
      )}
      {isLong && isTvDevice && <span className={styles.toggle}>{toggleLabel}</span>}
      {isLong && !isTvDevice && (
        <button type="button" className={styles.toggle} aria-expanded={isExpanded} onClick={toggle}>
          {toggleLabel}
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
  // A short text has nothing to unfold, so it takes no focus stop and is drawn as unfocused.
  if (!isLong) return card(false);
  return (
    <TvFocusCard shape="bare" showRing cornerRadius={20} scrollAlignment={0.5} onSelect={toggle}>
      {card}
    </TvFocusCard>
  );
}

/*
 * Shows the top categories of a library as one card for each kind that has some, largest first.
 * The panel hands the same analytics to a group for each kind, and the group picks out its own
 * categories, sorts them and folds the long tail away. Whether a card is unfolded is its own
 * state, so opening one leaves the others as they are.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { RemoteStop } from '#kit/focus/remote_stop.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useFormats } from '#kit/theme/formats.ts';
import { labelCategories } from '#text/category_labels.ts';
import { LIBRARY_KINDS, type LibraryAnalytics, type LibraryKind } from '../../records/library_analytics.ts';
import { CardHeading, MonitoringCard, Notice, Pill } from '../cards.tsx';
import { clampPercent, formatCompactCount } from '../formats.ts';
import { TONES } from '../tones.ts';
import styles from './library.module.css';
import { KIND_GLYPHS, KIND_LABELS } from './library_rules.ts';

/**
 * Maps each library kind to the category type it is matched with. The values must be lower case,
 * because the type is lowered before the comparison.
 */
const CATEGORY_TYPES = { channels: 'live', movies: 'movie', series: 'series' };
const COLLAPSED_COUNT = 5;

export function CategoryBreakdownPanel({ analytics }: { analytics: LibraryAnalytics | undefined }) {
  const { t } = useTranslation();
  // Covers both analytics that have not arrived and an empty list.
  if (!analytics?.topCategories.length) return <Notice icon="categories" text={t('library.noCategories')} />;
  return (
    <div className={styles.cards}>
      {LIBRARY_KINDS.map((kind) => (
        <CategoryGroup key={kind} kind={kind} analytics={analytics} />
      ))}
    </div>
  );
}

function CategoryGroup({ kind, analytics }: { kind: LibraryKind; analytics: LibraryAnalytics }) {
  const { t } = useTranslation();
  const { formatDecimal } = useFormats();
  const [isExpanded, setIsExpanded] = useState(false);
  // The filter makes a new array, so the sort that follows does not reorder the list inside the
  // shared analytics.
  const categories = analytics.topCategories
    .filter(({ type }) => type.toLowerCase() === CATEGORY_TYPES[kind])
    .sort((one, other) => other.count - one.count);
  // Stays below the hooks, which React needs to run in the same order on every render.
  if (categories.length === 0) return null;
  // Gets the whole group rather than the visible rows, so folding does not change what the labels
  // are worked out from.
  const labelOf = labelCategories(categories);
  // With 12 categories 7 are hidden. With 5 or fewer this is zero or negative, and the button is
  // left out.
  const hiddenCount = categories.length - COLLAPSED_COUNT;
  return (
    <MonitoringCard tone={TONES[kind]}>
      <RemoteStop>
        <CardHeading
          glyph={KIND_GLYPHS[kind]}
          title={t(kind === 'channels' ? 'library.liveTv' : KIND_LABELS[kind])}
        >
          <Pill>{categories.length}</Pill>
          <b>{formatCompactCount(analytics.summary.breakdown[kind])}</b>
        </CardHeading>
        {categories.slice(0, isExpanded ? undefined : COLLAPSED_COUNT).map((category, index) => (
          <p key={index} className={styles.entry}>
            <i style={{ '--filled': `${clampPercent(category.percentage)}%` }} />
            <span>
              <bdi>{labelOf(category)}</bdi>
            </span>
            <small>{formatCompactCount(category.count)}</small>
            <Pill>{formatDecimal(category.percentage)}%</Pill>
          </p>
        ))}
      </RemoteStop>
      {hiddenCount > 0 && (
        <ActionButton
          variant="text"
          icon={isExpanded ? 'lessText' : 'moreText'}
          label={isExpanded ? t('library.showLess') : t('library.showMore', { count: hiddenCount })}
          onPress={() => {
            lightHaptic();
            setIsExpanded(!isExpanded);
          }}
        />
      )}
    </MonitoringCard>
  );
}

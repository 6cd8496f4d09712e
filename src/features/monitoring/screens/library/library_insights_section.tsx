/*
 * Switches between panels of library statistics, which all take the same analytics. The tabs and
 * the current panel are built once as a body, which the wide layout puts in a plain section and
 * the narrow one under a header that folds. The chosen tab and the fold are kept here, above the
 * panels, so they outlast a change of layout.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { RemoteStop } from '#kit/focus/remote_stop.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { LibraryAnalytics } from '../../records/library_analytics.ts';
import { CardHeading, Chip, MonitoringCard, Section, Tappable } from '../cards.tsx';
import { CategoryBreakdownPanel } from './category_breakdown_panel.tsx';
import styles from './library.module.css';
import { knowsContent } from './library_rules.ts';
import { GuideCoveragePanel, LanguageBreakdownPanel, LibraryMorePanel } from './statistics_panels.tsx';

/**
 * Each entry carries its panel as a component, so a new tab needs only a new entry, provided its
 * panel works from the analytics alone.
 */
const TABS = [
  { label: 'library.categories', glyph: 'categories', Panel: CategoryBreakdownPanel },
  { label: 'library.languages', glyph: 'language', Panel: LanguageBreakdownPanel },
  { label: 'library.epg', glyph: 'guide', Panel: GuideCoveragePanel },
  { label: 'library.more', glyph: 'analysis', Panel: LibraryMorePanel },
] as const;

/** Four tabs of statistics. In the narrow layout they fold open under a header. */
export function LibraryInsightsSection({
  analytics,
  isLoading,
  isWide,
}: {
  analytics: LibraryAnalytics | undefined;
  isLoading: boolean;
  isWide: boolean;
}) {
  const { t } = useTranslation();
  const [isExpanded, setIsExpanded] = useState(false);
  // Holds the entry itself. The selected chip is found by identity, which works because the
  // entries are created once for the module.
  const [tab, setTab] = useState<(typeof TABS)[number]>(TABS[0]);
  // Hides the section only when analytics have arrived and hold nothing to show. While they are
  // undefined it stays, so that the placeholders can appear.
  if (analytics && !knowsContent(analytics)) return null;
  // Placeholders are for the first load only: during a refresh the old figures stay in place. The
  // key on the panel's container mounts it anew for each tab, so cards unfolded under the
  // categories are folded again after a visit to another tab.
  const body = (
    <>
      <div className={styles.tabs}>
        {TABS.map((each) => (
          <Chip key={each.label} isSelected={each === tab} onTap={() => setTab(each)}>
            {isWide && <AppIcon glyph={each.glyph} size={16} />}
            {t(each.label)}
          </Chip>
        ))}
      </div>
      <p className={styles.note}>
        <AppIcon glyph="information" size={14} />
        {t('library.countsStreams')}
      </p>
      <div key={tab.label} className={styles.panel}>
        {isLoading && !analytics ? (
          [0, 1, 2, 3].map((row) => <ShimmerBox key={row} height={44} radius={12} />)
        ) : tab.Panel === CategoryBreakdownPanel ? (
          // It has a remote stop for each of its cards.
          <CategoryBreakdownPanel analytics={analytics} />
        ) : (
          <RemoteStop>
            <tab.Panel analytics={analytics} />
          </RemoteStop>
        )}
      </div>
    </>
  );
  if (isWide) return <Section title={t('library.insights')}>{body}</Section>;
  const toggle = () => {
    lightHaptic();
    setIsExpanded(!isExpanded);
  };
  // The body stays mounted while folded, which keeps the state of its panel. As it is still in the
  // page, inert is what keeps focus and taps out of it.
  return (
    <div className={styles.insights} data-expanded={isExpanded || undefined}>
      <Tappable onTap={toggle} pressed={isExpanded}>
        <MonitoringCard>
          <CardHeading glyph="analysis" title={t('library.insights')}>
            {isLoading && <Spinner size={16} />}
            <AppIcon glyph="expand" className={styles.chevron} />
          </CardHeading>
        </MonitoringCard>
      </Tappable>
      <div className={styles.fold} inert={!isExpanded}>
        {body}
      </div>
    </div>
  );
}

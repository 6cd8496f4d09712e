import type { ReactNode } from 'react';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { TvRailHeading } from '#kit/tv_detail/tv_rail.tsx';
import styles from './rail_header.module.css';

interface RailHeaderProps {
  title: string;
  subtitle?: string | null | undefined;
  /** By touch and mouse, puts the subtitle under the title instead of after it. */
  stacksSubtitle?: boolean;
  /** Stands before the title. */
  leading?: ReactNode;
  /** Stands at the other end. */
  children?: ReactNode;
}

/** The heading of every rail on the home. */
export function RailHeader({ title, subtitle, stacksSubtitle, leading, children }: RailHeaderProps) {
  const { isTvDevice } = useKit().device;
  const { pageEdgePadding, isWideLayout } = useLayoutMetrics();
  if (isTvDevice)
    return (
      <TvRailHeading title={title} subtitle={subtitle} leading={leading}>
        {children}
      </TvRailHeading>
    );
  return (
    <header
      className={styles.header}
      data-wide={isWideLayout || undefined}
      style={{ paddingInline: pageEdgePadding }}
    >
      {leading}
      <h2>
        {/* Without a blank, Arabic would join the last letter to the subtitle. */}
        {title} {subtitle && <small data-stacked={stacksSubtitle || undefined}>{subtitle}</small>}
      </h2>
      {children}
    </header>
  );
}

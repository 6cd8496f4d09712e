import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { tvScaled } from '../layout/tv_scale.ts';
import { lightHaptic } from '../motion/haptics.ts';
import { PressableSurface } from '../pressable/pressable_surface.tsx';
import { AppIcon } from '../theme/app_icon.tsx';
import { useFormats } from '../theme/formats.ts';
import styles from './small_controls.module.css';

/** Sits beside a shelf's title and opens the full list. */
export const SeeAllButton = ({ label, onTap }: { label: string; onTap: () => void }) => (
  <PressableSurface
    shape="button"
    cornerRadius={18}
    showRing={false}
    onTap={() => {
      lightHaptic();
      onTap();
    }}
  >
    {(focused) => (
      <span className={styles.seeAll} data-focused={focused || undefined}>
        {label}
        <AppIcon glyph="chevronRight" size="1.3em" />
      </span>
    )}
  </PressableSurface>
);

export function TagChipWrap({ tags, maximum }: { tags: readonly string[]; maximum: number }) {
  const shown = tags
    .map((tag) => tag.trim())
    .filter(Boolean)
    .slice(0, maximum);
  if (!shown.length) return null;
  return (
    <ul className={styles.tags}>
      {[...new Set(shown)].map((tag) => (
        <li key={tag}>{tag}</li>
      ))}
    </ul>
  );
}

/** An informational chip in the accent colour. */
export const TintedChip = ({ children }: { children: ReactNode }) => (
  <div className={styles.tinted}>
    <AppIcon glyph="sparkle" size={tvScaled(18)} colour="var(--light-accent-colour)" />
    <div>{children}</div>
  </div>
);

/** Shows whether a measurement is still fresh, or how old it is. */
export function MeasurementAgeBadge({
  fresh,
  measuredAt,
}: {
  fresh: boolean;
  measuredAt?: Date | null | undefined;
}) {
  const { t } = useTranslation();
  const { formatTimeAgo } = useFormats();
  const age = measuredAt ? formatTimeAgo(Date.now() - measuredAt.getTime()) : t('common.timeAgoUnknown');
  return (
    <span className={styles.age} style={{ color: fresh ? 'var(--good-colour)' : 'var(--amber-colour)' }}>
      <AppIcon glyph={fresh ? 'check' : 'time'} size={tvScaled(14)} />
      {fresh ? t('common.fresh') : age}
    </span>
  );
}

/** Shows the current step as a row of dots. */
export const StepDotsIndicator = ({
  current,
  total,
  activeColour = 'var(--accent-colour)',
}: {
  current: number;
  total: number;
  activeColour?: string;
}) => (
  <div className={styles.steps} aria-hidden>
    {Array.from({ length: total }, (_, step) => (
      <i
        key={step}
        style={{
          width: step === current ? tvScaled(24) : undefined,
          background: step <= current ? activeColour : '#2d3748',
          boxShadow:
            step === current ? `0 0 8px color-mix(in srgb, ${activeColour} 50%, transparent)` : undefined,
        }}
      />
    ))}
  </div>
);

export function StepProgressHeader({ index, labels }: { index: number; labels: readonly string[] }) {
  const { t } = useTranslation();
  const total = labels.length;
  const label = labels[index];
  return (
    <header>
      <div className={styles.track}>
        {total > 0 && <i style={{ width: `${(Math.min(index + 1, total) / total) * 100}%` }} />}
      </div>
      {label !== undefined && (
        <p key={index} className={styles.stepLabel}>
          {t('postRegistration.stepOf', { current: index + 1, total, label })}
        </p>
      )}
    </header>
  );
}

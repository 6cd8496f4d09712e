import { type CSSProperties, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import { genreLabel } from '#features/metadata';
import type { CarouselClock } from '#features/posters';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import styles from './hero_parts.module.css';
import type { HeroSlide } from './hero_slide.ts';

/** Fills its parent as the clock runs. When animations are off it is full from the start. */
export const ClockFill = ({ clock }: { clock: CarouselClock }) => (
  <i
    key={clock.round}
    className={styles.fill}
    style={{
      animationDuration: `${clock.durationMs}ms`,
      animationPlayState: clock.isRunning ? 'running' : 'paused',
    }}
  />
);

/** One bar per page. With `colour`, the current bar is tinted and those before it are dimmed. */
export const HeroPageIndicator = ({
  count,
  current,
  clock,
  barHeight,
  gap,
  colour,
}: {
  count: number;
  current: number;
  clock: CarouselClock;
  barHeight: number;
  gap: number;
  colour?: string | undefined;
}) => (
  <div
    className={styles.bars}
    style={{ height: barHeight, gap, '--tint': colour }}
    data-tinted={colour && ''}
    aria-hidden
  >
    {Array.from({ length: count }, (_, index) => (
      <span key={index} data-done={index < current || undefined}>
        {index === current && <ClockFill clock={clock} />}
      </span>
    ))}
  </div>
);

/**
 * Cross-fades between backdrops. The next one is already there, invisibly, so that it has
 * loaded when its turn comes.
 */
export function HeroBackdrops({
  slides,
  index,
  fadeMs,
  styleOf,
  className,
}: {
  slides: readonly HeroSlide[];
  index: number;
  fadeMs: number;
  styleOf?: (index: number) => CSSProperties;
  className?: string | undefined;
}) {
  const [shown, setShown] = useState({ index, previous: index });
  if (shown.index !== index) setShown({ index, previous: shown.index });
  const mounted = [shown.previous, index, (index + 1) % slides.length];
  return slides.map(
    (slide, at) =>
      mounted.includes(at) && (
        <div
          key={slide.key}
          className={styles.backdrop}
          data-shown={at === index || undefined}
          style={{ transitionDuration: `${fadeMs}ms`, ...styleOf?.(at) }}
        >
          <TitlePicture title={lookOf(slide)} frame="hero" className={className} />
        </div>
      ),
  );
}

/** Year, genre and running time, without those that are unknown. */
export function useHeroFacts() {
  const { t } = useTranslation();
  return ({ year, genre, runtime }: HeroSlide) =>
    [year && String(year), genre && genreLabel(t, genre), runtime].filter((fact): fact is string => !!fact);
}

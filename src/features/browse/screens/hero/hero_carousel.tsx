/*
 * Lays the slides side by side in a strip that scrolls natively, and takes the current page from
 * the scroll position. The clock does not set the page itself: it scrolls the strip as a finger
 * would, and the scroll handler turns the new position into the index. From that index follow the
 * page that can be operated, the pages that have content, the lit bar and the tint. Touch and
 * mouse hover feed back into the clock, which stands still while either is in play.
 */
import { type UIEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import { qualityBadgeText, StarRating, useArtworkAccent, useCarouselClock } from '#features/posters';
import { QualityTag } from '#kit/controls/quality_tag.tsx';
import { TitleLogo } from '#kit/images/title_logo.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { lightHaptic, mediumHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { animationsDisabled } from '#kit/motion/reduced_motion.ts';
import { formatLine } from '#kit/theme/formats.ts';
import { HeroButton } from '../hub/hero_pieces.tsx';
import styles from './hero_carousel.module.css';
import { HeroPageIndicator, useHeroFacts } from './hero_parts.tsx';
import type { HeroProps, HeroSlide } from './hero_slide.ts';

/**
 * The slice keeps the front of the list, so a page's number is also its place in the full list
 * that onSelect and onPlay refer to.
 */
const MAX_PAGES = 7;
const PAGE_MS = 7000;
const REST_AFTER_DRAG_MS = 4000;

/** The hero of phones and tablets: pages to swipe through, which also turn by themselves. */
export function HeroCarousel({ slides: all, onSelect, onPlay, autoPlay }: HeroProps) {
  const { isMediumWidth } = useLayoutMetrics();
  const slides = all.slice(0, MAX_PAGES);
  const pager = useRef<HTMLDivElement>(null);
  const [scrolledTo, setScrolledTo] = useState(0);
  // The list may shrink while the strip is scrolled: with scrolledTo at 5 and three slides left,
  // the index becomes 2. An empty list gives -1, which is why slides[index] is tested before
  // lookOf further down.
  const index = Math.min(scrolledTo, slides.length - 1);
  const [furthest, setFurthest] = useState(0);
  // Set during render, so React renders again before it shows anything. The value only grows:
  // pages up to one beyond it get their content, and a page that has been filled stays filled when
  // the user swipes back. At the start these are pages 0 and 1.
  if (index > furthest) setFurthest(index);
  // The phase goes from 'none' to 'down' at a touch, to 'resting' at its release, and back to
  // 'none' after the rest. The count rises once for each completed rest.
  const [touch, setTouch] = useState({ phase: 'none' as 'none' | 'down' | 'resting', count: 0 });
  const [isHovered, setIsHovered] = useState(false);
  useEffect(() => {
    if (touch.phase !== 'resting') return;
    const timer = setTimeout(() => setTouch({ phase: 'none', count: touch.count + 1 }), REST_AFTER_DRAG_MS);
    // A touch during the rest replaces the state, and this clears the old timer; otherwise it
    // would set the phase to 'none' under the finger.
    return () => clearTimeout(timer);
  }, [touch]);

  const isRunning = autoPlay && slides.length > 1 && touch.phase === 'none' && !isHovered;
  // The count is part of the round so that a rest that ends on the same page still starts a new
  // round, with the full page time instead of what was left before the touch.
  const clock = useCarouselClock(
    { durationMs: PAGE_MS, isRunning, round: `${index} ${slides.length} ${touch.count}` },
    () => {
      const element = pager.current!;
      // The remainder leads from the last page to the first: at index 2 of 3, (2 + 1) % 3 is 0. In
      // a right-to-left document scrollLeft runs from 0 into negative numbers, hence the sign.
      const left = ((index + 1) % slides.length) * element.clientWidth * (document.dir === 'rtl' ? -1 : 1);
      element.scrollTo({ left, behavior: animationsDisabled() ? 'instant' : 'smooth' });
    },
  );
  const followScroll = ({ currentTarget: element }: UIEvent<HTMLElement>) => {
    // The absolute value makes both writing directions count from 0 upwards. Before the strip has
    // a width, 0 / 0 is NaN, which becomes 0 here.
    const position = Math.abs(element.scrollLeft) / element.clientWidth || 0;
    // The parallax is computed in CSS, so that a swipe renders nothing.
    element.style.setProperty('--position', String(position));
    // The page changes halfway: at a width of 400, a scrollLeft of 210 gives 0.525 and rounds to
    // 1. The phase is still 'resting' while the strip glides on after a swipe, so that turn is
    // felt too, whereas a turn by the clock is not.
    if (Math.round(position) !== index && touch.phase !== 'none') selectionHaptic();
    setScrolledTo(Math.round(position));
  };
  const release = () => setTouch({ ...touch, phase: 'resting' });
  const accent = useArtworkAccent(slides[index] && lookOf(slides[index]));

  return (
    <div className={styles.hero} data-medium={isMediumWidth || undefined}>
      <div
        ref={pager}
        className={styles.pager}
        onScroll={followScroll}
        onTouchStart={() => setTouch({ ...touch, phase: 'down' })}
        onTouchEnd={release}
        onTouchCancel={release}
        onPointerEnter={({ pointerType }) => setIsHovered(pointerType === 'mouse')}
        onPointerLeave={() => setIsHovered(false)}
      >
        {slides.map((slide, at) => (
          <div key={slide.key} className={styles.page} style={{ '--index': at }} inert={at !== index}>
            {at <= furthest + 1 && (
              <HeroCarouselPage
                slide={slide}
                rank={at + 1}
                onSelect={() => onSelect(at)}
                onPlay={() => onPlay(at)}
              />
            )}
          </div>
        ))}
      </div>
      {slides.length > 1 && (
        <div className={styles.progress}>
          <HeroPageIndicator
            count={slides.length}
            current={index}
            clock={clock}
            barHeight={4}
            gap={4}
            colour={accent ?? '#fff'}
          />
        </div>
      )}
    </div>
  );
}

function HeroCarouselPage({
  slide,
  rank,
  onSelect,
  onPlay,
}: {
  slide: HeroSlide;
  rank: number;
  onSelect: () => void;
  onPlay: () => void;
}) {
  const { t } = useTranslation();
  const { width } = useLayoutMetrics();
  const accent = useArtworkAccent(lookOf(slide)) ?? 'var(--accent-colour)';
  const facts = useHeroFacts()(slide);
  const quality = qualityBadgeText(slide.quality ?? '');
  // Shared by the button that lies over the artwork and the information button, so both feel and
  // act the same.
  const select = () => {
    lightHaptic();
    onSelect();
  };
  const play = () => {
    mediumHaptic();
    onPlay();
  };
  return (
    <>
      <div className={styles.artwork}>
        <TitlePicture title={lookOf(slide)} frame="hero" />
      </div>
      <button
        type="button"
        className={styles.shade}
        style={{ '--tint': accent }}
        aria-label={slide.title}
        onClick={select}
      />
      <div className={styles.content}>
        <p
          className={styles.trending}
          style={{ '--tint': accent }}
        >{`${t('heroCarousel.trending')}  ·  ${t('catalog.rank', { rank })}`}</p>
        <TitleLogo
          logoAddress={slide.logoUrl}
          maxWidth={slide.logoUrl ? Math.round(width * 0.56) : width}
          maxHeight={80}
          fallback={
            <h2>
              <bdi>{slide.title}</bdi>
            </h2>
          }
        />
        <p className={styles.meta}>
          {facts.length > 0 && <span>{formatLine(facts) + (slide.rating ? '  ·' : '')}</span>}
          <StarRating rating={slide.rating} />
          {quality && <QualityTag label={quality} />}
        </p>
        {slide.overview && (
          <p className={styles.overview} dir="auto">
            {slide.overview}
          </p>
        )}
        <div className={styles.buttons}>
          <HeroButton glyph="play" label={t('common.watch')} onTap={play} isPrimary />
          <HeroButton glyph="information" label={t('heroCarousel.info')} onTap={select} />
        </div>
      </div>
    </>
  );
}

/*
 * Shows the selected slide as a panel with its backdrop, title, facts and buttons. One number in
 * state holds the position; the clock, the arrow keys and the thumbnails change it, and the
 * images, tint and counter follow from it in the next render. Hover, keyboard focus on a control
 * inside and autoPlay decide together whether the clock runs, and the thumbnail strip displays the
 * same clock as a filling bar.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import { StarRating, useArtworkAccent, useCarouselClock, useHeroImages } from '#features/posters';
import { consume, stepAlong } from '#kit/focus/remote_keys.ts';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { lightHaptic, selectionHaptic } from '#kit/motion/haptics.ts';
import { HeroButton, TitleArt } from '../hub/hero_pieces.tsx';
import styles from './hero_page_carousel.module.css';
import { ClockFill, HeroBackdrops, useHeroFacts } from './hero_parts.tsx';
import type { HeroProps } from './hero_slide.ts';

const SLIDE_MS = 6000;

/** The hero of wide windows: one title at a time, above a strip of thumbnails. */
export function HeroPageCarousel({ slides, onSelect, onPlay, autoPlay }: HeroProps) {
  const { t } = useTranslation();
  const root = useRef<HTMLElement>(null);
  const [selected, setSelected] = useState(0);
  const count = slides.length;
  // Keeps the position inside a list that has become shorter, without an effect to correct the
  // state.
  const index = Math.min(selected, count - 1);
  // The list must not be empty: with a count of 0 the index is -1, there is no slide, and reading
  // its key throws.
  const slide = slides[index]!;
  // Adding the count first keeps the sum from going negative, since % keeps the sign in
  // JavaScript: a step of -1 from the first of three gives (0 + 3 - 1) % 3, which is 2.
  const move = (step: number) => setSelected((index + count + step) % count);

  const [isHovered, setIsHovered] = useState(false);
  // True only for a visible focus on something inside the section. Focus on the section itself is
  // left out, because the effect below puts it there and would otherwise stop the clock at once.
  const [hasKeyboardFocus, setHasKeyboardFocus] = useState(false);
  const isRunning = autoPlay && count > 1 && !isHovered && !hasKeyboardFocus;
  // The round is the slide's key, so choosing another slide by hand also restarts the time. A
  // pause leaves the round as it is, and the clock goes on with the time that was left.
  const clock = useCarouselClock({ durationMs: SLIDE_MS, isRunning, round: slide.key }, () => move(1));
  useEffect(() => {
    // Lets the arrow keys work straight away, also when the tab is shown again. If the focus is
    // already on some element it stays there, and preventScroll keeps the page from jumping to the
    // hero.
    if (autoPlay && document.activeElement === document.body) root.current!.focus({ preventScroll: true });
  }, [autoPlay]);

  // Asks for the first three slides, the current one and the one after it, which may overlap. At
  // index 4 of 6 these are 0, 1, 2, 4 and 5.
  const imagesOf = useHeroImages([...slides.slice(0, 3), slide, slides[(index + 1) % count]]);
  // While this is undefined the title area stays empty. Once it is null, or has no logo, the title
  // is set as text in a larger box of 640 by 104 instead of 340 by 72.
  const images = imagesOf(slide);
  const accent = useArtworkAccent(lookOf(slide)) ?? 'var(--accent-colour)';
  const facts = [...useHeroFacts()(slide), ...(slide.quality ? [slide.quality] : [])];
  const handleKey = (event: KeyboardEvent<HTMLElement>) => {
    const step = stepAlong('horizontal', event);
    if (step) move(step);
    else if (event.key === 'Enter' && event.target === event.currentTarget) onSelect(index);
    else return;
    consume(event);
  };
  const play = () => {
    lightHaptic();
    onPlay(index);
  };
  // For a click on a thumbnail. The clock and the arrow keys change the state directly and give no
  // haptic.
  const show = (at: number) => {
    selectionHaptic();
    setSelected(at);
  };

  return (
    <section
      ref={root}
      className={styles.hero}
      style={{ '--tint': accent, '--play-state': clock.isRunning ? 'running' : 'paused' }}
      aria-label={t('heroCarousel.trending')}
      tabIndex={-1}
      onKeyDown={handleKey}
      onPointerEnter={({ pointerType }) => setIsHovered(pointerType === 'mouse')}
      onPointerLeave={() => setIsHovered(false)}
      onFocus={({ target }) =>
        setHasKeyboardFocus(target !== root.current && target.matches(':focus-visible'))
      }
      onBlur={() => setHasKeyboardFocus(false)}
    >
      <div className={styles.backdrops}>
        <HeroBackdrops
          slides={slides}
          index={index}
          fadeMs={800}
          styleOf={(at) => ({ '--direction': at % 2 ? -1 : 1 })}
        />
      </div>
      <i className={styles.shade} />
      <div className={styles.info}>
        <div key={slide.key} className={styles.about}>
          {slide.rating && (
            <span className={styles.chip}>
              <StarRating rating={slide.rating} />
            </span>
          )}
          <div className={styles.title}>
            {images !== undefined && (
              <TitleArt
                title={slide.title}
                year={slide.year}
                logoUrl={images?.logos[0]}
                width={images?.logos[0] ? 340 : 640}
                height={images?.logos[0] ? 72 : 104}
                fallbackFontSize={46}
              />
            )}
          </div>
          {facts.length > 0 && (
            <div className={styles.facts}>
              {facts.map((fact) => (
                <bdi key={fact} className={styles.chip}>
                  {fact}
                </bdi>
              ))}
            </div>
          )}
          {slide.overview && <p dir="auto">{slide.overview}</p>}
        </div>
        <div className={styles.buttons}>
          <HeroButton glyph="play" label={t('common.watch')} onTap={play} isPrimary />
          <HeroButton glyph="information" label={t('heroCarousel.moreInfo')} onTap={() => onSelect(index)} />
        </div>
      </div>
      {count > 1 && (
        <>
          <div className={styles.strip}>
            {slides.map((one, at) => (
              <button key={one.key} type="button" aria-pressed={at === index} onClick={() => show(at)}>
                <TitlePicture title={lookOf(one)} frame="wide" width={120} height={76} isNamed>
                  <span className={styles.label} dir="auto">
                    {one.title}
                  </span>
                </TitlePicture>
                {at === index && (
                  <span className={styles.clock}>
                    <ClockFill clock={clock} />
                  </span>
                )}
              </button>
            ))}
          </div>
          <span className={`${styles.chip} ${styles.counter}`}>
            <bdi dir="ltr">{`${index + 1} / ${count}`}</bdi>
          </span>
        </>
      )}
    </section>
  );
}

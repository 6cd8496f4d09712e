/*
 * Shows one slide at a time on a card that is operated with the remote. The position is a number
 * in state, moved on by the clock while the focus is outside the card, and by turnHero for keys
 * pressed within it. Key events are taken in the capture phase, so the card sees them before its
 * buttons do. When the focus enters or moves inside the card, the card is scrolled into view.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isLowTierTv } from '#core/device_facts.ts';
import { StarRating, turnHero, useCarouselClock, useHeroImages } from '#features/posters';
import { ensureVisible } from '#kit/focus/ensure_visible.ts';
import { useFocusNode, useHasFocus } from '#kit/focus/focus_node.ts';
import { TvButton } from '#kit/focus/tv_controls.tsx';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { formatLine } from '#kit/theme/formats.ts';
import { TitleArt } from '../hub/hero_pieces.tsx';
import { HeroBackdrops, useHeroFacts } from './hero_parts.tsx';
import type { HeroProps } from './hero_slide.ts';
import styles from './tv_hero_carousel.module.css';

/**
 * Limits the marks and not the slides: at slide 11 of 12 no mark is lit, and the counter beside
 * them still reads 11/12.
 */
const MAX_MARKS = 10;

/** The hero of a television. It rotates only while the focus is elsewhere. */
export function TvHeroCarousel({ slides, onSelect, onPlay, autoPlay }: HeroProps) {
  const { t } = useTranslation();
  // Slower televisions turn less often, after 12 s instead of 9 s, and cross-fade in 160 ms
  // instead of 260 ms.
  const isSlow = isLowTierTv(useKit().device);
  const scale = useTvScaleFactor();
  const card = useFocusNode();
  // Covers focus anywhere in the card, so a slide cannot change under someone who is about to
  // press one of its buttons.
  const hasFocus = useHasFocus(card);
  const [selected, setSelected] = useState(0);
  const count = slides.length;
  const index = Math.min(selected, count - 1);
  // Needs at least one slide, as the fields are read from it without a check.
  const slide = slides[index]!;
  const next = (index + 1) % count;
  const isRunning = autoPlay && count > 1 && !hasFocus;
  // A turn by remote changes the key and with it the round, so time spent on an earlier slide does
  // not count for the new one.
  useCarouselClock({ durationMs: isSlow ? 12_000 : 9000, isRunning, round: slide.key }, () =>
    setSelected(next),
  );
  // Has the neighbours' images requested before a turn to either side. At index 0 the last entry
  // is undefined, so the slide reached by wrapping backwards is not requested in advance.
  const imagesOf = useHeroImages([slide, slides[next], slides[index - 1]]);
  const facts = useHeroFacts()(slide);

  // The block with the title is keyed by the slide and built anew at each turn. The buttons lie
  // outside it and stay mounted, so the focus remains on them while the slides change.
  return (
    <section
      ref={card.attach}
      onFocus={({ currentTarget }) =>
        queueMicrotask(() => ensureVisible(currentTarget, { alignment: 0, durationMs: 250 }))
      }
      onKeyDownCapture={(event) =>
        turnHero(event, { index, count, turn: (step) => setSelected((index + step + count) % count) })
      }
      className={styles.card}
      aria-label={t('heroCarousel.trending')}
    >
      <HeroBackdrops slides={slides} index={index} fadeMs={isSlow ? 160 : 260} />
      <i className={styles.shade} />
      <div className={styles.content}>
        <div key={slide.key} className={styles.about}>
          <TitleArt
            title={slide.title}
            year={slide.year}
            logoUrl={imagesOf(slide)?.logos[0]}
            width={470 * scale}
            height={112 * scale}
            fallbackFontSize={44 * scale}
          />
          <p className={styles.meta}>
            {facts.length > 0 && <span>{formatLine(facts)}</span>}
            {slide.quality && <b>{slide.quality}</b>}
            <StarRating rating={slide.rating} />
          </p>
          {slide.overview && (
            <p className={styles.overview} dir="auto">
              {slide.overview}
            </p>
          )}
        </div>
        <TvFocusList className={styles.buttons}>
          <TvButton
            icon="play"
            label={t('common.watch')}
            height={48}
            fontSize={16}
            autofocus
            onPressed={() => onPlay(index)}
          />
          <TvButton
            icon="information"
            label={t('tvCarousel.hintDetails')}
            height={48}
            fontSize={16}
            onPressed={() => onSelect(index)}
          />
        </TvFocusList>
      </div>
      {count > 1 && (
        <div className={styles.marks}>
          {slides.slice(0, MAX_MARKS).map(({ key }, at) => (
            <i key={key} data-current={at === index || undefined} />
          ))}
          <bdi dir="ltr">{`${index + 1}/${count}`}</bdi>
        </div>
      )}
    </section>
  );
}

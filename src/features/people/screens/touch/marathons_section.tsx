/*
 * Presents the marathons of a person as cards: a grid on wide pages, a single card when there is
 * one, and otherwise a carousel with dots. The scroll position is the source of truth for the
 * carousel, since a dot scrolls to its card and the resulting scroll events update the current
 * page. A card shows where to start or resume, but a tap opens the group's page rather than a
 * film.
 */
import { type UIEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PressableCard } from '#features/posters';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { type CharacterGroup, groupAccent, shortTitle } from '../../data/character_groups.ts';
import { marathonSummary, resumeTimeLabel } from '../../data/marathons.ts';
import { titleWithYear } from '../../data/person_texts.ts';
import { useIsAtHome, useMarathonEntry } from '../../data/use_credits.ts';
import { PosterSpread } from '../poster_spread.tsx';
import { useOpenGroup } from './actor_group_page.tsx';
import styles from './marathons_section.module.css';
import { PageSection } from './page_parts.tsx';

export function MarathonsSection({
  marathons,
  isWide,
}: {
  marathons: readonly CharacterGroup[];
  isWide: boolean;
}) {
  const { t } = useTranslation();
  const carousel = useRef<HTMLDivElement>(null);
  const [page, setPage] = useState(0);
  // The title of the first credit is the key, so each group needs a credit and those titles must
  // differ between groups. The index decides the tint of the card and the accent of its page.
  const cards = marathons.map((group, index) => (
    <MarathonSagaCard key={group.credits[0]!.title} group={group} index={index} />
  ));
  // The cases narrow in order: none, wide, one card, then the carousel. The carousel code below
  // can therefore count on at least two cards.
  if (cards.length === 0) return null;
  if (isWide)
    return (
      <PageSection title={t('actorFilmography.marathons')}>
        <div className={styles.grid}>{cards}</div>
      </PageSection>
    );
  if (cards.length === 1) return <div className={styles.single}>{cards}</div>;

  // Maps the scrolled share of the distance to a card index. With 3 cards, a content width of 1100
  // and a view of 400, an offset of 350 gives 350 / 700 × 2 = 1. `Math.abs` is needed because
  // `scrollLeft` is negative in right-to-left layouts.
  const followScroll = ({ currentTarget: { scrollLeft, scrollWidth, clientWidth } }: UIEvent) =>
    setPage(Math.round((Math.abs(scrollLeft) / (scrollWidth - clientWidth)) * (cards.length - 1)));
  // Relies on the cards being the direct children of the carousel, in the order of `marathons`.
  // `block: 'nearest'` avoids moving the page vertically when the card is already in view.
  const turnTo = (index: number) =>
    carousel.current?.children[index]?.scrollIntoView({
      behavior: 'smooth',
      block: 'nearest',
      inline: 'start',
    });
  return (
    <PageSection title={t('actorFilmography.marathons')}>
      <div ref={carousel} className={styles.carousel} onScroll={followScroll}>
        {cards}
      </div>
      <div className={styles.dots}>
        {marathons.map(({ characterName, credits }, index) => (
          <button
            key={credits[0]!.title}
            type="button"
            aria-label={characterName}
            aria-current={index === page}
            onClick={() => turnTo(index)}
          />
        ))}
      </div>
    </PageSection>
  );
}

/**
 * A null position shows "start" above the film's title and year. Otherwise the short film title
 * comes first and the time to resume at stands below it.
 */
function MarathonSagaCard({ group, index }: { group: CharacterGroup; index: number }) {
  const { t } = useTranslation();
  const openGroup = useOpenGroup();
  const isAtHome = useIsAtHome();
  const { credit, positionMs } = useMarathonEntry(group);
  const title = t('actorFilmography.sagaOf', { name: group.title });
  return (
    <PressableCard
      label={title}
      className={styles.card}
      style={{ '--tint': groupAccent(index) }}
      onTap={() => openGroup(group, index)}
    >
      <PosterSpread group={group} height={104} step={20} angle={0.14} className={styles.fan} />
      <span className={styles.texts}>
        <small>{t('actorFilmography.marathon')}</small>
        <b>{title}</b>
        <span>{marathonSummary(t, group, isAtHome)}</span>
      </span>
      <span className={styles.entry}>
        <b>
          <AppIcon glyph="play" size={18} />
          <span>{positionMs === null ? t('actorFilmography.start') : shortTitle(credit.title)}</span>
        </b>
        <span>
          {positionMs === null
            ? titleWithYear(credit)
            : t('actorFilmography.resumeAt', { time: resumeTimeLabel(t, positionMs) })}
        </span>
      </span>
    </PressableCard>
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type CuratedList, genreLabels } from '#features/metadata';
import { lookOfCollection, looksOf, StarRating } from '#features/posters';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { averageCollectionRating, collectionTitle } from '../collection_facts.ts';
import styles from './collection_hero.module.css';

const SOURCE_COLOURS = [
  [/imdb/i, '#F5C518'],
  [/alloc/i, '#E63946'],
  [/rotten/i, '#22C55E'],
  [/sens/i, '#8B5CF6'],
] as const;
/** They stay clear of the strip of thumbnails. */
const FLOATING_SLOTS = [
  { width: 100, height: 150, right: 60, bottom: 190, tilt: -0.06, speed: 1 },
  { width: 85, height: 128, right: 180, bottom: 250, tilt: 0.04, speed: 1.4 },
  { width: 95, height: 143, right: 120, bottom: 110, tilt: -0.03, speed: 0.8 },
  { width: 80, height: 120, right: 270, bottom: 140, tilt: 0.06, speed: 1.2 },
];
const FLOAT_PERIOD_S = 25;

/**
 * The header of the wide layout. It takes its colour from `--collection-accent`;
 * `hasAccent` sets off the burst.
 */
export function CollectionHero({ collection, hasAccent }: { collection: CuratedList; hasAccent: boolean }) {
  const { t, i18n } = useTranslation();
  const { isCurrent } = useRoute();
  const { items, source, tags } = collection;
  const genres = [
    ...new Set(
      genreLabels(
        t,
        items.flatMap((item) => item.genres),
      ),
    ),
  ].slice(0, 4);
  const rating = averageCollectionRating(items);
  const count = t('explorer.collectionTitleCount', { count: items.length });
  return (
    <header className={styles.hero} data-paused={!isCurrent || undefined}>
      <div className={styles.glows} />
      <div className={styles.parallax}>
        <TitlePicture title={lookOfCollection(collection)} frame="hero" className={styles.backdrop} />
      </div>
      <div className={styles.sweep} />
      <div className={styles.shades} />
      <div className={styles.content} data-moves>
        {items.length >= FLOATING_SLOTS.length &&
          looksOf(items.slice(0, FLOATING_SLOTS.length)).map((look, slot) => {
            const { width, height, right, bottom, tilt, speed } = FLOATING_SLOTS[slot]!;
            return (
              <div
                key={slot}
                className={styles.floating}
                // Each poster has a period of its own, so none jumps when a cycle ends.
                style={{ right, bottom, '--tilt': `${tilt}rad`, '--period': `${FLOAT_PERIOD_S / speed}s` }}
              >
                <TitlePicture title={look} frame="fan" width={width} height={height} />
              </div>
            );
          })}
        {hasAccent && <div className={styles.burst} />}
        <div className={styles.about}>
          {source && (
            <p
              className={styles.source}
              style={{ '--source': SOURCE_COLOURS.find(([name]) => name.test(source))?.[1] }}
            >
              {source}
            </p>
          )}
          {genres.length > 0 && <p className={styles.genres}>{genres.join('  ·  ')}</p>}
          <h1>{collectionTitle(collection, i18n.language)}</h1>
          <p className={styles.facts}>
            <StarRating rating={rating} />
            {rating && ' · '}
            {count}
            {source && ` · ${source}`}
          </p>
          {tags.length > 0 && (
            <p className={styles.tags}>
              {tags.slice(0, 5).map((tag) => (
                <span key={tag}>{tag}</span>
              ))}
            </p>
          )}
        </div>
        {items.length >= 3 && <ThumbnailStrip collection={collection} />}
        <p className={styles.count}>{count}</p>
      </div>
    </header>
  );
}

function ThumbnailStrip({ collection: { items, showRanking } }: { collection: CuratedList }) {
  const [selected, setSelected] = useState(0);
  const select = (index: number) => {
    selectionHaptic();
    setSelected(index);
  };
  return (
    <div className={styles.strip}>
      {looksOf(items.slice(0, 12)).map((look, index) => (
        <button key={index} type="button" aria-pressed={index === selected} onClick={() => select(index)}>
          <TitlePicture title={look} frame="wide" width={120} height={76} isNamed>
            <b dir="auto">{look.name}</b>
          </TitlePicture>
          {showRanking && <small>{`#${index + 1}`}</small>}
        </button>
      ))}
    </div>
  );
}

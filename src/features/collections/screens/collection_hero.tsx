import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import { type CuratedList, genreLabels } from '#features/metadata';
import { lookOfCollection, PosterFan, StarRating } from '#features/posters';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { formatLine } from '#kit/theme/formats.ts';
import { averageCollectionRating, collectionTitle } from '../collection_facts.ts';
import styles from './collection_hero.module.css';

const SOURCE_COLOURS = [
  [/imdb/i, '#F5C518'],
  [/alloc/i, '#E63946'],
  [/rotten/i, '#22C55E'],
  [/sens/i, '#8B5CF6'],
] as const;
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
        <PosterFan titles={items.map(lookOf)} className={styles.fan} />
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
          {genres.length > 0 && <p className={styles.genres}>{formatLine(genres)}</p>}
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
      {items
        .slice(0, 12)
        .map(lookOf)
        .map((look, index) => (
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

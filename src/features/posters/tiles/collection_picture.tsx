import { lookOf, type TitleLook } from '#core/titles.ts';
import type { CuratedList } from '#features/metadata';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import styles from './collection_picture.module.css';
import { PosterFan } from './poster_fan.tsx';

type Pictured = Pick<CuratedList, 'title' | 'backdropUrl' | 'items'>;

/**
 * What a collection looks like: a wide picture of its own or of a title, or the colours of its name. The first
 * titles stand beside the picture, so it is that of a later one.
 */
export function lookOfCollection({ title, backdropUrl, items }: Pictured): TitleLook {
  // Where a backend has no wide picture, it may name one of the posters.
  const own = items.some(({ posterUrl }) => posterUrl === backdropUrl) ? null : backdropUrl;
  const others = [...items.slice(3), ...items.slice(0, 3)].map((item) => item.backdropUrl);
  return { name: title, posterUrl: null, backdropUrl: own || others.find(Boolean) || null };
}

/** Fills the card or the head of a collection. Without a wide picture, its first posters stand there. */
export const CollectionPicture = ({ collection }: { collection: Pictured }) => (
  <span className={styles.picture}>
    <TitlePicture title={lookOfCollection(collection)} frame="wide" isNamed />
    <PosterFan titles={collection.items.map(lookOf)} className={styles.posters} />
  </span>
);

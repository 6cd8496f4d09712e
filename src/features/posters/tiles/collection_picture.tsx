import type { ReactNode } from 'react';
import type { CuratedList } from '#features/metadata';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { PosterColours } from '#kit/images/poster_colours.tsx';
import styles from './collection_picture.module.css';

const SHOWN_POSTERS = 3;

type Pictured = Pick<CuratedList, 'backdropUrl' | 'items'>;

/** Null for a collection without any, for which a backend may name one of the posters. */
export const collectionBackdrop = ({ backdropUrl, items }: Pictured) =>
  items.some(({ posterUrl }) => posterUrl === backdropUrl) ? null : backdropUrl;

/** Fills the card of a collection. Without a backdrop, its first posters stand on their colours. */
export function CollectionPicture({ collection, fallback }: { collection: Pictured; fallback?: ReactNode }) {
  const backdrop = collectionBackdrop(collection);
  const cover = collection.backdropUrl;
  const all = [cover, ...collection.items.map(({ posterUrl }) => posterUrl)].flatMap((url) => url || []);
  const posters = [...new Set(all)].slice(0, SHOWN_POSTERS);
  if (backdrop || !posters[0]) return <NetworkImage address={backdrop} fallback={fallback} />;
  return (
    <span className={styles.picture}>
      <PosterColours address={posters[0]} />
      <span className={styles.posters}>
        {posters.map((address) => (
          <span key={address}>
            <NetworkImage address={address} />
          </span>
        ))}
      </span>
    </span>
  );
}

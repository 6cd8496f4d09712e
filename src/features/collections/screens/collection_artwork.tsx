import { useEffect, useState } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { BackendTitle } from '#features/metadata';
import { usePosters } from '#features/posters';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useKit } from '#kit/kit_services.ts';
import styles from './collection_artwork.module.css';

/** The first three posters of a collection, the first one in front. `height` is in pixels. */
export function PosterFan({ addresses, height }: { addresses: readonly string[]; height: number }) {
  const width = (height * 2) / 3;
  const [front, ...sides] = addresses.slice(0, 3);
  if (!front) return null;
  return (
    <div
      className={styles.fan}
      style={sides.length > 0 ? { width: width * 1.992, height: height * 1.04 } : { width, height }}
    >
      {sides.map((address, side) => (
        <NetworkImage
          key={side}
          address={address}
          width={width * 0.86}
          height={height * 0.86}
          className={side === 0 ? styles.before : styles.after}
        />
      ))}
      <NetworkImage address={front} width={width} height={height} />
    </div>
  );
}

/** A muted picture that fills its positioned parent. Slow devices desaturate it instead of blurring it. */
export function CollectionBackdrop({ address }: { address: string | null | undefined }) {
  const isLowTier = useKit().device.performanceTier === 'low';
  return (
    <div
      className={styles.backdrop}
      style={{ filter: isLowTier ? 'saturate(0.4)' : 'blur(32px) opacity(0.55)' }}
    >
      <NetworkImage address={address} />
    </div>
  );
}

/**
 * A backdrop for a collection's header. It comes from a later film if possible, because
 * the fan shows the first ones.
 */
export function useCollectionBackdrop(films: readonly BackendTitle[]) {
  const { explorerService } = usePosters();
  const [found, setFound] = useState<{ films: unknown; address: string }>();
  useEffect(() => {
    let isCurrent = true;
    void (async () => {
      for (const film of films.length > 2 ? films.slice(2, 6) : films) {
        if (!film.tmdbId) continue;
        const images = await explorerService
          .getTmdbImages(film.tmdbId, film.kind)
          .catch(ignoreExpectedFailure);
        if (!isCurrent) return;
        const address = images?.backdrops[0] ?? film.backdropUrl;
        if (address) return setFound({ films, address });
      }
    })();
    return () => {
      isCurrent = false;
    };
  }, [films, explorerService]);
  return found?.films === films ? found.address : null;
}

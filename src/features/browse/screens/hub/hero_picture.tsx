import { PosterColours } from '#kit/images/poster_colours.tsx';
import styles from './hero_pieces.module.css';
import { CatalogueImage } from './poster_tile.tsx';

export interface HeroPictures {
  /** Undefined while it is asked for. */
  readonly backdropUrl: string | null | undefined;
  readonly posterUrl: string | null;
}

/**
 * The artwork behind a wide hero. Where there is only a poster, its colours fill the hero and
 * it stands beside the text.
 */
export function HeroPicture({
  backdropUrl,
  posterUrl,
  isDimmed = false,
}: HeroPictures & { isDimmed?: boolean }) {
  if (backdropUrl || !posterUrl) return <CatalogueImage address={backdropUrl} alignment="top" gapless />;
  return (
    <div className={styles.posterOnly} data-dimmed={isDimmed || undefined}>
      <PosterColours address={posterUrl} />
      {backdropUrl === null && <CatalogueImage address={posterUrl} cornerRadius={12} />}
    </div>
  );
}

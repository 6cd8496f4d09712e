import type { RecommendationItem } from '#features/metadata';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './pick_tile.module.css';

/** A poster, or an actor's round photo, with its name and a check mark once it is picked. */
export const PickTile = ({ item, isPicked }: { item: RecommendationItem; isPicked: boolean }) => (
  <span
    className={styles.tile}
    data-round={item.type === 'actor' || undefined}
    data-picked={isPicked || undefined}
  >
    <span className={styles.picture} aria-hidden>
      <NetworkImage
        gapless
        address={item.imageUrl}
        fallback={<b>{[...item.title][0]?.toUpperCase() ?? '?'}</b>}
      />
      {isPicked && <PickMark />}
    </span>
    <span className={styles.name} dir="auto">
      {item.title}
    </span>
  </span>
);

export const PickMark = () => (
  <i className={styles.mark}>
    <AppIcon glyph="check" size="1em" />
  </i>
);

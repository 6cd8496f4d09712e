import type { ReactNode } from 'react';
import { FollowAvatar, type FollowTileData } from '#features/agenda';
import type { FavouriteItem } from '#features/library';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './pick_tile.module.css';

/** A poster, or an actor's round photo, with its name and a check mark once it is picked. */
export const PickTile = ({ item, isPicked }: { item: FavouriteItem; isPicked: boolean }) => (
  <Tile name={item.title} isRound={item.kind === 'actor'} isPicked={isPicked}>
    <NetworkImage
      gapless
      address={item.posterUrl}
      fallback={<b>{[...item.title][0]?.toUpperCase() ?? '?'}</b>}
    />
  </Tile>
);

/** The same for a team, a competition or an athlete. */
export const FollowPickTile = ({ choice, isPicked }: { choice: FollowTileData; isPicked: boolean }) => (
  <Tile name={choice.name} isRound isPicked={isPicked}>
    <FollowAvatar tile={choice} size={92} fillsParent />
  </Tile>
);

const Tile = ({
  name,
  isRound,
  isPicked,
  children,
}: {
  name: string;
  isRound: boolean;
  isPicked: boolean;
  children: ReactNode;
}) => (
  <span className={styles.tile} data-round={isRound || undefined} data-picked={isPicked || undefined}>
    <span className={styles.picture} aria-hidden>
      {children}
      {isPicked && <PickMark />}
    </span>
    <span className={styles.name} dir="auto">
      {name}
    </span>
  </span>
);

export const PickMark = () => (
  <i className={styles.mark}>
    <AppIcon glyph="check" size="1em" />
  </i>
);

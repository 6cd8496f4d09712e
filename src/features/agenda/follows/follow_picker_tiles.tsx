/*
 * Draws a follow tile in two forms, an avatar with the name below it for the rows and a wide line
 * for search results. Both put their content into one pressable surface, which takes the label,
 * the pressed state and the focus handling from the tile data. They hold no state: taps and focus
 * go straight to the callbacks of the parent.
 */
import type { ReactNode } from 'react';
import { useKit } from '#kit/kit_services.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import styles from './follow_picker.module.css';
import type { FollowTileData } from './follow_tiles.ts';
import { FollowAvatar, FollowStatePill, isTileFollowed } from './follow_views.tsx';

interface TileProps {
  tile: FollowTileData;
  busy: boolean;
  onTap: () => void;
  onFocus: () => void;
  autofocus?: boolean;
}

/** About this many letters fit under the avatar. A longer single word is scaled down. */
const LETTERS_PER_LINE = 9;

export function FollowEntityTile(props: TileProps) {
  const { isTvDevice } = useKit().device;
  const { tile, busy } = props;
  // A name with a space can wrap, so it keeps its size. A single word of 12 letters gets 9 / 12 =
  // 0.75em, while one of 7 letters would give more than 1 and is capped at 1.
  const scale = tile.name.includes(' ') ? 1 : Math.min(1, LETTERS_PER_LINE / tile.name.length);
  return (
    <TileSurface {...props} className={styles.tile}>
      <FollowAvatar
        tile={tile}
        size={isTvDevice ? 82 : 64}
        square={isTvDevice}
        followed={isTileFollowed(tile)}
        busy={busy}
      />
      <b dir="auto" style={{ fontSize: `${scale}em` }}>
        {tile.name}
      </b>
      {tile.reason && <small>{tile.reason}</small>}
    </TileSurface>
  );
}

/**
 * The avatar is not told that the tile is followed, because the pill at the end of the row already
 * says so.
 */
export const FollowResultRow = (props: TileProps) => (
  <TileSurface {...props} className={styles.result}>
    <FollowAvatar tile={props.tile} size={44} busy={props.busy} />
    <span className={styles.names}>
      <bdi>{props.tile.name}</bdi>
      <small>{props.tile.subtitle}</small>
    </span>
    <FollowStatePill followed={isTileFollowed(props.tile)} />
  </TileSurface>
);

/**
 * The ring of the surface is switched off, and the focus is passed on as `data-focused` for the
 * style sheet. `onFocus` is called on gaining the focus and not on losing it, so the parent keeps
 * the last focused tile.
 */
const TileSurface = ({
  tile,
  onTap,
  onFocus,
  autofocus = false,
  className,
  children,
}: TileProps & { className: string | undefined; children: ReactNode }) => (
  <PressableSurface
    shape="bare"
    showRing={false}
    label={tile.name}
    pressed={isTileFollowed(tile)}
    autofocus={autofocus}
    onTap={onTap}
    onFocusChange={(focused) => focused && onFocus()}
  >
    {(focused) => (
      <span className={className} data-focused={focused || undefined}>
        {children}
      </span>
    )}
  </PressableSurface>
);

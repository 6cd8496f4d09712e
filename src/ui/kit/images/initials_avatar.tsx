/*
 * Draws a round tile whose picture and glow come from the same address but load independently, so
 * either may appear first. The palette only colours the glow; whether a picture, a placeholder or
 * a letter is drawn depends on `place` alone.
 */
import { type CSSProperties, useEffect, useState } from 'react';
import { useKit } from '../kit_services.ts';
import type { ArtworkPalette } from './artwork_palettes.ts';
import { useImageServices } from './image_services.ts';
import styles from './initials_avatar.module.css';
import { useNetworkImage } from './use_network_image.ts';

interface InitialsAvatarProps {
  address?: string | null | undefined;
  name: string;
  highlighted?: boolean;
  size?: number;
}

/** A round logo or portrait with a pulsing glow in its own colour. Falls back to the name's first letter. */
export function InitialsAvatar({ address, name, highlighted = false, size = 56 }: InitialsAvatarProps) {
  const { isTvDevice } = useKit().device;
  // On a television no address is passed, so no colours are extracted, while the hook still runs
  // in each render as React requires.
  const palette = useTilePalette(isTvDevice ? null : address);
  // The picture is asked for at 76 % of the tile, which is 42.56 for the default size of 56.
  const side = size * 0.76;
  const { place } = useNetworkImage(address, { width: side, height: side, fit: 'contain' });
  // Without either colour, `--glow` stays unset and the style sheet decides.
  const glow = palette?.vibrant ?? palette?.dominant;
  const classNames = [
    styles.avatar,
    highlighted && styles.highlighted,
    place && styles.lit,
    !isTvDevice && styles.breathing,
  ];
  return (
    <span
      className={classNames.filter(Boolean).join(' ')}
      style={{ width: size, height: size, '--glow': glow ?? undefined } as CSSProperties}
      data-tip={name}
    >
      {place ? (
        <img src={place} alt="" draggable={false} />
      ) : place === undefined ? (
        <i data-moves="" style={{ width: size * 0.3, height: size * 0.3 }} />
      ) : (
        <b style={{ fontSize: size * 0.35 }}>{([...name.trim()][0] ?? '?').toUpperCase()}</b>
      )}
    </span>
  );
}

/** Keeps the current colours when there is no address. */
function useTilePalette(address: string | null | undefined) {
  const { palettes } = useImageServices();
  const [palette, setPalette] = useState<ArtworkPalette | null>(null);
  useEffect(() => {
    if (!address) return;
    // If the address changes before the answer comes, the cleanup clears this flag, so a late
    // palette cannot replace the newer one.
    let isShown = true;
    void palettes.paletteFor(address).then((found) => isShown && setPalette(found));
    return () => {
      isShown = false;
    };
  }, [palettes, address]);
  return palette;
}

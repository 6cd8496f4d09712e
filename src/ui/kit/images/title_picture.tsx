import type { TitleLook } from '#core/titles.ts';
import { titleArtPalette } from '../tv_detail/title_art.ts';
import { NetworkImage } from './network_image.tsx';

/**
 * - `upright`: a poster's tile
 * - `wide`: a wide tile or a large card
 * - `hero`: a hero, or the head of a page
 * - `fan`: one of several small posters, left out without a picture
 */
export type PictureFrame = 'upright' | 'wide' | 'hero' | 'fan';

interface TitlePictureProps {
  title: TitleLook;
  frame: PictureFrame;
  /** In logical pixels. Without a size the picture fills its parent. */
  width?: number | undefined;
  height?: number | undefined;
  /** Set where the name stands on the card anyway, so that a coloured tile does not repeat it. */
  isNamed?: boolean;
  className?: string | undefined;
}

/** Draws a title in a frame, with whatever is known of its look. */
export function TitlePicture({ title, frame, isNamed = false, ...box }: TitlePictureProps) {
  const { name, posterUrl, backdropUrl } = title;
  const address =
    frame === 'upright' || frame === 'fan' ? (posterUrl ?? backdropUrl) : (backdropUrl ?? posterUrl);
  const [light, dark] = titleArtPalette(name);
  const tile = (
    <span style={{ background: `linear-gradient(${light}, ${dark})` }} dir="auto">
      {!isNamed && name}
    </span>
  );
  return <NetworkImage address={address} fallback={frame === 'fan' ? null : tile} {...box} />;
}

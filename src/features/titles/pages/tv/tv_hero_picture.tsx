/*
 * Draws the backdrop of a title under a tint taken from its poster, or from its name when the
 * header has no picture. The tint reaches the stylesheet as a custom property, and the opacity
 * applies to the picture alone.
 */
import { useState } from 'react';
import type { TitleLook } from '#core/titles.ts';
import { useArtworkAccent } from '#features/posters';
import { deepTint, titleArtPalette } from '#kit/tv_detail/title_art.ts';
import type { DetailHeaderData } from '../../parts/header/detail_header_controller.ts';
import { DetailBackdrop } from '../../parts/header/header_parts.tsx';
import { useDetailHeader } from '../../parts/header/use_detail_header.ts';
import styles from './tv_hero_picture.module.css';

const DEFAULT_COLOUR = '#2a2f4a';

/** The title's backdrop, which fades into the colour of its poster. */
export function TvHeroPicture({
  headerData,
  look,
  opacity = 0.65,
}: {
  headerData: DetailHeaderData;
  look: TitleLook;
  opacity?: number;
}) {
  const header = useDetailHeader(headerData);
  const ownAccent = useArtworkAccent(look, 'upright');
  // The accent hook above runs in either case, as hooks must not be called conditionally; its
  // result is set aside when there is no picture.
  const accent = header.picture.kind === 'none' ? titleArtPalette(look.name ?? '')[0] : ownAccent;
  // It keeps its colour until that of the next picture is known.
  const [colour, setColour] = useState(DEFAULT_COLOUR);
  // Setting state while rendering makes React render again at once. The comparison ends that after
  // one extra pass.
  if (accent && accent !== colour) setColour(accent);
  return (
    <div className={styles.hero} style={{ '--hero-tint': deepTint(colour, 36) }}>
      <div className={styles.picture} style={{ opacity }}>
        <DetailBackdrop header={header} />
      </div>
    </div>
  );
}

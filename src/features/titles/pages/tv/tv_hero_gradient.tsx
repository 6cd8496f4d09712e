import { useState } from 'react';
import { useArtworkAccent } from '#features/posters';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { deepTint } from '#kit/tv_detail/title_art.ts';
import styles from './tv_hero_gradient.module.css';

const DEFAULT_COLOUR = '#2a2f4a';

/** A dark backdrop in the colour of a picture. It keeps its colour until that of the next picture is known. */
export function TvHeroGradient({
  imageUrl,
  height = 720,
}: {
  imageUrl: string | null | undefined;
  height?: number;
}) {
  const accent = useArtworkAccent(imageUrl);
  const [colour, setColour] = useState(DEFAULT_COLOUR);
  if (accent && accent !== colour) setColour(accent);
  return (
    <div
      className={styles.gradient}
      style={{ height: tvScaled(height), '--hero-tint': deepTint(colour, 36) }}
    />
  );
}

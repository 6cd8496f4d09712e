import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './banner.module.css';

/** A message at the upper edge of a television. */
export const Banner = ({
  glyph,
  colour,
  title,
  text,
}: {
  glyph: Glyph;
  colour: string;
  title: string;
  text: string | null;
}) => (
  <div className={styles.banner} role="status">
    <AppIcon glyph={glyph} size={tvScaled(28)} colour={colour} />
    <div>
      <strong>{title}</strong>
      {text && <p>{text}</p>}
    </div>
  </div>
);

import { lightHaptic } from '#kit/motion/haptics.ts';
import { PressScale } from '#kit/motion/press_scale.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './action_tile.module.css';

/** A button with an icon above its label. */
export const VodActionItem = ({
  glyph,
  label,
  onTap,
}: {
  glyph: Glyph;
  label: string;
  onTap: () => void;
}) => (
  <PressScale
    scale={0.88}
    durationMs={100}
    onTap={() => {
      lightHaptic();
      onTap();
    }}
  >
    <span className={styles.tile}>
      <AppIcon glyph={glyph} size={24} />
      {label}
    </span>
  </PressScale>
);

/*
 * Draws a labelled icon tile in one of two wrappers around the same face: a pressable one that
 * gives haptic feedback, or a plain disabled button.
 */
import { lightHaptic } from '#kit/motion/haptics.ts';
import { PressScale } from '#kit/motion/press_scale.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './action_tile.module.css';

interface VodActionItemProps {
  glyph: Glyph;
  label: string;
  onTap: () => void;
  isDisabled?: boolean;
  isActive?: boolean;
}

/** A button with an icon above its label. */
export function VodActionItem({
  glyph,
  label,
  onTap,
  isDisabled = false,
  isActive = false,
}: VodActionItemProps) {
  // `|| undefined` removes the attribute when the tile is inactive; `false` would be written out
  // as "false" and still match a [data-active] selector.
  const face = (
    <span className={styles.tile} data-active={isActive || undefined}>
      <AppIcon glyph={glyph} size={24} />
      {label}
    </span>
  );
  // Leaves out PressScale and the handler, so a disabled tile neither shrinks, vibrates nor calls
  // onTap.
  if (isDisabled)
    return (
      <button type="button" className={styles.disabled} disabled>
        {face}
      </button>
    );
  return (
    <PressScale
      scale={0.88}
      durationMs={100}
      onTap={() => {
        lightHaptic();
        onTap();
      }}
    >
      {face}
    </PressScale>
  );
}

import { PressableSurface } from '../pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './icon_button.module.css';

/** A round button with an icon alone, for touch and remote. */
export const IconButton = ({
  glyph,
  label,
  onPress,
  filled = false,
  active,
  autofocus = false,
}: {
  glyph: Glyph;
  /** The accessible name. */
  label: string;
  onPress: (() => void) | undefined;
  /** Adds a background, for use over a picture. */
  filled?: boolean;
  /** The state of a toggle button. */
  active?: boolean | undefined;
  autofocus?: boolean | undefined;
}) => (
  <PressableSurface
    shape="circular"
    cornerRadius={999}
    showRing={false}
    onTap={onPress}
    pressed={active}
    label={label}
    autofocus={autofocus}
  >
    {(focused) => (
      <span
        className={`${styles.button} ${filled ? styles.filled : ''}`}
        data-focused={focused || undefined}
        data-active={active || undefined}
      >
        <AppIcon glyph={glyph} size="1em" />
      </span>
    )}
  </PressableSurface>
);

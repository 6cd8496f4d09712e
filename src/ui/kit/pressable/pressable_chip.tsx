/*
 * Draws a rounded label with an optional icon, and leaves taps, focus and accessible state to
 * `PressableSurface`. The surface reports back whether it has focus, and that outranks `selected`
 * in `data-variant`: a selected chip looks focused while the remote is on it.
 */
import { useKit } from '../kit_services.ts';
import { tvScaled } from '../layout/tv_scale.ts';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './pressable_chip.module.css';
import { PressableSurface } from './pressable_surface.tsx';

/** A round chip: a filter, or a quick action. */
export function PressableChip({
  label,
  icon,
  onTap,
  selected = false,
}: {
  label: string;
  icon?: Glyph | undefined;
  onTap: () => void;
  /**
   * While false, the surface gets undefined instead, so a quick action carries no toggle state.
   */
  selected?: boolean;
}) {
  const { isTvDevice } = useKit().device;
  return (
    <PressableSurface
      onTap={onTap}
      cornerRadius={999}
      shape="button"
      showRing={false}
      pressed={selected || undefined}
    >
      {(focused) => (
        <span
          className={`${styles.chip} ${isTvDevice ? styles.tv : ''}`}
          data-variant={focused ? 'focused' : selected ? 'selected' : undefined}
        >
          {icon && <AppIcon glyph={icon} size={tvScaled(isTvDevice ? 22 : 18)} />}
          <span>{label}</span>
        </span>
      )}
    </PressableSurface>
  );
}

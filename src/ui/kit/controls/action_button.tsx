import { TvFocusable } from '../focus/tv_focusable.tsx';
import { useKit } from '../kit_services.ts';
import { Spinner } from '../motion/spinner.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './action_button.module.css';

/**
 * The standard button for touch, mouse and remote. It is as wide as its text, or fills its grid cell. Without
 * `onPress`, or while busy, it does nothing but can still be focused.
 */
export function ActionButton({
  label,
  icon,
  onPress,
  variant = 'secondary',
  busy = false,
  autofocus,
}: {
  label: string;
  icon?: Glyph | undefined;
  onPress?: (() => void) | undefined;
  variant?: 'primary' | 'secondary' | 'destructive' | 'text';
  /** The button's action is still running. */
  busy?: boolean;
  autofocus?: boolean | undefined;
}) {
  const { isTvDevice } = useKit().device;
  const act = busy ? undefined : onPress;
  const shown = {
    className: styles.button,
    'data-variant': variant,
    'data-disabled': !act || undefined,
    'data-busy': busy || undefined,
    children: (
      <>
        {busy ? <Spinner size={20} /> : icon && <AppIcon glyph={icon} size="1.25em" />}
        <span>{label}</span>
      </>
    ),
  };
  if (isTvDevice)
    return (
      <TvFocusable variant="button" onActivate={act} autofocus={autofocus}>
        {(focused) => <div data-focused={focused || undefined} {...shown} />}
      </TvFocusable>
    );
  return <button type="button" disabled={!act} aria-busy={busy || undefined} onClick={act} {...shown} />;
}

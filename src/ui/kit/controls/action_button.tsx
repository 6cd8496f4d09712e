import type { FocusNode } from '../focus/focus_node.ts';
import { TvFocusable } from '../focus/tv_focusable.tsx';
import { useKit } from '../kit_services.ts';
import { Spinner } from '../motion/spinner.tsx';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './action_button.module.css';

/**
 * The button of pages and sheets, for touch, mouse and remote. As wide as its text, or as its place in a grid. Without
 * `onPress`, or while busy, it does nothing; a remote can still go to it.
 */
export function ActionButton({
  label,
  icon,
  onPress,
  look = 'secondary',
  busy = false,
  autofocus,
  focusNode,
}: {
  label: string;
  icon?: Glyph | undefined;
  onPress?: (() => void) | undefined;
  look?: 'primary' | 'secondary' | 'destructive' | 'text';
  /** Something runs that this button began. */
  busy?: boolean;
  autofocus?: boolean | undefined;
  focusNode?: FocusNode | undefined;
}) {
  const { isTvDevice } = useKit().device;
  const act = busy ? undefined : onPress;
  const shown = {
    className: styles.button,
    'data-look': look,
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
      <TvFocusable look="button" onActivate={act} autofocus={autofocus} focusNode={focusNode}>
        {(focused) => <div data-focused={focused || undefined} {...shown} />}
      </TvFocusable>
    );
  return <button type="button" disabled={!act} aria-busy={busy || undefined} onClick={act} {...shown} />;
}

/*
 * Ties three effects to one focus node: the content grows, it scrolls into view, and the press
 * becomes available. A click and the OK key both end in `onActivate`. The content is a function of
 * the focus state, so it can restyle itself as well as grow.
 */
import type { ReactNode } from 'react';
import { ensureVisible } from '../focus/ensure_visible.ts';
import { useFocusNode, useHasFocus } from '../focus/focus_node.ts';
import { useOkPress } from '../focus/ok_press.ts';
import { PressTarget } from '../focus/press_target.tsx';
import { isOkKey } from '../focus/remote_keys.ts';
import { useAnimationsDisabled } from '../motion/reduced_motion.ts';

/** Makes any control focusable and pressable by remote. It grows while focused. */
export function FocusScaleButton({
  onActivate,
  children,
  autofocus = false,
  alignEnd = false,
  label,
}: {
  onActivate: () => void;
  children: (focused: boolean) => ReactNode;
  autofocus?: boolean;
  /** Scrolled to the end of the view instead of its middle. */
  alignEnd?: boolean;
  label?: string;
}) {
  const node = useFocusNode();
  const focused = useHasFocus(node);
  const isStill = useAnimationsDisabled();
  // With animations disabled the scale stays at 1, so the focus then shows only through what
  // `children` draws for `focused`.
  const scale = focused && !isStill ? 1.06 : 1;
  const press = useOkPress({ isOk: isOkKey, onPress: onActivate, longPressAt: 'repeat' });
  return (
    <PressTarget
      node={node}
      press={press}
      onClick={onActivate}
      onFocusChange={(isFocused) => {
        // Only the arrival of the focus scrolls; its departure leaves the view where it is.
        if (isFocused && node.element)
          ensureVisible(node.element, { alignment: alignEnd ? 1 : 0.5, durationMs: 200 });
      }}
      autofocus={autofocus}
      scrollsItself
      label={label}
    >
      <div style={{ scale, transition: 'scale 160ms var(--ease-out-cubic)' }}>{children(focused)}</div>
    </PressTarget>
  );
}

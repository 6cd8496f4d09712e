import type { KeyboardEvent, ReactNode } from 'react';
import { type FocusNode, useFocusNode, useHasFocus } from './focus_node.ts';
import { TvZoomFrame } from './frames.tsx';
import { useOkPress } from './ok_press.ts';
import { PressTarget } from './press_target.tsx';
import { isOkKey, isPlayKey } from './remote_keys.ts';

const LONG_PRESS_MS = 500;

export interface TvFocusableProps {
  /** Draws the tile; in all styles but `card` it shows the focus itself. */
  children: ReactNode | ((focused: boolean) => ReactNode);
  onActivate?: (() => void) | undefined;
  /** OK held for half a second. */
  onLongPress?: (() => void) | undefined;
  /** The play key; without it that key activates. */
  onPlay?: (() => void) | undefined;
  onFocusChange?: ((focused: boolean) => void) | undefined;
  /** `card`: a ring around a picture that grows. */
  look?: 'plain' | 'row' | 'button' | 'card';
  cornerRadius?: number;
  focusNode?: FocusNode | undefined;
  autofocus?: boolean | undefined;
  /** Read out when the content does not say it. */
  label?: string | undefined;
}

/** A tile of the television screens that are laid out in scaled units. Without an action it still takes the focus. */
export function TvFocusable({
  children,
  onActivate,
  onLongPress,
  onPlay = onActivate,
  onFocusChange,
  look = 'plain',
  cornerRadius = 0,
  focusNode,
  autofocus = false,
  label,
}: TvFocusableProps) {
  const node = useFocusNode(focusNode);
  const focused = useHasFocus(node);
  const press = useOkPress({
    isOk: isOkKey,
    onPress: () => onActivate?.(),
    onLongPress,
    longPressAt: LONG_PRESS_MS,
  });
  const handlePlay = ({ key, repeat }: KeyboardEvent) => {
    if (!isPlayKey(key)) return false;
    if (!repeat) onPlay?.();
    return true;
  };
  const content = typeof children === 'function' ? children(focused) : children;
  return (
    <PressTarget
      node={node}
      press={press}
      onKey={handlePlay}
      onClick={onActivate}
      onFocusChange={(isFocused) => onFocusChange?.(isFocused)}
      autofocus={autofocus}
      label={label}
    >
      {look === 'card' ? (
        <TvZoomFrame selected={focused} cornerRadius={cornerRadius}>
          {content}
        </TvZoomFrame>
      ) : (
        content
      )}
    </PressTarget>
  );
}

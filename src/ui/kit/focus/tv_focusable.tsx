import type { KeyboardEvent, ReactNode } from 'react';
import { type FocusNode, useFocusNode, useHasFocus } from './focus_node.ts';
import { TvFocusFrame } from './frames.tsx';
import { useOkPress } from './ok_press.ts';
import { PressTarget } from './press_target.tsx';
import { isOkKey, isPlayKey } from './remote_keys.ts';

const LONG_PRESS_MS = 500;

export interface TvFocusableProps {
  /** The content. It draws its own focus state in every variant except `card`. */
  children: ReactNode | ((focused: boolean) => ReactNode);
  onActivate?: (() => void) | undefined;
  /** OK held for half a second. */
  onLongPress?: (() => void) | undefined;
  /** Handles the play key, which otherwise activates the tile. */
  onPlay?: (() => void) | undefined;
  onFocusChange?: ((focused: boolean) => void) | undefined;
  /** `card` draws the ring around the content. */
  variant?: 'plain' | 'row' | 'button' | 'card';
  focusNode?: FocusNode | undefined;
  autofocus?: boolean | undefined;
  /** The accessible name, if the content has none. */
  label?: string | undefined;
  /** The state of a tile that can be picked. */
  pressed?: boolean | undefined;
}

/**
 * A tile of the television screens that are laid out in scaled units. Without an
 * action it still takes the focus.
 */
export function TvFocusable({
  children,
  onActivate,
  onLongPress,
  onPlay = onActivate,
  onFocusChange,
  variant = 'plain',
  focusNode,
  autofocus = false,
  label,
  pressed,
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
      pressed={pressed}
    >
      {variant === 'card' ? <TvFocusFrame>{content}</TvFocusFrame> : content}
    </PressTarget>
  );
}

import { type ReactNode, useRef } from 'react';
import { useKit } from '../kit_services.ts';
import { tvScaled } from '../layout/tv_scale.ts';
import { ensureVisible } from './ensure_visible.ts';
import type { KeyHandler } from './focus_area.tsx';
import { type FocusNode, useFocusNode, useHasFocus } from './focus_node.ts';
import { type ShapeVariant, showsFocusRing } from './focus_presets.ts';
import { useFocusServices } from './focus_services.ts';
import { focusFrameClass } from './frames.tsx';
import { useOkPress } from './ok_press.ts';
import { PressTarget } from './press_target.tsx';
import { isTvActivateKey } from './remote_keys.ts';
import styles from './tv_focus_card.module.css';

export interface TvFocusCardProps {
  /** A function is called again whenever the focus changes. */
  children: ReactNode | ((focused: boolean) => ReactNode);
  onSelect?: (() => void) | undefined;
  /** Each press counts, however quickly it follows. Otherwise the second of a double press is dropped. */
  isRepeatable?: boolean | undefined;
  /** Called when OK is held. With it, a short press acts on key up. */
  onLongPress?: (() => void) | undefined;
  onFocusChange?: ((focused: boolean) => void) | undefined;
  /** Sees every key first. */
  onKey?: KeyHandler | undefined;
  shape?: ShapeVariant | undefined;
  /** Of cards without a ring. All others have the same corners. */
  cornerRadius?: number | undefined;
  showRing?: boolean | undefined;
  autofocus?: boolean | undefined;
  focusNode?: FocusNode | undefined;
  /** Its position after scrolling into view: 0 is the leading edge, 1 the trailing edge. */
  scrollAlignment?: number | undefined;
  /** The accessible name, if the content has none. */
  label?: string | undefined;
  /** The state of a toggle or option. */
  pressed?: boolean | undefined;
}

/** The focusable card of television screens. On other devices it only renders its content. */
export function TvFocusCard(props: TvFocusCardProps) {
  const { isTvDevice } = useKit().device;
  if (isTvDevice) return <CardOnTv {...props} />;
  return typeof props.children === 'function' ? props.children(false) : props.children;
}

function CardOnTv({
  children,
  onSelect,
  isRepeatable = false,
  onLongPress,
  onFocusChange,
  onKey,
  shape = 'poster',
  cornerRadius = 16,
  showRing,
  autofocus = false,
  focusNode,
  scrollAlignment = 0.3,
  label,
  pressed,
}: TvFocusCardProps) {
  const { pressGuard } = useFocusServices();
  const node = useFocusNode(focusNode);
  const isFirstFocus = useRef(true);
  const select = () => (isRepeatable || pressGuard.accept()) && onSelect?.();
  const press = useOkPress({
    isOk: isTvActivateKey,
    onPress: select,
    onLongPress,
    longPressAt: 'repeat',
  });

  const isDrawnForFocus = typeof children === 'function';
  const hasRing = showsFocusRing(shape, { requested: showRing, isDrawnForFocus });

  const handleFocusChange = (focused: boolean) => {
    if (focused && node.element) {
      // A page opens at its top, unless its first card lies further down.
      const alignment = autofocus && isFirstFocus.current ? 'nearest' : scrollAlignment;
      isFirstFocus.current = false;
      ensureVisible(node.element, { alignment, durationMs: 250 });
    }
    onFocusChange?.(focused);
  };
  return (
    <PressTarget
      node={node}
      press={press}
      onKey={onKey}
      onClick={select}
      onFocusChange={handleFocusChange}
      autofocus={autofocus}
      scrollsItself
      label={label}
      pressed={pressed}
    >
      <div
        className={
          hasRing
            ? focusFrameClass({ isRound: shape === 'circular', isPicture: shape !== 'list' })
            : styles.face
        }
        style={hasRing ? undefined : { borderRadius: tvScaled(cornerRadius) }}
      >
        {isDrawnForFocus ? <Drawn node={node} draw={children} /> : children}
      </div>
    </PressTarget>
  );
}

/** Only this component re-renders when the focus changes. */
const Drawn = ({ node, draw }: { node: FocusNode; draw: (focused: boolean) => ReactNode }) =>
  draw(useHasFocus(node));

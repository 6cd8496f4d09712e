/*
 * Wraps a `TextField` in a focusable frame, so that arrows stop at the frame without entering the
 * text. Activating the frame calls `focusAndOpenKeyboard`, which moves the focus to the inner
 * field and, on a television, opens the keyboard. While the keyboard is closed, Up and Down come
 * back through `onUpOrDown`, and the owner decides in `onLeave` where Down leads.
 */
import type { ReactNode } from 'react';
import { MdMic } from 'react-icons/md';
import { type FocusNode, useFocusNode } from '../focus/focus_node.ts';
import { TvFocusFrame } from '../focus/frames.tsx';
import { TvFocusable } from '../focus/tv_focusable.tsx';
import { tvScaled } from '../layout/tv_scale.ts';
import { AppIcon } from '../theme/app_icon.tsx';
import { tvTextStyle } from '../theme/tv_text_style.ts';
import { focusAndOpenKeyboard, TextField } from './text_field.tsx';
import styles from './tv_text_input.module.css';

/**
 * Chooses only the leading icon. The submit key is `search` in both modes.
 */
export type TvTextInputMode = 'search' | 'mic';

/**
 * The text field of television screens. The remote focuses its frame, OK enters the field and Down leaves it.
 * Sizes follow the scale factor.
 */
export function TvTextInput({
  value,
  onChange,
  onSubmit,
  onLeave,
  fieldNode,
  hint,
  height,
  fontSize,
  fontWeight = 500,
  mode,
  highlighted = false,
  trailing,
}: {
  value: string;
  onChange: (text: string) => void;
  onSubmit?: ((text: string) => void) | undefined;
  /** Called with 1 when the focus should move below the field. */
  onLeave: (step: number) => void;
  /**
   * Lets the owner focus the inner field directly. It is not the node of the frame.
   */
  fieldNode?: FocusNode | undefined;
  hint: string;
  height: number;
  /**
   * Given before scaling, like `height`. The search icon is 4 larger, so a size of 20 gives an
   * icon of 24, which is then scaled.
   */
  fontSize: number;
  fontWeight?: number;
  mode: TvTextInputMode;
  highlighted?: boolean;
  trailing?: ReactNode;
}) {
  const field = useFocusNode(fieldNode);
  return (
    <TvFocusable label={hint} onActivate={() => focusAndOpenKeyboard(field)}>
      <TvFocusFrame>
        <div
          className={`${styles.box} ${highlighted ? styles.highlighted : ''}`}
          style={{ height: tvScaled(height) }}
        >
          {mode === 'search' ? (
            <AppIcon glyph="search" size={tvScaled(fontSize + 4)} colour="var(--secondary-text-colour)" />
          ) : (
            <span className={styles.mic} style={{ width: tvScaled(44), height: tvScaled(44) }}>
              <MdMic />
            </span>
          )}
          <TextField
            node={field}
            value={value}
            onChange={onChange}
            onSubmit={onSubmit}
            submitAction="search"
            isReachable={false}
            onUpOrDown={(step) => {
              // Up is reported as handled too, although it does nothing. Otherwise it would travel
              // on and could move the focus out of the field.
              if (step > 0) onLeave(step);
              return true;
            }}
            label={hint}
            placeholder={hint}
            className={styles.field}
            style={tvTextStyle({ size: fontSize, weight: fontWeight })}
          />
          {trailing}
        </div>
      </TvFocusFrame>
    </TvFocusable>
  );
}

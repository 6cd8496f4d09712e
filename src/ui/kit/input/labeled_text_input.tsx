import type { ReactNode } from 'react';
import { type FocusNode, useFocusNode, useHasFocus } from '../focus/focus_node.ts';
import { tvScaled } from '../layout/tv_scale.ts';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import type { KeyboardType } from './keyboard_layouts.ts';
import styles from './labeled_text_input.module.css';
import type { SubmitAction } from './on_screen_keyboard.tsx';
import { TextField } from './text_field.tsx';

/** A field of a television form. Up and Down move the focus out of it. */
export function LabeledTextInput({
  value,
  onChange,
  onSubmitted,
  focusNode,
  label,
  leadingIcon,
  obscured,
  keyboardType,
  keyboardAction,
  trailing,
  autofocus,
}: {
  value: string;
  onChange: (text: string) => void;
  onSubmitted?: ((text: string) => void) | undefined;
  focusNode?: FocusNode | undefined;
  /** Shown as the placeholder, and above the text once there is some. */
  label: string;
  leadingIcon: Glyph;
  obscured?: boolean | undefined;
  keyboardType?: KeyboardType | undefined;
  keyboardAction: SubmitAction;
  /** Shown at the end of the field. An arrow at the end of the text moves the focus to it. */
  trailing?: ReactNode;
  autofocus?: boolean | undefined;
}) {
  const node = useFocusNode(focusNode);
  const focused = useHasFocus(node);
  return (
    <div
      className={styles.box}
      data-focused={focused || undefined}
      data-raised={focused || value !== '' || undefined}
    >
      <AppIcon glyph={leadingIcon} size={tvScaled(18)} />
      <div className={styles.text}>
        <span aria-hidden>{label}</span>
        <TextField
          node={node}
          value={value}
          onChange={onChange}
          label={label}
          obscured={obscured}
          autofocus={autofocus}
          onSubmit={onSubmitted}
          type={keyboardType}
          submitAction={keyboardAction}
        />
      </div>
      {trailing}
    </div>
  );
}

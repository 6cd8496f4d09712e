/*
 * Asks for a line of text and resolves with it once it is confirmed. The typed text lives in the
 * dialog's state, and both the keyboard's action key and the confirm button work on that state.
 * Whether the text is required decides what the action key does and whether the text is trimmed.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useFocusNode } from '../focus/focus_node.ts';
import { LabeledTextInput } from '../input/labeled_text_input.tsx';
import { useRoute } from '../navigation/route_context.ts';
import type { ScreenContext } from '../screen_context.ts';
import { presentTvDialog } from './tv_dialog_frame.tsx';
import styles from './tv_dialogs.module.css';
import { TvPillButton } from './tv_rows.tsx';

interface TextQuestion {
  title: string;
  /** The field's label. */
  label: string;
  initialText: string;
  /**
   * Counted in code points, so an emoji stored as a surrogate pair is not cut in half. It applies
   * to typed changes; the initial text is taken as it is.
   */
  maxLength: number;
  confirmLabel: string;
  /** The text is trimmed and cannot be confirmed while it is empty. The keyboard's action key confirms it. */
  isRequired?: boolean;
}

/** Resolves with the typed text, or undefined if dismissed. */
export const showTvTextInputDialog = (screen: ScreenContext, question: TextQuestion) =>
  presentTvDialog<string>(screen, { width: 600, content: <TextInputDialog {...question} /> });

function TextInputDialog({ title, label, initialText, maxLength, confirmLabel, isRequired }: TextQuestion) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const [text, setText] = useState(initialText);
  // When the text is optional, the keyboard's action key only moves the focus to the confirm
  // button, which needs a press of its own.
  const confirm = useFocusNode();
  // An optional text is returned untouched and may be empty, which differs from the undefined of a
  // dismissal. A required "  Anna " closes with "Anna", while spaces alone leave the dialog open.
  const submit = () => {
    if (!isRequired) close(text);
    else if (text.trim()) close(text.trim());
  };
  return (
    <>
      <h2>{title}</h2>
      <div className={styles.field}>
        <LabeledTextInput
          value={text}
          onChange={(typed) => setText([...typed].slice(0, maxLength).join(''))}
          onSubmitted={isRequired ? submit : () => confirm.requestFocus()}
          label={label}
          leadingIcon="edit"
          keyboardAction="done"
          autofocus
        />
      </div>
      <div className={styles.buttons} data-focus-row="last">
        <TvPillButton label={t('common.cancel')} onActivate={() => close()} />
        <TvPillButton label={confirmLabel} focusNode={confirm} onActivate={submit} />
      </div>
    </>
  );
}

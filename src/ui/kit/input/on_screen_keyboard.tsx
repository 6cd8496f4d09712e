/*
 * Draws the on-screen keyboard as rows of buttons and reports each click as a row and column. It
 * holds no state: the rows, the highlighted place and the letter case come in from the text field,
 * which also works out what a press means. Faces come from the key's own text or from the two
 * tables of symbols. The text field also runs typed letters through `upperCase`, so what it writes
 * matches what the key shows.
 */
import type { ReactNode } from 'react';
import {
  MdArrowForward,
  MdBackspace,
  MdCheck,
  MdChevronLeft,
  MdChevronRight,
  MdSearch,
  MdSpaceBar,
} from 'react-icons/md';
import type { KeyAction, KeyboardKey, KeyPlace } from './keyboard_layouts.ts';
import styles from './on_screen_keyboard.module.css';

/** The action of the keyboard's submit key. */
export type SubmitAction = 'search' | 'next' | 'done';

/**
 * Apart from `FACES` because this face depends on the field and not just on the key. Both tables
 * are complete by type, so a new action without a face fails the type check.
 */
const SUBMIT: Record<SubmitAction, ReactNode> = {
  search: <MdSearch />,
  next: <MdArrowForward />,
  done: <MdCheck />,
};
const FACES: Record<Exclude<KeyAction, 'submit'>, ReactNode> = {
  shift: '⇧',
  symbols: '#+=',
  letters: 'abc',
  accents: 'é',
  alphabet: 'ع/a',
  space: <MdSpaceBar />,
  caretLeft: <MdChevronLeft />,
  caretRight: <MdChevronRight />,
  backspace: <MdBackspace />,
};

/** Only draws the keys. The text field keeps the focus and decides which key is highlighted. */
export const OnScreenKeyboard = ({
  rows,
  marked,
  isUpperCase,
  submitAction,
  onPress,
}: {
  rows: readonly (readonly KeyboardKey[])[];
  /**
   * Must lie within `rows`, otherwise no key is highlighted.
   */
  marked: KeyPlace;
  isUpperCase: boolean;
  submitAction: SubmitAction;
  /**
   * Receives the place, not the key, so that a click and a remote's OK go through the same lookup
   * in the text field.
   */
  onPress: (place: KeyPlace) => void;
}) => (
  <div className={styles.keyboard} dir="ltr" data-keyboard="">
    {rows.map((keys, row) => (
      <div key={row} className={styles.row}>
        {keys.map((key, column) => (
          <button
            key={column}
            type="button"
            tabIndex={-1}
            style={{ '--width': key.width }}
            data-marked={(row === marked.row && column === marked.column) || undefined}
            data-kind={'text' in key ? undefined : key.action}
            data-on={('action' in key && key.action === 'shift' && isUpperCase) || undefined}
            // The text field keeps the focus.
            onPointerDown={(event) => event.preventDefault()}
            onClick={(event) => {
              // React passes events from a portal on to the ancestors in the component tree.
              // Without this, a click on a key would also reach click handlers around the text
              // field.
              event.stopPropagation();
              onPress({ row, column });
            }}
          >
            {'text' in key
              ? isUpperCase
                ? upperCase(key.text)
                : key.text
              : key.action === 'submit'
                ? SUBMIT[submitAction]
                : FACES[key.action]}
          </button>
        ))}
      </div>
    ))}
  </div>
);

/** Only changes single letters, so "http://" stays as it is. */
export const upperCase = (text: string) =>
  [...text].length === 1 && text !== 'ß' ? text.toUpperCase() : text;

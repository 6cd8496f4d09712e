/*
 * Lets one input be edited by remote, physical keyboard and on-screen keyboard. The input keeps
 * the focus throughout, so `handleKey` sees the keys first. While the on-screen keyboard is open,
 * it hands arrows and OK to `Keyboard` through the `pressKey` ref, which `Keyboard` refills after
 * each render. Pressed keys edit the input element and dispatch an `input` event, so their text
 * reaches `onChange` the same way as physical typing. Code outside the field opens the keyboard
 * with `focusAndOpenKeyboard`, which sends an event to the element.
 */
import { type CSSProperties, type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { useTranslation } from 'react-i18next';
import { movesCaret } from '../focus/caret.ts';
import { moveFocus } from '../focus/directional_focus.ts';
import type { FocusNode } from '../focus/focus_node.ts';
import { consume, directionOf, isBackKey, isOkKey } from '../focus/remote_keys.ts';
import { useKit } from '../kit_services.ts';
import {
  type KeyboardPage,
  type KeyboardType,
  type KeyPlace,
  keyboardRows,
  nextKey,
} from './keyboard_layouts.ts';
import { OnScreenKeyboard, type SubmitAction, upperCase } from './on_screen_keyboard.tsx';
import { useRoomAbove } from './room_above.ts';

/**
 * Sent to the input element, because a caller of `focusAndOpenKeyboard` has the node but no access
 * to the field's state.
 */
const OPEN_KEYBOARD = 'openkeyboard';

/** Puts the caret into the field and brings up the keyboard for it. */
export function focusAndOpenKeyboard(node: FocusNode) {
  if (!node.hasFocus) node.requestFocus();
  const textBefore = textOf(node);
  const open = () => {
    // Whoever types on a physical keyboard meanwhile does not need this one.
    const hasTyped = textBefore !== undefined && textOf(node) !== textBefore;
    // The focus may have moved on during the wait, so it is checked again here.
    if (node.hasFocus && !hasTyped) node.element?.dispatchEvent(new Event(OPEN_KEYBOARD));
  };
  // Callbacks of a frame run before it is drawn, a task that they start runs after it.
  requestAnimationFrame(() => setTimeout(open));
}

/**
 * Undefined while the node has no element. `focusAndOpenKeyboard` then can't compare texts and
 * assumes that nothing was typed.
 */
const textOf = ({ element }: FocusNode) => (element as HTMLInputElement | null)?.value;

export interface TextFieldProps {
  node: FocusNode;
  value: string;
  onChange: (text: string) => void;
  /** Without it, `next` moves the focus down. */
  onSubmit?: ((text: string) => void) | undefined;
  /**
   * Selects the on-screen layout and the `inputMode`. Any type but `text` also forces
   * left-to-right once there is a value.
   */
  type?: KeyboardType | undefined;
  submitAction?: SubmitAction | undefined;
  obscured?: boolean | undefined;
  /** Whether arrows can focus the field. Otherwise only its node can. */
  isReachable?: boolean;
  /** Called for Up and Down while the keyboard is closed. Returns true if it handled the key. */
  onUpOrDown?: (step: number) => boolean;
  label: string;
  placeholder?: string | undefined;
  autofocus?: boolean | undefined;
  className?: string | undefined;
  style?: CSSProperties | undefined;
}

/**
 * A single-line field for remote and keyboard. On a television OK opens an on-screen keyboard and Back closes
 * it. Typing on a physical keyboard hides it, and Enter then submits.
 */
export function TextField({
  node,
  value,
  onChange,
  onSubmit,
  type = 'text',
  submitAction = 'done',
  obscured = false,
  isReachable = true,
  onUpOrDown,
  label,
  placeholder,
  autofocus,
  className,
  style,
}: TextFieldProps) {
  const { isTvDevice } = useKit().device;
  const [isOpen, setIsOpen] = useState(false);
  // True once a physical key has edited the text during this focus. OK then submits instead of
  // opening the keyboard. It is a ref because nothing drawn depends on it.
  const hasTyped = useRef(false);
  // Set by `Keyboard` and called only while `isOpen`, so a function left over from an earlier
  // opening is not used.
  const pressKey = useRef<(event: KeyboardEvent) => void>(null);

  // Only a television listens, so elsewhere `focusAndOpenKeyboard` just focuses the field.
  useLayoutEffect(() => {
    const { element } = node;
    if (!isTvDevice || !element) return;
    const open = () => setIsOpen(true);
    element.addEventListener(OPEN_KEYBOARD, open);
    return () => element.removeEventListener(OPEN_KEYBOARD, open);
  }, [node, isTvDevice]);

  const submit = () => {
    setIsOpen(false);
    // Reads the element because `value` is only as recent as the last render. Without `onSubmit`,
    // `search` and `done` do no more than close the keyboard.
    if (onSubmit) onSubmit((node.element as HTMLInputElement).value);
    else if (submitAction === 'next') moveFocus('down', document.body);
  };
  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    const { key, repeat, nativeEvent } = event;
    // During composition the keys belong to the input method, so even Enter and the arrows must
    // neither submit nor move the focus.
    if (nativeEvent.isComposing) return event.stopPropagation();
    const direction = directionOf(key);
    // Comes before the checks below, or OK would submit or reopen instead of pressing the
    // highlighted key, and arrows would leave the field.
    if (isOpen) {
      if (direction || isOkKey(key)) {
        pressKey.current?.(event);
        return consume(event);
      }
      if (isBackKey(key)) {
        setIsOpen(false);
        return consume(event);
      }
    }
    if (isOkKey(key)) {
      // A held OK acts once, but its repeats are still consumed so that they don't reach handlers
      // further up.
      if (!repeat) isTvDevice && !hasTyped.current ? setIsOpen(true) : submit();
      return consume(event);
    }
    if (direction === 'up' || direction === 'down') {
      if (onUpOrDown?.(direction === 'down' ? 1 : -1)) return consume(event);
      // The key moves the focus to another field, so it must not move the caret.
      return event.preventDefault();
    }
    // The browser's default is kept, so the arrow moves the caret. Stopping the event keeps
    // handlers above from moving the focus as well.
    if (movesCaret(nativeEvent)) return event.stopPropagation();
    // Keys that type have a `key` of one character, while others have names such as "Tab" or "F5".
    // Those pass through untouched.
    const isTyping = [...key].length === 1 || key === 'Backspace' || key === 'Delete';
    if (!isTyping) return;
    hasTyped.current = true;
    setIsOpen(false);
    event.stopPropagation();
  };

  return (
    <>
      <input
        ref={node.attach}
        type={obscured ? 'password' : 'text'}
        dir={value && type !== 'text' ? 'ltr' : undefined}
        inputMode={({ text: 'text', address: 'url', email: 'email', number: 'numeric' } as const)[type]}
        enterKeyHint={submitAction}
        autoCapitalize="none"
        autoComplete="off"
        autoCorrect="off"
        spellCheck={false}
        tabIndex={isReachable ? 0 : -1}
        aria-label={label}
        data-autofocus={autofocus || undefined}
        value={value}
        placeholder={placeholder}
        className={className}
        style={style}
        onChange={(event) => onChange(event.target.value)}
        onKeyDown={handleKey}
        onBlur={() => {
          // On the next visit OK opens the on-screen keyboard again.
          hasTyped.current = false;
          setIsOpen(false);
        }}
      />
      {isOpen && (
        <Keyboard node={node} type={type} submitAction={submitAction} submit={submit} pressKey={pressKey} />
      )}
    </>
  );
}

/** The on-screen keyboard and its state while open. */
function Keyboard({
  node,
  type,
  submitAction,
  submit,
  pressKey,
}: {
  node: FocusNode;
  type: KeyboardType;
  submitAction: SubmitAction;
  submit: () => void;
  pressKey: { current: ((event: KeyboardEvent) => void) | null };
}) {
  const { i18n } = useTranslation();
  const { language } = i18n;
  // Closing unmounts this component, so page, alphabet, case and highlight start over at each
  // opening.
  const [page, setPage] = useState<KeyboardPage>('letters');
  // Addresses and emails start with Latin letters even for an Arabic viewer, who can switch with
  // the `alphabet` key.
  const [isArabic, setIsArabic] = useState(language === 'ar' && type === 'text');
  const [isUpperCase, setIsUpperCase] = useState(false);
  // Row 0 holds the digits on the letters page, so row 1 starts at the first letter, "q" in
  // English. The number layout starts at "1".
  const [marked, setMarked] = useState<KeyPlace>({ row: type === 'number' ? 0 : 1, column: 0 });
  const rows = keyboardRows({ language, type, page, isArabic });
  useRoomAbove(node);

  const press = ({ row, column }: KeyPlace) => {
    const key = rows[row]![column]!;
    const input = node.element as HTMLInputElement;
    // Needed for clicks, so that the remote continues from the key that was clicked.
    setMarked({ row, column });
    if ('text' in key) {
      write(input, isUpperCase ? upperCase(key.text) : key.text);
      // Shift lasts for one text key. Space and backspace leave it on.
      setIsUpperCase(false);
      return;
    }
    switch (key.action) {
      case 'shift':
        return setIsUpperCase(!isUpperCase);
      case 'letters':
      case 'symbols':
      case 'accents':
        return setPage(key.action);
      case 'alphabet':
        // Without this, switching the alphabet from the symbols or accents page would show no new
        // letters.
        setPage('letters');
        return setIsArabic(!isArabic);
      case 'space':
        return write(input, ' ');
      case 'backspace':
        return erase(input);
      case 'submit':
        return submit();
      default:
        return moveCaret(input, key.action === 'caretRight' ? 1 : -1);
    }
  };
  // Has no dependency list on purpose: `pressKey` must see the current rows, highlight and case,
  // or a second key press would act on old state.
  useLayoutEffect(() => {
    pressKey.current = ({ key, repeat }) => {
      const direction = directionOf(key);
      const held = rows[marked.row]![marked.column]!;
      if (direction) setMarked(nextKey(rows, marked, direction));
      // Holding OK types a letter once but repeats backspace.
      else if (!repeat || ('action' in held && held.action === 'backspace')) press(marked);
    };
  });
  // The keyboard's pages have rows of different lengths.
  const row = Math.min(marked.row, rows.length - 1);
  const shown = { row, column: Math.min(marked.column, rows[row]!.length - 1) };
  // Placed directly in the body, where `useRoomAbove` looks for it and where the shift of the page
  // does not move it along.
  return createPortal(
    <OnScreenKeyboard
      rows={rows}
      isUpperCase={isUpperCase}
      submitAction={submitAction}
      marked={shown}
      onPress={press}
    />,
    document.body,
  );
}

/**
 * Replaces the selection, or inserts at the caret, and leaves the caret behind the new text.
 * `setRangeText` fires no event itself, so without the dispatched one React would not call
 * `onChange`.
 */
function write(input: HTMLInputElement, text: string) {
  const { selectionStart, selectionEnd, value } = input;
  input.setRangeText(text, selectionStart ?? value.length, selectionEnd ?? value.length, 'end');
  input.dispatchEvent(new Event('input', { bubbles: true }));
}

function erase(input: HTMLInputElement) {
  const { selectionStart, selectionEnd, value } = input;
  const end = selectionEnd ?? value.length;
  // Characters such as emoji take two UTF-16 code units.
  const before = [...value.slice(0, end)].at(-1) ?? '';
  // A selection is erased as a whole, otherwise one character goes. With the caret at 4 in "ab😀",
  // `before` has length 2, so the range is 2 to 4 and "ab" remains. At the start of the text the
  // range is empty and nothing is removed.
  const start = selectionStart !== end ? (selectionStart ?? end) : end - before.length;
  input.setSelectionRange(start, end);
  write(input, '');
}

/**
 * Steps by what the eye sees: with the caret at 2 of 5, the right key leads to 3 in left-to-right
 * text but to 1 in right-to-left text. The result is held between 0 and the length, and a
 * selection collapses.
 */
function moveCaret(input: HTMLInputElement, step: number) {
  const isBackwards = getComputedStyle(input).direction === 'rtl';
  const at = (input.selectionEnd ?? input.value.length) + (isBackwards ? -step : step);
  const held = Math.min(Math.max(at, 0), input.value.length);
  input.setSelectionRange(held, held);
}

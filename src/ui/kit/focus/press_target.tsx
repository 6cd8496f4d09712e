import type { KeyboardEvent, ReactNode } from 'react';
import { isTextField } from './caret.ts';
import type { FocusNode } from './focus_node.ts';
import type { useOkPress } from './ok_press.ts';
import styles from './press_target.module.css';
import { consume } from './remote_keys.ts';

/** The base element of all remote-controlled tiles, cards and buttons. Its content draws the focus state. */
export function PressTarget({
  node,
  press,
  onKey,
  onClick,
  onFocusChange,
  autofocus,
  scrollsItself = false,
  label,
  pressed,
  className = '',
  children,
}: {
  node: FocusNode;
  press: ReturnType<typeof useOkPress>;
  /** Runs before OK is handled. Returns true if it handled the key. */
  onKey?: ((event: KeyboardEvent<HTMLElement>) => boolean) | undefined;
  onClick?: (() => void) | undefined;
  onFocusChange: (focused: boolean) => void;
  autofocus: boolean;
  /** The element scrolls itself into view, so the page should not. */
  scrollsItself?: boolean;
  label?: string | undefined;
  /** The state of a toggle or option. */
  pressed?: boolean | undefined;
  className?: string | undefined;
  children: ReactNode;
}) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: cards hold what a <button> may not, other buttons included
    <div
      ref={node.attach}
      className={`${styles.target} ${className}`}
      role="button"
      tabIndex={0}
      data-press-target=""
      aria-label={label}
      aria-pressed={pressed}
      data-autofocus={autofocus || undefined}
      data-scrolls-itself={scrollsItself || undefined}
      onKeyDown={(event) => {
        if (onKey?.(event) || press.keyDown(event)) consume(event);
      }}
      onKeyUp={(event) => {
        if (press.keyUp(event)) consume(event);
      }}
      onClick={onClick}
      onContextMenu={(event) => {
        // The browser's own menu can paste.
        if (isTextField(event.target)) return;
        consume(event);
        press.hold();
      }}
      onFocus={() => onFocusChange(true)}
      onBlur={() => {
        press.release();
        onFocusChange(false);
      }}
    >
      {children}
    </div>
  );
}

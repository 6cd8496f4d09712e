import type { CSSProperties, KeyboardEvent, ReactNode } from 'react';
import { movesCaret } from './caret.ts';
import { moveToColumn } from './columns.ts';
import { moveFocus } from './directional_focus.ts';
import { rowAround } from './ensure_visible.ts';
import type { FocusNode } from './focus_node.ts';
import styles from './focus_scope.module.css';
import { consume, directionOf } from './remote_keys.ts';

/** Returns true if it handled the key, which stops the key from bubbling. */
export type KeyHandler = (event: KeyboardEvent<HTMLElement>) => boolean;

/** Receives the key presses and repeats that its children did not handle. */
export function TvKeyHandler({
  onKey,
  node,
  isColumn = false,
  className,
  style = className ? undefined : { display: 'contents' },
  children,
}: {
  onKey: KeyHandler;
  /** Reports whether a descendant has the focus. */
  node?: FocusNode | undefined;
  /** Left and Right lead to the columns beside it. */
  isColumn?: boolean;
  className?: string | undefined;
  style?: CSSProperties | undefined;
  children: ReactNode;
}) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the elements inside it are what a viewer deals with
    <div
      ref={node?.attach}
      className={className}
      style={style}
      data-focus-column={isColumn || undefined}
      onKeyDown={(event) => {
        if (onKey(event)) consume(event);
      }}
    >
      {children}
    </div>
  );
}

/** Arrow events that an inner area has already tried. For them, outer areas only look for another column. */
const tried = new WeakSet<Event>();

/**
 * A region with its own arrow navigation: an unhandled arrow focuses the nearest element in its direction.
 * `onKey` receives arrows without a target, and all other keys. An empty area holds the focus itself.
 */
export function FocusArea({
  onKey,
  children,
  ...box
}: Omit<Parameters<typeof TvKeyHandler>[0], 'onKey'> & { onKey?: KeyHandler }) {
  const handleKey: KeyHandler = (event) => {
    if (movesCaret(event)) {
      event.stopPropagation();
      return false;
    }
    const direction = directionOf(event.key);
    if (direction) {
      const area = event.currentTarget;
      if (!tried.has(event.nativeEvent) && moveFocus(direction, area)) return true;
      tried.add(event.nativeEvent);
      if (moveToColumn(direction, area)) return true;
      // The browser would scroll a page on that stops at its rows.
      const target = event.target as Element;
      if (rowAround(target) || target.closest('[data-cell]')) event.preventDefault();
    }
    return onKey?.(event) ?? false;
  };
  return (
    <TvKeyHandler onKey={handleKey} {...box}>
      {children}
      <i className={styles.rest} tabIndex={-1} data-focus-rest />
    </TvKeyHandler>
  );
}

import type { CSSProperties, KeyboardEvent, ReactNode } from 'react';
import { movesCaret } from './caret.ts';
import { moveFocus } from './directional_focus.ts';
import type { FocusNode } from './focus_node.ts';
import styles from './focus_scope.module.css';
import { consume, directionOf } from './remote_keys.ts';

/** Answers whether it handled the key: then nobody further out sees it. */
export type KeyHandler = (event: KeyboardEvent<HTMLElement>) => boolean;

/** Sees the keys (down and repeat) that nothing inside has handled. */
export function TvKeyHandler({
  onKey,
  node,
  className,
  style = className ? undefined : { display: 'contents' },
  children,
}: {
  onKey: KeyHandler;
  /** Tells whether anything inside has the focus. */
  node?: FocusNode | undefined;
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
      onKeyDown={(event) => {
        if (onKey(event)) consume(event);
      }}
    >
      {children}
    </div>
  );
}

/** Arrows that an area inside has tried already: what it found nothing for is not looked for further out. */
const tried = new WeakSet<Event>();

/**
 * A part of the screen that is walked by itself: arrows that nobody inside handled go to the nearest element in their
 * direction. `onKey` gets those that led nowhere, and all other keys. While it is empty it keeps the focus.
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
    if (direction && !tried.has(event.nativeEvent)) {
      tried.add(event.nativeEvent);
      if (moveFocus(direction, event.currentTarget)) return true;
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

/*
 * Wraps motion's Reorder so that the caller keeps ownership of the order and works with items,
 * while the group works with their keys. During a drag a temporary order overrides the caller's;
 * the drop clears it and reports the result if it differs.
 */
import { Reorder, useDragControls } from 'motion/react';
import { type ReactNode, useRef, useState } from 'react';
import { GrowingList } from '#kit/lists/growing_list.tsx';
import { mediumHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import styles from './cards.module.css';

/**
 * Rows that are dragged by their handle, or grabbed with Space and moved with the arrow keys. A drag reports
 * the new order once, at the drop, and each key at once.
 */
export function ReorderList<Item, Key extends string | number>({
  items,
  keyOf,
  onReorder,
  children,
}: {
  items: readonly Item[];
  /**
   * Keys must be unique, since items with equal keys collapse into one row.
   */
  keyOf: (item: Item) => Key;
  onReorder: (keys: Key[]) => void;
  children: (item: Item, handle: ReactNode) => ReactNode;
}) {
  // The order of the drag in progress, or null to follow the items.
  const [dragged, setDragged] = useState<Key[] | null>(null);
  // A ref, because onReorder has to see the change at once, without waiting for a render.
  const isDragging = useRef(false);
  const byKey = new Map(items.map((item) => [keyOf(item), item]));
  // A key whose item disappears during a drag is filtered out, so the lookup by key for each row
  // finds an item.
  const keys = dragged?.filter((key) => byKey.has(key)) ?? [...byKey.keys()];
  const drop = () => {
    isDragging.current = false;
    setDragged(null);
    // A row dropped back in its old place causes neither haptic nor report.
    if (keys.every((key, at) => key === keyOf(items[at]!))) return;
    mediumHaptic();
    onReorder(keys);
  };
  return (
    <Reorder.Group
      as="div"
      axis="y"
      values={keys}
      onReorder={(order) => (isDragging.current ? setDragged(order) : onReorder(order))}
      className={styles.list}
    >
      <GrowingList items={keys}>
        {(key) => (
          <DraggableRow
            key={key}
            value={key}
            onDrag={() => {
              isDragging.current = true;
            }}
            onDrop={drop}
          >
            {(handle) => children(byKey.get(key)!, handle)}
          </DraggableRow>
        )}
      </GrowingList>
    </Reorder.Group>
  );
}

/**
 * One row, which a pointer can drag by its handle only. The row's own drag listener is off and the
 * handle starts the drag through the controls, so the remaining surface stays free for taps and
 * scrolling. A caller that ignores the handle leaves just the keyboard.
 */
function DraggableRow({
  value,
  onDrag,
  onDrop,
  children,
}: {
  value: string | number;
  onDrag: () => void;
  onDrop: () => void;
  children: (handle: ReactNode) => ReactNode;
}) {
  const controls = useDragControls();
  return (
    <Reorder.Item
      as="div"
      value={value}
      dragListener={false}
      dragControls={controls}
      onDragStart={onDrag}
      onDragEnd={onDrop}
      className={styles.draggable}
      whileDrag={{ boxShadow: '0 6px 16px #0008' }}
    >
      {children(
        // The touch must not reach the pull-to-refresh around the list.
        <span
          className={styles.handle}
          data-drag-handle
          onPointerDown={(event) => controls.start(event)}
          onTouchStart={(event) => event.stopPropagation()}
        >
          <AppIcon glyph="dragHandle" size={20} />
        </span>,
      )}
    </Reorder.Item>
  );
}

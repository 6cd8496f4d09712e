/*
 * Moves the focus by numbers that `FocusOrder` leaves in the DOM, which the group reads afresh at
 * each arrow key. Children may therefore mount, leave or change their number without registering
 * anywhere.
 */
import type { ReactNode } from 'react';
import { TvKeyHandler } from '../focus/focus_area.tsx';
import { giveFocusInto } from '../focus/focusables.ts';
import { type Axis, stepAlong } from '../focus/remote_keys.ts';

/**
 * Arrows along the axis visit the children by `FocusOrder`, regardless of position. The
 * other arrows leave the group.
 */
export function OrderedFocusGroup({ axis = 'horizontal', children }: { axis?: Axis; children: ReactNode }) {
  return (
    <TvKeyHandler
      onKey={(event) => {
        const step = stepAlong(axis, event);
        if (!step) return false;
        // The numbers are compared as numbers, so 10 comes after 9. Equal ones keep their document
        // order.
        const items = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-focus-order]')].sort(
          (one, other) => Number(one.dataset.focusOrder) - Number(other.dataset.focusOrder),
        );
        const at = items.findIndex((item) => item.contains(document.activeElement));
        // Without the check, a focus outside the items (-1) plus a step of 1 would land on item 0.
        // Past either end the lookup gives undefined, and the key counts as unhandled.
        const next = at < 0 ? undefined : items[at + step];
        return !!next && giveFocusInto(next);
      }}
    >
      {children}
    </TvKeyHandler>
  );
}

/**
 * `display: contents` gives the wrapper no box, so the child takes part in the surrounding layout
 * directly.
 */
export const FocusOrder = ({ order, children }: { order: number; children: ReactNode }) => (
  <div data-focus-order={order} style={{ display: 'contents' }}>
    {children}
  </div>
);

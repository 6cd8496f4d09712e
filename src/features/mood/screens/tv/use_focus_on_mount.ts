import { useLayoutEffect, useState } from 'react';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { isFocusInNavigation } from '#kit/focus/focusables.ts';

/** The form and the results replace each other inside one page, so each has to take the focus itself. */
export function useFocusOnMount(row: FocusNode) {
  const [first] = useState(row);
  useLayoutEffect(() => {
    if (!isFocusInNavigation()) first.requestFocus();
  }, [first]);
}

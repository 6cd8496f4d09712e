import { useLayoutEffect, useState } from 'react';
import type { TvFocusSectionChain } from '#kit/focus/focus_sections.ts';
import { isFocusInNavigation } from '#kit/focus/focusables.ts';

/** The form and the results replace each other inside one page, so each has to take the focus itself. */
export function useFocusOnMount(chain: TvFocusSectionChain, section: number) {
  const [first] = useState(section);
  useLayoutEffect(() => {
    if (!isFocusInNavigation()) chain.restoreSectionFocus(first);
  }, [chain, first]);
}

import { useEffect, useState } from 'react';
import type { TvFocusSectionChain } from '#kit/focus/focus_sections.ts';

/** The form and the results replace each other inside one page, so each has to take the focus itself. */
export function useFocusOnMount(chain: TvFocusSectionChain, section: number) {
  const [first] = useState(section);
  useEffect(() => void chain.restoreSectionFocus(first), [chain, first]);
}

import type { Range } from '@tanstack/react-virtual';
import { useEffect, useEffectEvent } from 'react';

/** Passes on what a virtual list has in view, without what it draws beyond its edges. */
export function useVisibleRange(
  range: Pick<Range, 'startIndex' | 'endIndex'> | null,
  onChange: ((first: number, last: number) => void) | undefined,
) {
  const tell = useEffectEvent((first: number, last: number) => onChange?.(first, last));
  const first = range?.startIndex;
  const last = range?.endIndex;
  useEffect(() => {
    if (first !== undefined && last !== undefined) tell(first, last);
  }, [first, last]);
}

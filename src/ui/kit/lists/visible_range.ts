import type { Range } from '@tanstack/react-virtual';
import { useEffect, useEffectEvent } from 'react';

/** Reports a virtual list's visible range, excluding the overscan. */
export function useVisibleRange(
  range: Pick<Range, 'startIndex' | 'endIndex'> | null,
  onChange: ((first: number, last: number) => void) | undefined,
) {
  const report = useEffectEvent((first: number, last: number) => onChange?.(first, last));
  const first = range?.startIndex;
  const last = range?.endIndex;
  useEffect(() => {
    if (first !== undefined && last !== undefined) report(first, last);
  }, [first, last]);
}

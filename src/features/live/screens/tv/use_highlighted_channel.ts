import { useEffect } from 'react';
import { type FocusNode, useHasFocus } from '#kit/focus/focus_node.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useLive } from '../../live_services.ts';
import type { ShownTvChannels } from './tv_live_screen.tsx';

type Shown = Pick<ShownTvChannels, 'channels' | 'positions'>;

/** Returns the index of the highlighted channel in its category. */
export function useHighlightedChannel({ channels, positions }: Shown) {
  const { liveTv } = useLive();
  const categoryId = useNotifier(liveTv, (live) => live.selectedCategoryId);
  return useNotifier(positions, (p) => p.indexIn(categoryId, channels));
}

/** For the list itself: what is highlighted while it has the focus stays so when other channels come before it. */
export function useHighlight({ channels, positions }: Shown, node: FocusNode) {
  const { liveTv } = useLive();
  const categoryId = useNotifier(liveTv, (live) => live.selectedCategoryId);
  const highlighted = useHighlightedChannel({ channels, positions });
  const hasFocus = useHasFocus(node);
  const channel = channels[highlighted];
  useEffect(() => {
    if (hasFocus && channel) positions.moveTo(categoryId, highlighted, channel);
  }, [hasFocus, positions, categoryId, highlighted, channel]);
  const moveTo = (index: number) => positions.moveTo(categoryId, index, channels[index]!);
  return { categoryId, highlighted, moveTo };
}

import type { ReactNode } from 'react';
import { type KeyHandler, TvKeyHandler } from '../focus/focus_area.tsx';
import type { FocusNode } from '../focus/focus_node.ts';
import { stepAlong } from '../focus/remote_keys.ts';
import { useChainedSections } from '../focus/tv_focus_list.tsx';
import { tvScaled } from '../layout/tv_scale.ts';

/**
 * A two-column grid that counts as one list in the focus chain. The focus can leave sideways only from the first
 * column.
 */
export function TvTwoColumnGrid({
  section,
  itemCount,
  columnGap,
  rowGap,
  children,
}: {
  section: number;
  itemCount: number;
  columnGap: number;
  rowGap: number;
  /** The item at `index` gets the node. */
  children: (index: number, focusNode: FocusNode) => ReactNode;
}) {
  const { sections, chain } = useChainedSections({ section, itemCount });
  const handleKey: KeyHandler = (event) => {
    const index = sections.currentIndex;
    const down = stepAlong('vertical', event);
    if (down) {
      const isLastRow = Math.floor(index / 2) === Math.floor((itemCount - 1) / 2);
      const target = Math.min(index + 2 * down, itemCount - 1);
      if (down > 0 ? isLastRow : target < 0) return !!chain?.focusAdjacentSection(section, down);
      sections.focusItem(target);
      return true;
    }
    const across = stepAlong('horizontal', event);
    const isFirstColumn = index % 2 === 0;
    if (!across || (across < 0 && isFirstColumn)) return false;
    if (across < 0) sections.focusItem(index - 1);
    else if (isFirstColumn && index + 1 < itemCount) sections.focusItem(index + 1);
    return true;
  };
  return (
    <TvKeyHandler
      onKey={handleKey}
      style={{
        display: 'grid',
        gridTemplateColumns: 'repeat(2, minmax(0, 1fr))',
        gap: `${tvScaled(rowGap)} ${tvScaled(columnGap)}`,
      }}
    >
      {Array.from({ length: itemCount }, (_, index) => (
        <div key={index}>{children(index, sections.sectionFocusNode(index))}</div>
      ))}
    </TvKeyHandler>
  );
}

import { Fragment, useEffect, useRef, useState } from 'react';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { TvFocusList, useTvFocusSections } from '#kit/focus/tv_focus_list.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { CategoryTab } from '../records/catalog_records.ts';
import { cleanCategoryTitle, compactCount } from '../records/catalog_text.ts';
import styles from './browser_controls.module.css';

/** The category tabs at the top of a television's browser. The focus starts on the selected one and follows the selection. */
export function TvGenreBar({
  tabs,
  selectedId,
  onSelect,
  section = 0,
}: {
  tabs: readonly CategoryTab[];
  selectedId: string | null;
  onSelect: (id: string | null) => void;
  section?: number;
}) {
  const [firstId] = useState(selectedId);
  const selectedIndex = Math.max(
    0,
    tabs.findIndex(({ id }) => id === selectedId),
  );
  const sections = useTvFocusSections(selectedIndex);
  const followedId = useRef(selectedId);
  useEffect(() => {
    if (followedId.current !== selectedId) sections.focusItem(selectedIndex);
    followedId.current = selectedId;
  }, [sections, selectedId, selectedIndex]);
  const lastPinned = tabs.findLastIndex(({ pinned }) => pinned);
  return (
    <TvFocusList section={section} itemCount={tabs.length} sections={sections} className={styles.genreBar}>
      {(nodeAt) =>
        tabs.map((tab, index) => (
          <Fragment key={tab.id ?? ''}>
            <TvFocusCard
              shape="button"
              cornerRadius={18}
              focusScale={1}
              showRing={false}
              autofocus={tab.id === firstId}
              pressed={tab.id === selectedId}
              focusNode={nodeAt(index)}
              onSelect={() => onSelect(tab.id)}
            >
              {(focused) => <TvGenreChip tab={tab} selected={tab.id === selectedId} focused={focused} />}
            </TvFocusCard>
            {index === lastPinned && index < tabs.length - 1 && <i className={styles.separator} />}
          </Fragment>
        ))
      }
    </TvFocusList>
  );
}

export const TvGenreChip = ({
  tab: { icon, label, pinned, count = 0 },
  selected,
  focused,
}: {
  tab: CategoryTab;
  selected: boolean;
  focused: boolean;
}) => (
  <span
    className={styles.genreChip}
    data-selected={selected || undefined}
    data-focused={focused || undefined}
  >
    {icon && <AppIcon glyph={icon} size="0.8em" />}
    {cleanCategoryTitle(label)}
    {!pinned && count > 0 && <small>{compactCount(count)}</small>}
  </span>
);

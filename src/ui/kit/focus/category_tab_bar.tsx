import { Fragment, useEffect, useRef, useState } from 'react';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import styles from './category_tab_bar.module.css';
import { TvFocusCard } from './tv_focus_card.tsx';
import { TvFocusList, useListFocus } from './tv_focus_list.tsx';

interface ShownTab {
  /** Null is the screen's default tab. */
  readonly id: string | null;
  readonly label: string;
  readonly icon?: Glyph | undefined;
  /** A short count or note after the label. */
  readonly badge?: string | undefined;
  /** A fixed tab, such as the favourites. A separator follows the last one. */
  readonly pinned?: boolean | undefined;
}

/**
 * The category tabs at the top of a television's page. The focus starts on the selected one
 * and follows the selection.
 */
export function CategoryTabBar({
  tabs,
  selectedId,
  onSelect,
}: {
  tabs: readonly ShownTab[];
  selectedId: string | null;
  onSelect: (id: string | null) => void;
}) {
  const [firstId] = useState(selectedId);
  const selectedIndex = Math.max(
    0,
    tabs.findIndex(({ id }) => id === selectedId),
  );
  const bar = useListFocus(selectedIndex);
  const followedId = useRef(selectedId);
  useEffect(() => {
    if (followedId.current !== selectedId) bar.focusItem(selectedIndex);
    followedId.current = selectedId;
  }, [bar, selectedId, selectedIndex]);
  const lastPinned = tabs.findLastIndex(({ pinned }) => pinned);
  return (
    <TvFocusList focus={bar} className={styles.bar}>
      {tabs.map((tab, index) => (
        <Fragment key={tab.id ?? ''}>
          <TvFocusCard
            shape="button"
            cornerRadius={18}
            showRing={false}
            autofocus={tab.id === firstId}
            pressed={tab.id === selectedId}
            onSelect={() => onSelect(tab.id)}
          >
            {(focused) => <Tab tab={tab} selected={tab.id === selectedId} focused={focused} />}
          </TvFocusCard>
          {index === lastPinned && index < tabs.length - 1 && <i className={styles.separator} />}
        </Fragment>
      ))}
    </TvFocusList>
  );
}

const Tab = ({
  tab: { icon, label, badge },
  selected,
  focused,
}: {
  tab: ShownTab;
  selected: boolean;
  focused: boolean;
}) => (
  <span className={styles.tab} data-selected={selected || undefined} data-focused={focused || undefined}>
    {icon && <AppIcon glyph={icon} size="0.8em" />}
    <bdi>{label}</bdi>
    {badge && <small>{badge}</small>}
  </span>
);

import type { ComponentProps } from 'react';
import { compactCount } from '#features/posters';
import { CategoryTabBar } from '#kit/focus/category_tab_bar.tsx';
import type { CategoryTab } from '../hub/hub_records.ts';

type BarProps = Omit<ComponentProps<typeof CategoryTabBar>, 'tabs'> & { tabs: readonly CategoryTab[] };

/** The category tabs at the top of a television's browser, with short counts. */
export const TvGenreBar = ({ tabs, ...bar }: BarProps) => (
  <CategoryTabBar
    {...bar}
    tabs={tabs.map(({ count = 0, ...tab }) => ({
      ...tab,
      badge: !tab.pinned && count > 0 ? compactCount(count) : undefined,
    }))}
  />
);

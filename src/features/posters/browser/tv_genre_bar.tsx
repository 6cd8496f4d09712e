import type { ComponentProps } from 'react';
import { CategoryTabBar } from '#kit/focus/category_tab_bar.tsx';
import type { CategoryTab } from '../records/catalog_records.ts';
import { cleanCategoryTitle, compactCount } from '../records/catalog_text.ts';

type BarProps = Omit<ComponentProps<typeof CategoryTabBar>, 'tabs'> & { tabs: readonly CategoryTab[] };

/** The category tabs at the top of a television's browser, with tidied names and short counts. */
export const TvGenreBar = ({ tabs, ...bar }: BarProps) => (
  <CategoryTabBar
    {...bar}
    tabs={tabs.map(({ count = 0, ...tab }) => ({
      ...tab,
      label: cleanCategoryTitle(tab.label),
      badge: !tab.pinned && count > 0 ? compactCount(count) : undefined,
    }))}
  />
);

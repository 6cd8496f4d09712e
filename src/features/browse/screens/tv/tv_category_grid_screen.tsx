import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { openedIn } from '#features/catalogue';
import type { CategoryLink } from '../../hub_data/hub.ts';
import { GridFooter } from '../shared/grid_footer.tsx';
import { type CataloguePageProps, useCategoryPage } from '../shared/page_state.ts';
import { END_CLEARANCE, TvBackButton, TvCataloguePage, TvChipRow, TvSearchHeader } from './tv_parts.tsx';
import { TvPosterGrid } from './tv_poster_grid.tsx';

/** Three lines of posters. */
const PAGING_MARGIN = 21;

export function TvCategoryGridScreen({
  category,
  kind,
  actions,
}: CataloguePageProps & { category: CategoryLink }) {
  const { t } = useTranslation();
  const { close, ids, query, setQuery, countText, chips, sorted, paging, seen } = useCategoryPage(
    category,
    kind,
    PAGING_MARGIN,
  );
  // Titles that a portal delivers later leave the focus on Back. Those that are only being sorted take it.
  const [opensEmpty] = useState(sorted?.length === 0);
  return (
    <TvCataloguePage>
      <TvPosterGrid
        count={sorted?.length ?? 0}
        entryAt={(index) => sorted![index]!.entry}
        focusesFirst={!opensEmpty}
        onOpen={(entry) => actions.openTitle(openedIn(entry, ids))}
        onVisibleChange={paging.onVisibleChange}
        seen={seen}
        header={
          <div>
            <TvSearchHeader
              back={<TvBackButton onTap={close} autofocus={opensEmpty} />}
              title={category.label}
              subtitle={countText}
              searchLabel={t('catalog.categorySearch', { name: category.label })}
              query={query}
              onQuery={setQuery}
            />
            <TvChipRow chips={chips} />
          </div>
        }
        footer={<GridFooter shownCount={sorted?.length} paging={paging} clearance={END_CLEARANCE} />}
      />
    </TvCataloguePage>
  );
}

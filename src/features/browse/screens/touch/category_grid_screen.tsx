import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { openedIn } from '#features/catalogue';
import { CatalogueSearchField, platformStyles } from '#features/posters';
import { PageBar } from '#kit/pages/page_bar.tsx';
import { titleArtPalette } from '#kit/tv_detail/title_art.ts';
import type { CategoryLink } from '../../hub_data/hub.ts';
import { CataloguePosterGrid } from '../hub/catalogue_poster_card.tsx';
import { GridFooter } from '../shared/grid_footer.tsx';
import { type CataloguePageProps, useCategoryPage } from '../shared/page_state.ts';
import { CataloguePage, END_CLEARANCE, FilterChipRow } from './page_parts.tsx';
import styles from './pages.module.css';

/** About 900 pixels of posters. */
const PAGING_MARGIN = 18;

export function CategoryGridScreen({
  category,
  kind,
  actions,
}: CataloguePageProps & { category: CategoryLink }) {
  const { t } = useTranslation();
  const largeName = useRef<HTMLHeadingElement>(null);
  const { ids, query, setQuery, countText, chips, sorted, paging, seen } = useCategoryPage(
    category,
    kind,
    PAGING_MARGIN,
  );
  const { label, platform } = category;
  return (
    <CataloguePage
      glow={
        platform
          ? platformStyles[platform].glow
          : `color-mix(in srgb, ${titleArtPalette(label)[0]} 55%, transparent)`
      }
    >
      <CataloguePosterGrid
        count={sorted?.length ?? 0}
        entryAt={(index) => sorted![index]!.entry}
        onOpen={(entry) => actions.openTitle(openedIn(entry, ids))}
        onVisibleChange={paging.onVisibleChange}
        seen={seen}
        bottomPadding={0}
        header={
          <>
            <PageBar name={label} largeName={largeName} />
            <header className={styles.header}>
              <h1 ref={largeName} className={styles.categoryTitle}>
                <bdi>{label}</bdi>
              </h1>
              <p>{countText}</p>
              <CatalogueSearchField
                value={query}
                onChange={setQuery}
                hint={t('catalog.categorySearch', { name: label })}
              />
            </header>
            <FilterChipRow chips={chips} />
          </>
        }
        footer={<GridFooter shownCount={sorted?.length} paging={paging} clearance={END_CLEARANCE} />}
      />
    </CataloguePage>
  );
}

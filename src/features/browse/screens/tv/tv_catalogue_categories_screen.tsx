import { useTranslation } from 'react-i18next';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { tvFadeRoute } from '#kit/navigation/routes.tsx';
import { EmptyState, LoadFailedPanel } from '#kit/panels/panels.tsx';
import { formatList } from '#kit/theme/formats.ts';
import { familyLabels } from '../hub/hub_records.ts';
import { CategoryTile, CategoryTileGrid } from '../shared/category_tiles.tsx';
import { LoadingRing } from '../shared/grid_footer.tsx';
import { type CataloguePageProps, useCategoriesPage } from '../shared/page_state.ts';
import styles from './tv.module.css';
import { TvCategoryGridScreen } from './tv_category_grid_screen.tsx';
import { TvBackButton, TvCataloguePage, TvChipRow, TvSearchHeader } from './tv_parts.tsx';

export const TvCatalogueCategoriesScreen = (props: CataloguePageProps) => (
  <TvCataloguePage>
    <Categories {...props} />
  </TvCataloguePage>
);

function Categories(props: CataloguePageProps) {
  const { t } = useTranslation();
  const { navigator } = useKit();
  const scale = useTvScaleFactor();
  const page = useCategoriesPage(props.kind);
  const { sections, tileCountText } = page;
  const height = 112 * scale;
  return (
    <div className={styles.scroller} data-rows>
      <TvSearchHeader
        back={<TvBackButton onTap={page.close} autofocus />}
        title={t('catalog.categoriesTitle')}
        subtitle={page.subtitle}
        searchLabel={t('catalog.categoriesSearch')}
        query={page.query}
        onQuery={page.setQuery}
      />
      <TvChipRow chips={page.chips} />
      {page.hasFailed ? <LoadFailedPanel onRetry={page.retry} /> : !sections && <LoadingRing />}
      {sections?.length === 0 && <EmptyState glyph="nothingFound" text={t('catalog.categoriesNoMatch')} />}
      {sections?.map(({ family, rows }) => (
        <section key={family ?? ''} className={styles.section} data-rows>
          {family && <h2>{t(familyLabels[family].section)}</h2>}
          <CategoryTileGrid categories={rows} columns={5} height={height} gap={15 * scale}>
            {(category) => (
              <TvFocusCard
                label={formatList(t, [category.label, tileCountText(category)])}
                shape="landscape"
                onSelect={() =>
                  void navigator.push(<TvCategoryGridScreen category={category} {...props} />, tvFadeRoute)
                }
              >
                <CategoryTile
                  category={category}
                  countText={tileCountText(category)}
                  height={height}
                  scale={0.92 * scale}
                />
              </TvFocusCard>
            )}
          </CategoryTileGrid>
        </section>
      ))}
    </div>
  );
}

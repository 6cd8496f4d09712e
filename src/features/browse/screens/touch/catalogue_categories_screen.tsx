import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { CatalogueSearchField, PressableCard } from '#features/posters';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { PageBar } from '#kit/pages/page_bar.tsx';
import { EmptyState, LoadFailedPanel } from '#kit/panels/panels.tsx';
import { formatList } from '#kit/theme/formats.ts';
import { useCatalogueLayout } from '../hub/catalogue_layout.ts';
import { familyLabels } from '../hub/hub_records.ts';
import { CategoryTile, CategoryTileGrid } from '../shared/category_tiles.tsx';
import { LoadingRing } from '../shared/grid_footer.tsx';
import { type CataloguePageProps, useCategoriesPage } from '../shared/page_state.ts';
import { CategoryGridScreen } from './category_grid_screen.tsx';
import { CataloguePage, END_CLEARANCE, FilterChipRow } from './page_parts.tsx';
import styles from './pages.module.css';

export function CatalogueCategoriesScreen(props: CataloguePageProps) {
  const { t } = useTranslation();
  const { navigator } = useKit();
  const largeName = useRef<HTMLHeadingElement>(null);
  const { wide } = useCatalogueLayout();
  const { width, pageEdgePadding } = useLayoutMetrics();
  const available = width - 2 * pageEdgePadding;
  const page = useCategoriesPage(props.kind);
  const { sections, tileCountText } = page;
  const grid = wide
    ? { columns: Math.min(6, Math.max(3, Math.floor((available + 14) / 254))), height: 150, gap: 14 }
    : { columns: 2, height: 124, gap: 10 };
  return (
    <CataloguePage>
      <div className={styles.scroller} style={{ paddingBottom: END_CLEARANCE }}>
        <PageBar name={t('catalog.categoriesTitle')} largeName={largeName} />
        <header className={styles.header}>
          <h1 ref={largeName}>{t('catalog.categoriesTitle')}</h1>
          <p>{page.subtitle}</p>
          <CatalogueSearchField
            value={page.query}
            onChange={page.setQuery}
            hint={t('catalog.categoriesSearch')}
          />
        </header>
        <FilterChipRow chips={page.chips} />
        {page.hasFailed ? <LoadFailedPanel onRetry={page.retry} /> : !sections && <LoadingRing />}
        {sections?.length === 0 && <EmptyState glyph="nothingFound" text={t('catalog.categoriesNoMatch')} />}
        {sections?.map(({ family, rows }) => (
          <section key={family ?? ''} className={styles.section}>
            {family && <h2>{t(familyLabels[family].section)}</h2>}
            <CategoryTileGrid categories={rows} {...grid}>
              {(category) => (
                <PressableCard
                  label={formatList(t, [category.label, tileCountText(category)])}
                  onTap={() =>
                    void navigator.push(<CategoryGridScreen category={category} {...props} />, fadeInRoute)
                  }
                  liftOnHover
                  style={{ width: '100%', borderRadius: 'var(--radius-row)' }}
                >
                  <CategoryTile
                    category={category}
                    countText={tileCountText(category)}
                    height={grid.height}
                    scale={wide ? 1.15 : 1}
                  />
                </PressableCard>
              )}
            </CategoryTileGrid>
          </section>
        ))}
      </div>
    </CataloguePage>
  );
}

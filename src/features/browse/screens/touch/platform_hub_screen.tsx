import { useTranslation } from 'react-i18next';
import type { PlatformKey } from '#text/platforms.ts';
import { RoundIconButton } from '../hub/catalog_controls.tsx';
import { useCatalogLayout } from '../hub/catalog_layout.ts';
import { CatalogPosterGrid } from '../hub/catalog_poster_card.tsx';
import { CatalogSection } from '../hub/catalog_section.tsx';
import { PlatformHeroCard } from '../hub/hero_pieces.tsx';
import { type CatalogPageProps, usePlatformPage } from '../shared/page_state.ts';
import { useFeaturedLogo } from '../shared/use_hero.ts';
import { hubRowKey } from '../shared/use_hub.ts';
import { CatalogPage, END_CLEARANCE, FilterChipRow } from './page_parts.tsx';
import styles from './pages.module.css';

/** The playlist's titles of one streaming platform. */
export function PlatformHubScreen({
  platform,
  isSeries,
  actions,
}: CatalogPageProps & { platform: PlatformKey }) {
  const { t } = useTranslation();
  const { wide } = useCatalogLayout();
  const page = usePlatformPage(platform, isSeries);
  const { style, hero, entries } = page;
  const logoUrl = useFeaturedLogo(hero);
  const header = (
    <div className={styles.entering}>
      <header className={styles.header}>
        <div className={styles.topBar}>
          <RoundIconButton glyph="back" label={t('catalog.back')} onTap={page.close} />
          <RoundIconButton
            glyph="search"
            label={t(isSeries ? 'catalog.searchSeries' : 'catalog.searchFilms')}
            onTap={actions.openSearch}
          />
        </div>
        <h1
          aria-label={style.displayName}
          className={styles.wordmark}
          style={{
            color: style.wordmarkColour,
            fontSize: style.hubWordmarkSize * (wide ? 1.25 : 1),
            letterSpacing: style.hubLetterSpacing,
          }}
        >
          <bdi>{style.wordmark}</bdi>
        </h1>
        <p>
          <b className={styles.unit}>{page.unitText}</b>
          {page.countText}
        </p>
        {hero && (
          <PlatformHeroCard
            entry={hero}
            logoUrl={logoUrl}
            style={style}
            height={wide ? 440 : 256}
            genreNames={page.genreNames}
            actions={actions}
          />
        )}
      </header>
      <FilterChipRow chips={page.chips} />
      {page.rows.map((row) => (
        <div key={hubRowKey(row)} className={styles.row}>
          <CatalogSection row={row} isSeries={isSeries} actions={actions} accentColour={style.accent} />
        </div>
      ))}
      {hero && (
        <h2 className={styles.gridTitle}>
          {page.gridTitle} <small>{page.gridSubtitle}</small>
        </h2>
      )}
    </div>
  );
  return (
    <CatalogPage glow={style.glow}>
      <CatalogPosterGrid
        count={entries.length}
        entryAt={(index) => entries[index]!}
        onOpen={actions.openTitle}
        bottomPadding={END_CLEARANCE}
        header={header}
      />
    </CatalogPage>
  );
}

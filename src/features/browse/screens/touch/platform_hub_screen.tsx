import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { PageBar } from '#kit/pages/page_bar.tsx';
import type { PlatformKey } from '#text/platforms.ts';
import { useCatalogueLayout } from '../hub/catalogue_layout.ts';
import { CataloguePosterGrid } from '../hub/catalogue_poster_card.tsx';
import { CatalogueSection } from '../hub/catalogue_section.tsx';
import { PlatformHeroCard } from '../hub/hero_pieces.tsx';
import { type CataloguePageProps, usePlatformPage } from '../shared/page_state.ts';
import { useFeaturedLogo } from '../shared/use_hero.ts';
import { hubRowKey } from '../shared/use_hub.ts';
import { CataloguePage, END_CLEARANCE, FilterChipRow } from './page_parts.tsx';
import styles from './pages.module.css';

/** The playlist's titles of one streaming platform. */
export function PlatformHubScreen({
  platform,
  kind,
  actions,
}: CataloguePageProps & { platform: PlatformKey }) {
  const { t } = useTranslation();
  const { wide } = useCatalogueLayout();
  const largeName = useRef<HTMLHeadingElement>(null);
  const page = usePlatformPage(platform, kind);
  const { style, hero, entries } = page;
  const logoUrl = useFeaturedLogo(hero);
  const bar = (
    <PageBar name={style.displayName} largeName={largeName}>
      <IconButton
        glyph="search"
        label={t(kind === 'series' ? 'catalog.searchSeries' : 'catalog.searchFilms')}
        filled
        onPress={actions.openSearch}
      />
    </PageBar>
  );
  const header = (
    <div className={styles.entering}>
      <header className={styles.header}>
        <h1
          ref={largeName}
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
          <CatalogueSection row={row} kind={kind} actions={actions} accentColour={style.accent} />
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
    <CataloguePage glow={style.glow}>
      <CataloguePosterGrid
        count={entries.length}
        entryAt={(index) => entries[index]!}
        onOpen={actions.openTitle}
        bottomPadding={END_CLEARANCE}
        header={
          <>
            {bar}
            {header}
          </>
        }
      />
    </CataloguePage>
  );
}

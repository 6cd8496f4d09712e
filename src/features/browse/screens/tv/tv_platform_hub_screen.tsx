import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ColorPill, TvCatalogueButton } from '#kit/focus/tv_catalogue_controls.tsx';
import { TvFocusList } from '#kit/focus/tv_focus_list.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import type { PlatformKey } from '#text/platforms.ts';
import { TitleArt } from '../hub/hero_pieces.tsx';
import { type CataloguePageProps, usePlatformPage } from '../shared/page_state.ts';
import { useFeaturedLogo } from '../shared/use_hero.ts';
import { hubRowKey } from '../shared/use_hub.ts';
import styles from './tv.module.css';
import { TvHubRow } from './tv_hub_row.tsx';
import {
  END_CLEARANCE,
  TvBackButton,
  TvCataloguePage,
  TvChipRow,
  TvHeroRegion,
  TvHubHeroBackdrop,
  TvMetaLine,
} from './tv_parts.tsx';
import { TvPosterGrid } from './tv_poster_grid.tsx';

type Props = CataloguePageProps & { platform: PlatformKey };

export const TvPlatformHubScreen = (props: Props) => (
  <TvCataloguePage>
    <Platform {...props} />
  </TvCataloguePage>
);

function Platform({ platform, kind, actions }: Props) {
  const { t } = useTranslation();
  const scale = useTvScaleFactor();
  const page = usePlatformPage(platform, kind);
  const { style, hero, rows, entries } = page;
  const logoUrl = useFeaturedLogo(hero);
  const [isHeaderFocused, setIsHeaderFocused] = useState(true);
  const header = (
    <div data-rows>
      <TvHeroRegion className={styles.platformHeader} onFocusChange={setIsHeaderFocused}>
        <TvBackButton onTap={page.close} autofocus={!hero} />
        <div className={styles.wordmark}>
          <h1
            aria-label={style.displayName}
            style={{
              color: style.wordmarkColour,
              fontSize: style.hubWordmarkSize * 0.62 * scale,
              letterSpacing: style.hubLetterSpacing * 0.6 * scale,
            }}
          >
            <bdi>{style.wordmark}</bdi>
          </h1>
          <ColorPill colour="#ffffff29" className={styles.unit}>
            {page.unitText}
          </ColorPill>
          {page.countText}
        </div>
        {hero && (
          <div className={styles.panel}>
            <ColorPill colour="#00000073">
              {t('catalog.hubFeature', { platform: style.displayName })}
            </ColorPill>
            <TitleArt
              title={hero.title}
              year={hero.year}
              logoUrl={logoUrl}
              width={360 * scale}
              height={115 * scale}
              fallbackFontSize={32 * scale}
            />
            <TvMetaLine entry={hero} genreNames={page.genreNames} />
            <TvFocusList className={styles.buttons}>
              <TvCatalogueButton
                icon="play"
                label={t('common.watch')}
                autofocus
                onTap={() => actions.openTitle(hero.entry)}
              />
            </TvFocusList>
          </div>
        )}
      </TvHeroRegion>
      <TvChipRow chips={page.chips} />
      {rows.map((row) => (
        <TvHubRow key={hubRowKey(row)} row={row} kind={kind} actions={actions} accent={style.accent} />
      ))}
      {hero && (
        <h2 className={styles.heading}>
          {page.gridTitle} <small>{page.gridSubtitle}</small>
        </h2>
      )}
    </div>
  );
  return (
    <>
      {hero && <TvHubHeroBackdrop entry={hero} glow={style.glow} dimming={isHeaderFocused ? 0 : 0.85} />}
      <TvPosterGrid
        count={entries.length}
        entryAt={(index) => entries[index]!}
        onOpen={actions.openTitle}
        header={header}
        footer={<div style={{ height: END_CLEARANCE }} />}
      />
    </>
  );
}

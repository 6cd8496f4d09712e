/*
 * Puts a hub row together from its header and the rail that suits its kind. `catalogueRowHeader`
 * supplies the texts, the section decides whether "See all" has somewhere to lead, and the rail's
 * taps go straight to the matching function in `actions`. The header and the pill are also
 * exported, and they know nothing of rows: they draw the texts and call the callback that they are
 * given.
 */
import { useTranslation } from 'react-i18next';
import type { TitleKind } from '#core/titles.ts';
import type { CardItem } from '#features/library';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useTitleStore } from '../../browse_services.ts';
import type { HubRow } from '../../hub_data/hub.ts';
import { useCatalogueLayout } from './catalogue_layout.ts';
import {
  CataloguePlatformRail,
  CataloguePosterRail,
  CatalogueResumeRail,
  CatalogueTop10Rail,
} from './catalogue_rails.tsx';
import { type CatalogueRowHeader, catalogueRowHeader } from './catalogue_row_header.ts';
import styles from './hub.module.css';
import type { CatalogueActions } from './hub_records.ts';

/** One row of a hub with its header. The screen adds `sectionGap` below it. */
export function CatalogueSection({
  row,
  kind,
  actions,
  accentColour = 'var(--selection-colour)',
}: {
  row: HubRow<CardItem>;
  kind: TitleKind;
  actions: Pick<
    CatalogueActions,
    'openTitle' | 'resumeItem' | 'openPlatform' | 'openCategory' | 'openMyList' | 'openAll'
  >;
  /**
   * Colours the numerals of a top ten; rows of other kinds do not use it.
   */
  accentColour?: string;
}) {
  const { t } = useTranslation();
  const header = catalogueRowHeader(t, row, kind);
  const { platform } = header;
  // Not all kinds of row declare a `category`, so `in` has to come before the property is read.
  // False and undefined both lead to the next choice below.
  const category = 'category' in row && row.category;
  const { hasPages } = useTitleStore(kind);
  const isOfAll = row.id === 'listAdded' || row.id === 'listNewest' || row.id === 'listAll';
  // The first match wins: platform, category, favourites, then the whole list, which also needs a
  // store without pages. `platform` comes from the header and not from the row, so it counts for
  // `bestOf` and `gems` alone. Undefined leaves the button out.
  const seeAll = platform
    ? () => actions.openPlatform(platform)
    : category
      ? () => actions.openCategory(category)
      : row.id === 'favorites'
        ? () => actions.openMyList()
        : isOfAll && !hasPages
          ? () => actions.openAll()
          : undefined;
  // The section's accessible name is the title, followed by the platform's name if there is one.
  // `filter(Boolean)` keeps a missing name from leaving a space at the end.
  return (
    <section aria-label={[header.title, header.platformWord].filter(Boolean).join(' ')}>
      <CatalogueSectionHeader {...header} onSeeAll={seeAll} />
      {row.kind === 'resume' && <CatalogueResumeRail items={row.resume} onResume={actions.resumeItem} />}
      {row.kind === 'platforms' && (
        <CataloguePlatformRail tiles={row.tiles} kind={kind} onOpen={actions.openPlatform} />
      )}
      {row.kind === 'top10' && (
        <CatalogueTop10Rail
          entries={row.entries}
          onOpen={actions.openTitle}
          accentColour={accentColour}
          showPlatformBadge={row.id !== 'hubTop10'}
        />
      )}
      {row.kind === 'posters' && <CataloguePosterRail row={row} onOpen={actions.openTitle} />}
    </section>
  );
}

export function CatalogueSectionHeader({
  title,
  platformWord,
  platformWordColour,
  subtitle,
  onSeeAll,
}: CatalogueRowHeader & { onSeeAll?: (() => void) | undefined }) {
  const { t } = useTranslation();
  const { wide, sectionTitleSize, subtitleSize } = useCatalogueLayout();
  return (
    <header className={styles.header} style={{ padding: `0 var(--page-margin) ${wide ? 4 : 12}px` }}>
      <h2 style={{ fontSize: sectionTitleSize }}>
        {title}
        {platformWord && (
          <>
            {' '}
            <bdi style={{ color: platformWordColour }}>{platformWord}</bdi>
          </>
        )}
        {/* Without the space, Arabic letters would join across the two texts. */}
        {subtitle && <small style={{ fontSize: subtitleSize }}> {subtitle}</small>}
      </h2>
      {onSeeAll && <SeeAllPill label={t('catalog.seeAll')} onTap={onSeeAll} fontSize={wide ? 15 : 14} />}
    </header>
  );
}

export const SeeAllPill = ({
  label,
  onTap,
  fontSize,
}: {
  label: string;
  onTap: () => void;
  /**
   * In pixels. The chevron is 4 larger, so it is 19 beside text of 15.
   */
  fontSize: number;
}) => (
  <button type="button" className={styles.seeAll} style={{ fontSize }} onClick={onTap}>
    {label}
    <AppIcon glyph="chevronRight" size={fontSize + 4} />
  </button>
);

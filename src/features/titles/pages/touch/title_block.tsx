/*
 * Draws the head text of a title page: the name or logo, with genres and facts around it. The name
 * element is built once and then placed in one of two layouts. The wide one hands the known facts
 * to `FactRow`, while the phone one turns them into chips itself and holds a place for a rating
 * that has yet to arrive.
 */
import { useTranslation } from 'react-i18next';
import type { KnownFacts } from '#features/catalogue';
import { genreLabels } from '#features/metadata';
import { qualityIcon } from '#kit/controls/quality_choice_row.tsx';
import { qualityBadgeColour } from '#kit/controls/quality_tag.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import { nameBesideYear } from '#text/title_names.ts';
import { type TitleFact, useTitleFacts } from '../../data/title_facts.ts';
import { logoBox } from '../../parts/header/header_image_boxes.ts';
import { DetailTitle } from '../../parts/header/header_parts.tsx';
import type { DetailHeader } from '../../parts/header/use_detail_header.ts';
import { FactRow } from './fact_row.tsx';
import styles from './title_block.module.css';

export function TitleBlock({
  header,
  title,
  facts: known,
  isLoading,
}: {
  header: DetailHeader;
  title: string;
  facts: KnownFacts;
  /** Keeps the place of the rating free. */
  isLoading: boolean;
}) {
  const { t } = useTranslation();
  const { isWideLayout } = useLayoutMetrics();
  // Only the phone layout reads these, but the hook has to run before the wide branch returns,
  // since React needs the same hooks on every render.
  const facts = useTitleFacts('phone', known);
  // Both layouts share this limit: of five genres, the first three are shown.
  const genres = genreLabels(t, known.genres).slice(0, 3);
  // The box limits the size of the name or logo and depends on the layout, so it is worked out
  // before `name` is built.
  const { width, height } = logoBox(isWideLayout);
  const name = (
    <DetailTitle
      header={header}
      title={nameBesideYear(title, known.year)}
      maxWidth={width}
      maxHeight={height}
      className={styles.name}
    />
  );
  // `isLoading` plays no part in this branch. The genre pill is left out when there are no genres,
  // so no empty pill is drawn.
  if (isWideLayout)
    return (
      <div className={`${styles.block} ${styles.wide}`}>
        {genres.length > 0 && <p className={styles.genrePill}>{formatLine(genres)}</p>}
        {name}
        <FactRow place="wide" known={known} />
      </div>
    );
  // Both rows carry the loading class. The empty rating span appears only while loading without a
  // known rating, and goes as soon as a rating arrives or loading ends.
  const rowClass = `${styles.row} ${isLoading ? styles.awaited : ''}`;
  return (
    <div className={styles.block}>
      {name}
      <div className={rowClass}>
        {facts.map((fact) => (
          <FactChip key={fact.id} fact={fact} />
        ))}
        {isLoading && !known.rating && <span className={styles.noRating} />}
      </div>
      <div className={rowClass}>
        {genres.map((genre) => (
          <span key={genre} className={styles.genre}>
            {genre}
          </span>
        ))}
      </div>
    </div>
  );
}

/**
 * A quality chip derives its icon and colour from its text and ignores the fact's own `glyph`.
 * Other facts show their glyph only if they have one, and the rating draws it at 16 instead of 14.
 */
function FactChip({ fact: { id, text, glyph } }: { fact: TitleFact }) {
  if (id === 'quality')
    return (
      <span className={styles.quality} style={{ color: qualityBadgeColour(text) }}>
        <AppIcon glyph={qualityIcon(text)} size={16} />
        <bdi>{text}</bdi>
      </span>
    );
  const isRating = id === 'rating';
  return (
    <span className={isRating ? styles.rating : styles.chip}>
      {glyph && <AppIcon glyph={glyph} size={isRating ? 16 : 14} />}
      <bdi>{text}</bdi>
    </span>
  );
}

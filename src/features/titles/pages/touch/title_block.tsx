import { useTranslation } from 'react-i18next';
import { genreLabels } from '#features/metadata';
import { qualityIcon } from '#kit/controls/quality_choice_row.tsx';
import { qualityBadgeColour } from '#kit/controls/quality_tag.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { DetailMetaRow } from '../tv_explorer/detail_rows.tsx';
import { logoBox } from '../../parts/header/header_image_boxes.ts';
import { DetailTitle } from '../../parts/header/header_parts.tsx';
import type { DetailHeader } from '../../parts/header/use_detail_header.ts';
import styles from './title_block.module.css';

export interface TitleFacts {
  readonly rating?: number | null | undefined;
  readonly year?: string | number | null | undefined;
  readonly runtime?: string | null | undefined;
  /** Names or TMDB ids. The first three are shown. */
  readonly genres?: readonly (string | number)[] | undefined;
  readonly quality?: string | null | undefined;
  /** More facts for wide windows, such as the number of seasons. */
  readonly extras?: readonly string[] | undefined;
  /** Keeps the place of the rating free. */
  readonly isLoading?: boolean | undefined;
}

export function TitleBlock({
  header,
  title,
  facts,
}: {
  header: DetailHeader;
  title: string;
  facts: TitleFacts;
}) {
  const { t } = useTranslation();
  const { isWideLayout } = useLayoutMetrics();
  const { rating, year, runtime, quality, isLoading } = facts;
  const genres = genreLabels(t, facts.genres ?? []).slice(0, 3);
  const { width, height } = logoBox(isWideLayout);
  const name = (
    <DetailTitle header={header} title={title} maxWidth={width} maxHeight={height} className={styles.name} />
  );
  if (isWideLayout)
    return (
      <div className={`${styles.block} ${styles.wide}`}>
        {genres.length > 0 && <p className={styles.genrePill}>{genres.join('  ·  ')}</p>}
        {name}
        <DetailMetaRow {...facts} />
      </div>
    );
  return (
    <div className={styles.block}>
      {name}
      <div className={styles.row}>
        {year && (
          <span className={styles.chip}>
            <AppIcon glyph="date" size={14} />
            {year}
          </span>
        )}
        {runtime && (
          <span className={styles.chip}>
            <AppIcon glyph="time" size={14} />
            <bdi>{runtime}</bdi>
          </span>
        )}
        {quality && (
          <span className={styles.quality} style={{ color: qualityBadgeColour(quality) }}>
            <AppIcon glyph={qualityIcon(quality)} size={16} />
            <bdi>{quality}</bdi>
          </span>
        )}
        {rating ? (
          <span className={styles.rating}>
            <AppIcon glyph="star" size={16} />
            {rating.toFixed(1)}
          </span>
        ) : (
          isLoading && <span className={styles.noRating} />
        )}
      </div>
      <div className={styles.row}>
        {genres.map((genre) => (
          <span key={genre} className={styles.genre}>
            {genre}
          </span>
        ))}
      </div>
    </div>
  );
}

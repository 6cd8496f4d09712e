import { memo, type ReactNode, useCallback, useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import type { CatalogueTitle } from '#features/catalogue';
import { type CardItem, newBookmark, titleOfProgress, useWatchLaterToggle } from '#features/library';
import { useShownTitle } from '#features/metadata';
import { BadgeBox, platformStyles, Rail, RatingChip, TitleRail, warmArtworkAccent } from '#features/posters';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { ColorPill } from '#kit/focus/tv_catalogue_controls.tsx';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { TvMagnified } from '#kit/layout/tv_magnified.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { formatTimeLeft } from '#kit/theme/formats.ts';
import { captionHeight, TvCardCaption } from '#kit/tv_detail/tv_card_caption.tsx';
import { TvRailHeading, tvRailSpace } from '#kit/tv_detail/tv_rail.tsx';
import { TvResumePicture } from '#kit/tv_detail/tv_resume_picture.tsx';
import { useBrowse } from '../../browse_services.ts';
import {
  type HubEntry,
  type HubRow,
  isAwaitedRow,
  keyOfEntry,
  type ResumeEntry,
} from '../../hub_data/hub.ts';
import { useCatalogueLayout } from '../hub/catalogue_layout.ts';
import { CataloguePlatformCard } from '../hub/catalogue_platform_card.tsx';
import { AwaitedRail, RankNumeral } from '../hub/catalogue_rails.tsx';
import { catalogueRowHeader } from '../hub/catalogue_row_header.ts';
import { useIsUnordered } from '../hub/use_is_unordered.ts';
import { useShownHubEntry } from '../hub/use_shown_hub_entry.ts';
import type { CataloguePageProps } from '../shared/page_state.ts';
import styles from './tv.module.css';

const POSTER_WIDTH = 140;
/** Moving along a row starts no work. */
const WARM_UP_MS = 350;

interface HubRowProps extends CataloguePageProps {
  row: HubRow<CardItem>;
  accent?: string;
}

/**
 * One row of a hub. Its cards are as large as those of the other screens, which the page around it magnifies.
 */
export const TvHubRow = memo((row: HubRowProps) => (
  <TvMagnified factor={1}>
    <Row {...row} />
  </TvMagnified>
));

function Row({ row, kind, actions, accent = 'var(--selection-colour)' }: HubRowProps) {
  const { t } = useTranslation();
  const metrics = useCatalogueLayout();
  const scale = useTvScaleFactor();
  const { title, platformWord, platformWordColour, subtitle } = catalogueRowHeader(t, row, kind);
  const top10WidthAt = useCallback(
    (index: number) => (index === 9 ? metrics.top10TenthItemWidth : metrics.top10ItemWidth),
    [metrics],
  );
  const rail = tvRailSpace(scale);
  const textHeight = captionHeight() * scale;
  const isUnordered = useIsUnordered(row);
  return (
    <section className={styles.row} aria-label={[title, platformWord].filter(Boolean).join(' ')}>
      <TvRailHeading
        title={
          <>
            {title} {platformWord && <bdi style={{ color: platformWordColour }}>{platformWord}</bdi>}
          </>
        }
        subtitle={subtitle}
      />
      {row.kind === 'resume' && (
        <Rail
          {...rail}
          items={row.resume}
          keyOf={({ progress }) => progress.cardKey}
          itemWidth={metrics.resumeCardWidth}
          itemHeight={metrics.resumeImageHeight + captionHeight({ hasDetail: true }) * scale}
        >
          {(entry, _, node) => (
            <TvHubResumeTile
              entry={entry}
              focusNode={node}
              onSelect={() => actions.resumeItem(entry.progress)}
            />
          )}
        </Rail>
      )}
      {isAwaitedRow(row) && (
        <AwaitedRail
          {...rail}
          itemWidth={row.kind === 'platforms' ? metrics.platformCardWidth : metrics.top10PosterWidth}
          itemHeight={
            row.kind === 'platforms' ? metrics.platformCardHeight : metrics.top10Height + textHeight
          }
        />
      )}
      {row.kind === 'platforms' && !isAwaitedRow(row) && (
        <Rail
          {...rail}
          items={row.tiles}
          keyOf={({ platform }) => platform}
          itemWidth={metrics.platformCardWidth}
          itemHeight={metrics.platformCardHeight}
        >
          {(tile, _, node) => (
            <TvFocusCard
              shape="landscape"
              focusNode={node}
              onSelect={() => actions.openPlatform(tile.platform)}
            >
              <CataloguePlatformCard tile={tile} kind={kind} />
            </TvFocusCard>
          )}
        </Rail>
      )}
      {row.kind === 'top10' && !isAwaitedRow(row) && (
        <Rail
          {...rail}
          gap={0}
          items={row.entries}
          keyOf={keyOfEntry}
          itemWidth={top10WidthAt}
          itemHeight={metrics.top10Height + textHeight}
        >
          {(entry, index, node, isNear) => (
            <div className={styles.ranked}>
              <div className={styles.numeral} style={{ height: metrics.top10Height }}>
                <RankNumeral rank={index + 1} accentColour={accent} />
              </div>
              <TvTitleCard entry={entry} focusNode={node} load={isNear} onOpen={actions.openTitle}>
                {row.id !== 'hubTop10' && entry.platform && (
                  <BadgeBox
                    colour={platformStyles[entry.platform].badge}
                    fontSize={11}
                    cornerRadius={5}
                    className={styles.topEnd}
                  >
                    <bdi>{platformStyles[entry.platform].displayName}</bdi>
                  </BadgeBox>
                )}
              </TvTitleCard>
            </div>
          )}
        </Rail>
      )}
      {row.kind === 'posters' && (
        <TitleRail
          {...rail}
          items={row.entries}
          keyOf={keyOfEntry}
          isUnordered={isUnordered}
          pictureSize={{ width: metrics.posterWidth, height: metrics.posterHeight }}
          itemWidth={metrics.posterWidth}
          itemHeight={metrics.posterHeight + textHeight}
        >
          {(entry, _, node, isNear) => (
            <TvHubPosterTile entry={entry} focusNode={node} load={isNear} onOpen={actions.openTitle} />
          )}
        </TitleRail>
      )}
    </section>
  );
}

interface TitleTileProps {
  entry: HubEntry;
  focusNode: FocusNode;
  onOpen: (title: CatalogueTitle) => void;
  /** In design units. */
  width?: number;
  load?: boolean;
  autofocus?: boolean;
}

/** A focusable poster above its title. Holding OK adds the title to Watch later, or removes it. */
function TvTitleCard({
  entry,
  onOpen,
  width = POSTER_WIDTH,
  load = true,
  children,
  ...card
}: TitleTileProps & { children: ReactNode }) {
  const services = useBrowse();
  const { entry: item, kind, tmdbId } = entry;
  const shown = useShownHubEntry(entry, { isNear: load });
  const scale = useTvScaleFactor();
  const toggleWatchLater = useWatchLaterToggle(newBookmark(entry, item.id), { name: shown.label });
  const warmUp = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(warmUp.current), []);
  const prepareTitlePage = (isFocused: boolean) => {
    clearTimeout(warmUp.current);
    if (!isFocused) return;
    services.artworkPrefetcher.prefetchTitleArt(tmdbId, kind);
    warmUp.current = setTimeout(() => void warmArtworkAccent(services, lookOf(entry)), WARM_UP_MS);
  };
  return (
    <div style={{ width: tvScaled(width) }}>
      <TvFocusCard
        {...card}
        label={shown.label}
        onSelect={() => onOpen(item)}
        onLongPress={() => void toggleWatchLater()}
        onFocusChange={prepareTitlePage}
      >
        <div className={styles.face}>
          {load ? (
            <TitlePicture title={shown} frame="upright" width={width * scale} height={1.5 * width * scale} />
          ) : (
            <span style={{ width: tvScaled(width), height: tvScaled(1.5 * width) }} />
          )}
          {children}
        </div>
      </TvFocusCard>
      <TvCardCaption name={shown.name ?? ''} />
    </div>
  );
}

export function TvHubPosterTile(props: TitleTileProps) {
  const { t } = useTranslation();
  const { isNewEpisode, rating } = props.entry;
  return (
    <TvTitleCard {...props}>
      {isNewEpisode && (
        <ColorPill colour="var(--selection-colour)" fontSize={11} className={styles.newEpisode}>
          {t('catalog.newEpisodeBadge')}
        </ColorPill>
      )}
      {!isNewEpisode && !!rating && (
        <BadgeBox colour="#000000b8" className={styles.topEnd}>
          <RatingChip rating={rating} fontSize={13} />
        </BadgeBox>
      )}
    </TvTitleCard>
  );
}

function TvHubResumeTile({
  entry: { progress, fraction, minutesLeft },
  ...card
}: {
  entry: ResumeEntry<CardItem>;
  focusNode: FocusNode;
  onSelect: () => void;
}) {
  const { t } = useTranslation();
  const { subtitle, seasonNumber: season, episodeNumber: episode } = progress;
  const shown = useShownTitle(titleOfProgress(progress), { isWide: true });
  const isEpisode = typeof season === 'number' && typeof episode === 'number';
  return (
    <>
      <TvFocusCard {...card} label={`${t('catalog.resume')} ${shown.label}`} shape="landscape">
        <TvResumePicture title={shown} note={formatTimeLeft(t, minutesLeft)} watched={fraction} />
      </TvFocusCard>
      <TvCardCaption
        name={shown.name ?? ''}
        detail={isEpisode ? t('catalog.episodeShort', { season, episode }) : subtitle}
      />
    </>
  );
}

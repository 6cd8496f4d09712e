/*
 * Lays out the horizontal rows of a hub: posters, a ranked top ten, platforms and titles to
 * resume. The rails take their lengths from `useCatalogueLayout` and their outer room from
 * `useRailPadding`, tell the list component the size of an item up front, and hand a tap to the
 * parent with a title, a platform key or a progress item. The ranked and platform rails treat an
 * empty list as one that is still loading and show `AwaitedRail`; the other two pass it on as it
 * is.
 */
import { type ComponentProps, useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import type { TitleKind } from '#core/titles.ts';
import type { CatalogueTitle } from '#features/catalogue';
import { type CardItem, titleOfProgress, type WatchProgressItem } from '#features/library';
import { useShownTitle } from '#features/metadata';
import { BadgeBox, PressableCard, platformStyles, Rail, TitleRail } from '#features/posters';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatList, formatTimeLeft } from '#kit/theme/formats.ts';
import type { PlatformKey } from '#text/platforms.ts';
import {
  type EntryRow,
  type HubEntry,
  keyOfEntry,
  type PlatformTile,
  type ResumeEntry,
} from '../../hub_data/hub.ts';
import { useCatalogueLayout } from './catalogue_layout.ts';
import { CataloguePlatformCard } from './catalogue_platform_card.tsx';
import { CataloguePosterCard, POSTER_TITLE_HEIGHT } from './catalogue_poster_card.tsx';
import styles from './hub.module.css';
import { useIsUnordered } from './use_is_unordered.ts';
import { useShownHubEntry } from './use_shown_hub_entry.ts';

/**
 * Room for the text below a resume picture. `CatalogueResumeRail` adds it to the picture's height,
 * so a compact item is 147 + 36 = 183 high.
 */
const RESUME_TITLE_HEIGHT = 36;
/** As many as a wide window shows. */
const MOST_AWAITED = 10;

/** Wide rails leave room for the card that the mouse lifts. */
function useRailPadding() {
  const { wide } = useCatalogueLayout();
  const { pageEdgePadding } = useLayoutMetrics();
  return { start: pageEdgePadding, end: pageEdgePadding, top: wide ? 12 : 0, bottom: wide ? 16 : 0 };
}

interface EntryRailProps {
  entries: readonly HubEntry[];
  onOpen: (title: CatalogueTitle) => void;
}

export function CataloguePosterRail({ row, onOpen }: { row: EntryRow } & Pick<EntryRailProps, 'onOpen'>) {
  // `wide` both makes the card show its title and adds the room for it to the item's height: 252 +
  // 30 = 282 in a wide window, but just the poster's 177 in a compact one.
  const metrics = useCatalogueLayout();
  const padding = useRailPadding();
  const { posterWidth, posterHeight, cornerRadius, wide } = metrics;
  return (
    <TitleRail
      items={row.entries}
      keyOf={keyOfEntry}
      isUnordered={useIsUnordered(row)}
      pictureSize={{ width: posterWidth, height: posterHeight }}
      itemWidth={posterWidth}
      itemHeight={posterHeight + (wide ? POSTER_TITLE_HEIGHT : 0)}
      gap={metrics.tileGap}
      padding={padding}
    >
      {(entry) => (
        <CataloguePosterCard
          entry={entry}
          width={posterWidth}
          height={posterHeight}
          cornerRadius={cornerRadius}
          showTitle={wide}
          onTap={() => onOpen(entry.entry)}
        />
      )}
    </TitleRail>
  );
}

/** The large numeral behind a ranked poster. Its parent must be positioned and as high as `top10Height`. */
export function RankNumeral({ rank, accentColour }: { rank: number; accentColour: string }) {
  // The numeral is hidden from screen readers. In the top ten rail they get the rank from the
  // label of `RankedPoster`.
  const { rankSize, rankLetterSpacing, rankOffset } = useCatalogueLayout();
  return (
    <span className={styles.numeralBox} aria-hidden>
      <span
        style={{
          fontSize: rankSize,
          letterSpacing: rankLetterSpacing,
          bottom: rankOffset,
          '--numeral-colour': accentColour,
        }}
      >
        {rank}
      </span>
    </span>
  );
}

export function CatalogueTop10Rail({
  entries,
  onOpen,
  accentColour,
  showPlatformBadge,
}: EntryRailProps & { accentColour: string; showPlatformBadge: boolean }) {
  const metrics = useCatalogueLayout();
  const { top10Height } = metrics;
  const padding = useRailPadding();
  // The tenth item is wider because its numeral has two digits: in a wide window 300 instead of
  // 232, with a poster of 168 in both. The index starts at 0, so 9 is rank 10. `useCallback` keeps
  // the function the same while the metrics are.
  const widthAt = useCallback(
    (index: number) => (index === 9 ? metrics.top10TenthItemWidth : metrics.top10ItemWidth),
    [metrics],
  );
  // This return has to stay below the hooks, as React needs the same hooks called when the entries
  // arrive. The placeholders are as wide as the posters and need a gap, whereas the real items
  // hold the numeral's room in their own width and use a gap of 0.
  if (entries.length === 0)
    return (
      <AwaitedRail
        gap={metrics.tileGap}
        padding={padding}
        itemWidth={metrics.top10PosterWidth}
        itemHeight={top10Height}
      />
    );
  // A compact rail starts at half the page margin, so a margin of 16 leaves 8 before the first
  // numeral. The end keeps the full margin.
  return (
    <Rail
      items={entries}
      keyOf={keyOfEntry}
      itemWidth={widthAt}
      itemHeight={top10Height}
      gap={0}
      padding={{ ...padding, start: metrics.wide ? padding.start : padding.start / 2 }}
    >
      {(entry, index) => (
        <div className={styles.ranked} style={{ height: top10Height }}>
          <RankNumeral rank={index + 1} accentColour={accentColour} />
          <RankedPoster
            entry={entry}
            rank={index + 1}
            platform={showPlatformBadge ? entry.platform : null}
            onTap={() => onOpen(entry.entry)}
          />
        </div>
      )}
    </Rail>
  );
}

/**
 * One poster of the top ten. The rank goes into its label, as in "3. " followed by the title's own
 * label, because the visible numeral lies outside this card.
 */
function RankedPoster({
  entry,
  rank,
  platform,
  onTap,
}: {
  entry: HubEntry;
  rank: number;
  /** The one that the poster names. */
  platform: HubEntry['platform'];
  onTap: () => void;
}) {
  const { t } = useTranslation();
  const { top10PosterWidth: width, top10PosterHeight: height, cornerRadius } = useCatalogueLayout();
  const shown = useShownHubEntry(entry);
  // Without a platform this is null, which leaves out the badge and gives the label no platform
  // name.
  const badge = platform && platformStyles[platform];
  return (
    <PressableCard
      label={formatList(t, [`${rank}. ${shown.label}`, badge?.displayName])}
      onTap={onTap}
      liftOnHover
      className={styles.rankedPoster}
      style={{ borderRadius: cornerRadius }}
    >
      <TitlePicture title={shown} frame="upright" width={width} height={height} className={styles.rounded} />
      {badge && (
        <BadgeBox colour={badge.badge} fontSize={10} cornerRadius={5} className={styles.topEnd}>
          <bdi>{badge.displayName}</bdi>
        </BadgeBox>
      )}
    </PressableCard>
  );
}

/**
 * Taken from the props of `Rail`, so that a placeholder accepts the same values. The width is not
 * among them because `Rail` also takes a function for it, while a placeholder needs one number.
 */
type RailSpace = Pick<ComponentProps<typeof Rail>, 'gap' | 'padding' | 'itemHeight'>;

/** Keeps the place of a rail while its items load. */
export const AwaitedRail = ({ gap, padding, itemWidth, itemHeight }: RailSpace & { itemWidth: number }) => (
  <div
    className={styles.awaitedRail}
    style={{ gap, paddingInlineStart: padding.start, paddingTop: padding.top, paddingBottom: padding.bottom }}
  >
    {Array.from({ length: MOST_AWAITED }, (_, at) => (
      <ShimmerBox key={at} width={itemWidth} height={itemHeight} radius={14} style={{ flex: 'none' }} />
    ))}
  </div>
);

export function CataloguePlatformRail({
  tiles,
  kind,
  onOpen,
}: {
  tiles: readonly PlatformTile[];
  kind: TitleKind;
  onOpen: (platform: PlatformKey) => void;
}) {
  const metrics = useCatalogueLayout();
  // Shared by the placeholder and the loaded rail, so the row keeps its height and spacing when
  // the tiles arrive. Being built before the early return, it also keeps the call of
  // `useRailPadding` unconditional, as React requires of hooks.
  const rail = {
    gap: metrics.wide ? 14 : 10,
    padding: useRailPadding(),
    itemWidth: metrics.platformCardWidth,
    itemHeight: metrics.platformCardHeight,
  };
  if (tiles.length === 0) return <AwaitedRail {...rail} />;
  return (
    <Rail {...rail} items={tiles} keyOf={({ platform }) => platform}>
      {(tile) => <CataloguePlatformCard tile={tile} kind={kind} onTap={() => onOpen(tile.platform)} />}
    </Rail>
  );
}

export function CatalogueResumeRail({
  items,
  onResume,
}: {
  items: readonly ResumeEntry<CardItem>[];
  onResume: (item: CardItem) => void;
}) {
  const metrics = useCatalogueLayout();
  const padding = useRailPadding();
  const { resumeCardWidth: width, resumeImageHeight: height, wide } = metrics;
  // The key joins the media type and the stream id, so items of different types that share an id
  // stay apart.
  return (
    <Rail
      items={items}
      keyOf={({ progress }) => `${progress.mediaType} ${progress.streamId}`}
      itemWidth={width}
      itemHeight={height + RESUME_TITLE_HEIGHT}
      gap={wide ? 16 : 12}
      padding={padding}
    >
      {(entry) => <ResumeCard entry={entry} onTap={() => onResume(entry.progress)} />}
    </Rail>
  );
}

function ResumeCard({
  entry: { progress, fraction, minutesLeft },
  onTap,
}: {
  entry: ResumeEntry<WatchProgressItem>;
  onTap: () => void;
}) {
  const { t } = useTranslation();
  const { resumeCardWidth: width, resumeImageHeight: height, wide } = useCatalogueLayout();
  const { subtitle, seasonNumber: season, episodeNumber: episode } = progress;
  const shown = useShownTitle(titleOfProgress(progress), { isWide: true });
  // Tested by type and not by truth, so season 0 or episode 0 still counts. When either number is
  // missing, the detail falls back to the subtitle.
  const isEpisode = typeof season === 'number' && typeof episode === 'number';
  const detail = isEpisode ? t('catalog.episodeShort', { season, episode }) : subtitle;
  const label = formatList(t, [`${t('catalog.resume')} ${shown.label}`, detail]);
  // The style sheet gets the watched part as a percentage: a `fraction` of 0.4 becomes 40%. The
  // value is passed on without clamping, so its range is up to whoever builds the entry.
  return (
    <PressableCard label={label} onTap={onTap} liftOnHover style={{ width }}>
      <span className={styles.resumeImage}>
        <TitlePicture title={shown} frame="wide" width={width} height={height} isNamed>
          <span className={styles.resumeCover}>
            <AppIcon glyph="play" size={40} />
            {formatTimeLeft(t, minutesLeft)}
          </span>
        </TitlePicture>
        <i style={{ '--watched': `${fraction * 100}%` }} />
      </span>
      <span className={styles.resumeTitle} style={{ fontSize: wide ? 17 : 16 }}>
        <bdi>{shown.name}</bdi> <small>{detail}</small>
      </span>
    </PressableCard>
  );
}

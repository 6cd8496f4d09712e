import { useTranslation } from 'react-i18next';
import type { TitleLook } from '#core/titles.ts';
import { progressFraction } from '#features/library';
import { useShownTitle } from '#features/metadata';
import { Rail, RailHeader, useDiscoveryLayout, useRailSpace } from '#features/posters';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { captionHeight, TvCardCaption } from '#kit/tv_detail/tv_card_caption.tsx';
import { TV_RESUME, TvResumePicture } from '#kit/tv_detail/tv_resume_picture.tsx';
import styles from './continue_watching.module.css';
import {
  type ContinueWatchingTile,
  keyOfTile,
  nextEpisodeLabel,
  remainingTimeLabel,
  tileDetail,
  titleOfTile,
} from './continue_watching_tiles.ts';
import { showTileOptions } from './tile_options.tsx';
import { useContinueWatching } from './use_continue_watching.ts';

const MOST_TILES = 10;
const TILE_LENGTHS = {
  phone: { width: 280, height: 168, gap: 14, top: 12, bottom: 4 },
  desktop: { width: 340, height: 196, gap: 18, top: 14, bottom: 4 },
  tv: { ...TV_RESUME, gap: 0, top: 0, bottom: 0 },
};

/** Titles to resume, and series whose next episode is announced. Takes no space without any. */
export function ContinueWatchingRail() {
  const { t } = useTranslation();
  const layout = useDiscoveryLayout();
  const isTv = layout === 'tv';
  const scale = useTvScaleFactor();
  const { width, height, ...own } = TILE_LENGTHS[layout];
  const space = useRailSpace(own);
  const watching = useContinueWatching();
  if (watching.tiles.length === 0) return null;
  return (
    <section aria-label={t('explorer.continueWatching')}>
      <RailHeader title={t('explorer.continueWatching')} />
      <Rail
        items={watching.tiles.slice(0, MOST_TILES)}
        itemWidth={width * scale}
        keyOf={keyOfTile}
        itemHeight={(height + (isTv ? captionHeight({ hasDetail: true }) : 0)) * scale}
        {...space}
      >
        {(tile, _, focusNode) => (
          <Tile tile={tile} watching={watching} focusNode={focusNode} width={width} height={height} />
        )}
      </Rail>
    </section>
  );
}

function Tile({
  tile,
  watching,
  focusNode,
  ...size
}: {
  tile: ContinueWatchingTile;
  watching: ReturnType<typeof useContinueWatching>;
  focusNode: FocusNode;
  width: number;
  height: number;
}) {
  const { t } = useTranslation();
  const screen = useScreen();
  const layout = useDiscoveryLayout();
  const isTv = layout === 'tv';
  const shown = useShownTitle(titleOfTile(tile), { isWide: true });
  const showOptions = async () => {
    const option = await showTileOptions(screen, tile, shown.label);
    if (option) await watching[option](tile);
  };
  return (
    <div className={styles.tile} data-dimmed={watching.isLaunching || undefined}>
      <PressableSurface
        shape="landscape"
        label={shown.label}
        focusNode={focusNode}
        onTap={watching.isLaunching ? undefined : () => watching.play(tile)}
        onLongPress={() => void showOptions()}
      >
        {() => {
          const card = { tile, shown, isResolving: watching.isResolving(tile) };
          return isTv ? <TvPicture {...card} /> : <Card {...card} {...size} />;
        }}
      </PressableSurface>
      {isTv && <TvCardCaption name={shown.name ?? ''} detail={tileDetail(t, tile)} />}
      {layout === 'desktop' && (
        <button
          type="button"
          className={styles.remove}
          aria-label={t('explorer.removeFromList')}
          onClick={() => void watching.remove(tile)}
        >
          <AppIcon glyph="close" size={18} />
        </button>
      )}
    </div>
  );
}

interface CardProps {
  tile: ContinueWatchingTile;
  shown: TitleLook;
  isResolving: boolean;
}

function TvPicture({ tile: { kind, item }, shown, isResolving }: CardProps) {
  const { t, i18n } = useTranslation();
  const isBegun = kind === 'progress';
  return (
    <TvResumePicture
      title={shown}
      note={isBegun ? remainingTimeLabel(t, item) : nextEpisodeLabel({ t, language: i18n.language }, item)}
      icon={isBegun ? undefined : 'calendar'}
      watched={isBegun ? progressFraction(item) : undefined}
      isBusy={isResolving}
    />
  );
}

function Card({ tile, shown, width, height, isResolving }: CardProps & { width: number; height: number }) {
  const { t, i18n } = useTranslation();
  const { kind, item } = tile;
  return (
    <div className={styles.card} data-kind={kind} style={{ width, height }}>
      <TitlePicture
        title={shown}
        frame="wide"
        width={width}
        height={height}
        className={styles.picture}
        isNamed
      >
        <span className={styles.caption}>
          <h3 dir="auto">{shown.name}</h3>
          <span dir="auto">{tileDetail(t, tile)}</span>
        </span>
      </TitlePicture>
      <span className={styles.pill}>
        <AppIcon glyph={kind === 'progress' ? 'play' : 'calendar'} size={14} />
        {kind === 'progress'
          ? remainingTimeLabel(t, item)
          : nextEpisodeLabel({ t, language: i18n.language }, item)}
      </span>
      {kind === 'progress' && (
        <div className={styles.track}>
          <i style={{ width: `${Math.min(1, progressFraction(item)) * 100}%` }} />
        </div>
      )}
      {isResolving && (
        <div className={styles.veil}>
          <Spinner size={36} label={t('common.loading')} />
        </div>
      )}
    </div>
  );
}

import type { ComponentProps, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { keyOfTitle } from '#core/titles.ts';
import { type NamedTitle, useShownTitle } from '#features/metadata';
import { Rail, RailHeader, useRailSpace } from '#features/posters';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { captionHeight, TvCardCaption } from '#kit/tv_detail/tv_card_caption.tsx';
import { TV_POSTER } from '#kit/tv_detail/tv_rail.tsx';
import styles from './home_poster_rail.module.css';

export type DiscoveryLayout = 'phone' | 'desktop' | 'tv';

const RAIL_LENGTHS = {
  phone: { width: 120, gap: 10 },
  desktop: { width: 150, gap: 14 },
  tv: { width: TV_POSTER.width, gap: 0 },
};
const TEXT_HEIGHT = 46;
const RADIUS = 10;

export function useDiscoveryLayout(): DiscoveryLayout {
  const { isTvDevice } = useKit().device;
  const { isWideLayout } = useLayoutMetrics();
  return isTvDevice ? 'tv' : isWideLayout ? 'desktop' : 'phone';
}

/** The texts below a poster of the home. */
export const CardTexts = ({ title, detail }: { title: string; detail?: ReactNode }) =>
  useDiscoveryLayout() === 'tv' ? (
    <TvCardCaption name={title} detail={detail} />
  ) : (
    <div className={styles.texts}>
      <h3 dir="auto">{title}</h3>
      {detail && <p>{detail}</p>}
    </div>
  );

export interface PosterRailItem extends NamedTitle {
  readonly inPlaylist: boolean;
  /** Shown when the title is not in the playlist. */
  readonly subtitle?: string | null | undefined;
}

/** A titled rail of portrait posters on the home page. Takes no space without items. */
export function HomePosterRail({
  items,
  onTap,
  ...header
}: ComponentProps<typeof RailHeader> & {
  items: readonly PosterRailItem[];
  onTap: (index: number) => void;
}) {
  const layout = useDiscoveryLayout();
  const isTv = layout === 'tv';
  const scale = useTvScaleFactor();
  const { width, gap } = RAIL_LENGTHS[layout];
  const space = useRailSpace({ gap, top: 10, bottom: 0 });
  if (items.length === 0) return null;
  return (
    <section aria-label={header.title}>
      <RailHeader {...header} />
      <Rail
        items={items}
        keyOf={keyOfTitle}
        itemWidth={width * scale}
        itemHeight={(1.5 * width + (isTv ? captionHeight({ hasDetail: true }) : TEXT_HEIGHT)) * scale}
        {...space}
      >
        {(item, index, focusNode) => (
          <PosterRailTile
            item={item}
            height={1.5 * width * scale}
            onTap={() => onTap(index)}
            focusNode={focusNode}
          />
        )}
      </Rail>
    </section>
  );
}

function PosterRailTile({
  item,
  height,
  onTap,
  focusNode,
}: {
  item: PosterRailItem;
  height: number;
  onTap: () => void;
  focusNode: FocusNode;
}) {
  const { t } = useTranslation();
  const isTv = useDiscoveryLayout() === 'tv';
  const shown = useShownTitle(item);
  return (
    <div>
      <PressableSurface
        shape="poster"
        cornerRadius={RADIUS}
        label={shown.label}
        onTap={onTap}
        focusNode={focusNode}
      >
        {() => (
          <div style={{ height, borderRadius: isTv ? 0 : RADIUS }}>
            <TitlePicture title={shown} frame="upright" className={styles.picture} />
          </div>
        )}
      </PressableSurface>
      <CardTexts
        title={shown.name ?? ''}
        detail={
          item.inPlaylist ? (
            <span className={styles.inPlaylist}>{t('discovery.explorer.inPlaylistDot')}</span>
          ) : (
            item.subtitle
          )
        }
      />
    </div>
  );
}

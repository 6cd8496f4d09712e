import { useTranslation } from 'react-i18next';
import { teamColor } from '#features/agenda';
import { Rail } from '#features/posters';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import styles from './explorer_poster_rail.module.css';

export type DiscoveryLayout = 'phone' | 'desktop' | 'tv';

const RAIL_LENGTHS = {
  phone: { width: 120, gap: 10, top: 10, textHeight: 46, radius: 10 },
  desktop: { width: 150, gap: 14, top: 10, textHeight: 46, radius: 10 },
  tv: { width: 150, gap: 20, top: 22, textHeight: 60, radius: 14 },
};

export function useDiscoveryLayout(): DiscoveryLayout {
  const { isTvDevice } = useKit().device;
  const { isWideLayout } = useLayoutMetrics();
  return isTvDevice ? 'tv' : isWideLayout ? 'desktop' : 'phone';
}

interface RailHeaderProps {
  title: string;
  subtitle?: string | null | undefined;
  /** Puts the subtitle under the title instead of after it. */
  stacked?: boolean;
  /** In design units; the page's edge padding by default. */
  sidePadding?: number | undefined;
}

export function RailHeader({ title, subtitle, stacked = false, sidePadding }: RailHeaderProps) {
  const { pageEdgePadding } = useLayoutMetrics();
  const scale = useTvScaleFactor();
  return (
    <h2
      className={styles.header}
      data-size={useDiscoveryLayout()}
      style={{ paddingInline: (sidePadding ?? pageEdgePadding) * scale }}
    >
      {title} {subtitle && <small data-stacked={stacked || undefined}>{subtitle}</small>}
    </h2>
  );
}

/** Fills its parent with the picture, or with the title on a colour of its own when there is none. */
export function ArtworkImage({
  imageUrl,
  title,
  alignment,
}: {
  imageUrl: string | null | undefined;
  title: string;
  alignment?: string;
}) {
  const placeholder = (
    <span
      className={styles.placeholder}
      data-loading={imageUrl ? '' : undefined}
      style={{ '--base': teamColor(title) }}
      aria-hidden
    >
      <span dir="auto">{title}</span>
    </span>
  );
  return (
    <NetworkImage
      address={imageUrl}
      alignment={alignment}
      fallback={placeholder}
      className={styles.artwork}
    />
  );
}

export interface PosterRailItem {
  readonly title: string;
  readonly imageUrl?: string | null | undefined;
  readonly inPlaylist: boolean;
  /** Shown when the title is not in the playlist. */
  readonly subtitle?: string | null | undefined;
}

/** A titled rail of portrait posters on the home page. Takes no space without items. */
export function ExplorerPosterRail({
  items,
  onTap,
  stackSubtitle = false,
  section,
  ...header
}: Omit<RailHeaderProps, 'stacked'> & {
  items: readonly PosterRailItem[];
  onTap: (index: number) => void;
  stackSubtitle?: boolean;
  /** The rail's position in a television page's focus chain. */
  section?: number | undefined;
}) {
  const { t } = useTranslation();
  const layout = useDiscoveryLayout();
  const { pageEdgePadding } = useLayoutMetrics();
  const scale = useTvScaleFactor();
  if (items.length === 0) return null;
  const { width, gap, top, textHeight, radius } = RAIL_LENGTHS[layout];
  const edge = (header.sidePadding ?? pageEdgePadding) * scale;
  return (
    <section aria-label={header.title}>
      <RailHeader {...header} stacked={stackSubtitle && layout !== 'tv'} />
      <Rail
        items={items}
        itemWidth={width * scale}
        itemHeight={(1.5 * width + textHeight) * scale}
        gap={gap * scale}
        padding={{ start: edge, end: edge, top: top * scale }}
        section={section}
      >
        {(item, index, focusNode) => (
          <div className={styles.poster} data-size={layout}>
            <PressableSurface
              shape="poster"
              cornerRadius={radius}
              label={item.title}
              showRing
              onTap={() => onTap(index)}
              focusNode={focusNode}
            >
              {() => (
                <div style={{ height: 1.5 * width * scale, borderRadius: radius * scale }}>
                  <ArtworkImage imageUrl={item.imageUrl} title={item.title} />
                </div>
              )}
            </PressableSurface>
            <h3 dir="auto">{item.title}</h3>
            {item.inPlaylist ? (
              <p className={styles.inPlaylist}>{t('discovery.explorer.inPlaylistDot')}</p>
            ) : (
              item.subtitle && <p>{item.subtitle}</p>
            )}
          </div>
        )}
      </Rail>
    </section>
  );
}

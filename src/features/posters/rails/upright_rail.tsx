/*
 * Builds rails of upright posters whose measures follow one of three layouts. The size of a tile
 * is worked out in design units from the layout, and the rail scales it before handing it to
 * `TitleRail`, which asks for each tile with the focus node that belongs to it. The height
 * reserved there has to hold the poster and the texts below it, so the widths, the text height and
 * the caption must be changed together. Below the name stands the detail that the caller gives, or
 * else the item's own facts.
 */
import type { ComponentProps, ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { keyOfTitle } from '#core/titles.ts';
import { type NamedTitle, useShownTitle } from '#features/metadata';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { captionHeight, TvCardCaption } from '#kit/tv_detail/tv_card_caption.tsx';
import { TV_POSTER } from '#kit/tv_detail/tv_rail.tsx';
import { nameBesideYear } from '#text/title_names.ts';
import { StarRating } from '../tiles/badges.tsx';
import { useRailSpace } from '../tiles/rail.tsx';
import { TitleRail } from '../tiles/title_rail.tsx';
import { RailHeader } from './rail_header.tsx';
import styles from './upright_rail.module.css';

type DiscoveryLayout = 'phone' | 'desktop' | 'tv';

/**
 * The television is decided by the device alone and wins over the width, so a wide television
 * still gives `tv`. Only other devices are split by `isWideLayout`.
 */
export function useDiscoveryLayout(): DiscoveryLayout {
  const { isTvDevice } = useKit().device;
  const { isWideLayout } = useLayoutMetrics();
  return isTvDevice ? 'tv' : isWideLayout ? 'desktop' : 'phone';
}

/** Of a poster, and of the texts below it. A television adds its own. */
const WIDTHS = {
  usual: { phone: 120, desktop: 150, tv: TV_POSTER.width },
  large: { phone: 200, desktop: 250, tv: 206 },
};
const GAPS = { phone: 10, desktop: 14, tv: 0 };
/**
 * In design units, for phone and desktop. The name and the line below it have to fit into this
 * height, because the rail reserves no more.
 */
const TEXT_HEIGHT = 46;

/** The room that an `UprightTile` takes, in design units. */
export function useUprightSize(size: keyof typeof WIDTHS = 'usual') {
  const layout = useDiscoveryLayout();
  const width = WIDTHS[size][layout];
  // The television caption is measured with a detail line even for items that have none, so all
  // tiles of a rail reserve the same height.
  const textHeight = layout === 'tv' ? captionHeight({ hasDetail: true }) : TEXT_HEIGHT;
  // Posters are 2:3, so the height is 1.5 times the width. A usual tile on a phone takes 1.5 * 120
  // + 46 = 226, and a large one on a desktop 1.5 * 250 + 46 = 421.
  return { width, height: 1.5 * width + textHeight, gap: GAPS[layout] };
}

/** The texts below a poster of the home. */
const CardTexts = ({ title, detail }: { title: string; detail?: ReactNode }) =>
  useDiscoveryLayout() === 'tv' ? (
    <TvCardCaption name={title} detail={detail} />
  ) : (
    <div className={styles.texts}>
      <h3 dir="auto">{title}</h3>
      {detail && <p>{detail}</p>}
    </div>
  );

export interface UprightItem extends NamedTitle {
  /** Says so in place of the other facts. */
  readonly inPlaylist?: boolean;
  /** Stands below the name in place of year and rating. */
  readonly subtitle?: string | null | undefined;
  /**
   * Null, undefined and 0 all leave the star out.
   */
  readonly rating?: number | null | undefined;
}

/** A title's whole poster, with all that is said of it below. */
export function UprightTile({
  item,
  onTap,
  onLongPress,
  focusNode,
  detail,
  children,
}: {
  item: UprightItem;
  onTap: () => void;
  onLongPress?: (() => void) | undefined;
  focusNode?: FocusNode | undefined;
  /** Takes the place of what the item says below its name. */
  detail?: ReactNode;
  /** Lies on the poster. */
  children?: ReactNode;
}) {
  // The picture and the spoken label come from this looked-up title, while the facts below the
  // name come from `item` itself.
  const shown = useShownTitle(item);
  const name = shown.name ?? '';
  // True only when `Facts` gets as far as the year and the rating. A `detail` of null counts as
  // given: it leaves the line below the name empty instead of bringing back the facts.
  const hasYear = detail === undefined && !item.inPlaylist && !item.subtitle;
  return (
    <div className={styles.tile}>
      <PressableSurface
        shape="poster"
        cornerRadius={10}
        label={shown.label}
        onTap={onTap}
        onLongPress={onLongPress}
        focusNode={focusNode}
      >
        {() => (
          <div className={styles.poster}>
            <TitlePicture title={shown} frame="upright" className={styles.picture} />
            {children}
          </div>
        )}
      </PressableSurface>
      <CardTexts
        title={hasYear ? nameBesideYear(name, item.year) : name}
        detail={detail === undefined ? <Facts {...item} /> : detail}
      />
    </div>
  );
}

/**
 * The first that applies wins: the playlist mark, then the subtitle, then year and rating. An item
 * in the playlist therefore shows neither its subtitle nor its rating.
 */
function Facts({ inPlaylist, subtitle, year, rating = null }: UprightItem) {
  const { t } = useTranslation();
  if (inPlaylist) return <span className={styles.inPlaylist}>{t('discovery.explorer.inPlaylistDot')}</span>;
  if (subtitle) return subtitle;
  // The double negations turn 0 into false, since React would print a bare 0 as text.
  return (
    <>
      {!!year && <span className={styles.fact}>{year}</span>}
      {!!rating && (
        <span className={styles.fact}>
          <StarRating rating={rating} />
        </span>
      )}
    </>
  );
}

/** A titled rail of posters. Takes no space without items. */
export function UprightRail<Item extends UprightItem>({
  items,
  size,
  isUnordered = false,
  onTap,
  ...header
}: ComponentProps<typeof RailHeader> & {
  items: readonly Item[];
  size?: 'usual' | 'large';
  /** See `TitleRail`. */
  isUnordered?: boolean;
  /**
   * Gets the position in `items` too, so a caller can tell apart entries that look the same.
   */
  onTap: (item: Item, index: number) => void;
}) {
  const scale = useTvScaleFactor();
  const { width, height, gap } = useUprightSize(size);
  const space = useRailSpace({ gap, top: 10, bottom: 0 });
  // Stands after the hooks, because React needs the same hooks in every render, also when a rail
  // gains or loses its items.
  if (items.length === 0) return null;
  // Width and height are multiplied by the same factor, so the picture stays 2:3. With a scale of
  // 2, a usual television poster is twice `TV_POSTER.width` wide.
  const itemWidth = width * scale;
  return (
    <section aria-label={header.title}>
      <RailHeader {...header} />
      <TitleRail
        items={items}
        keyOf={keyOfItem}
        isUnordered={isUnordered}
        pictureSize={{ width: itemWidth, height: 1.5 * itemWidth }}
        itemWidth={itemWidth}
        itemHeight={height * scale}
        {...space}
      >
        {(item, index, focusNode) => (
          <UprightTile item={item} onTap={() => onTap(item, index)} focusNode={focusNode} />
        )}
      </TitleRail>
    </section>
  );
}

/** Two entries of a list may have the same name. */
const keyOfItem = (item: UprightItem) => (item.item ? `${item.kind} ${item.item.id}` : keyOfTitle(item));

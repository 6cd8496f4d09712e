import { useTranslation } from 'react-i18next';
import type { CuratedList } from '#features/metadata';
import { SeeAllButton } from '#kit/controls/small_controls.tsx';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { titleCountText } from '../records/catalogue_records.ts';
import { CollectionPicture } from '../tiles/collection_picture.tsx';
import { Rail, useRailSpace } from '../tiles/rail.tsx';
import styles from './browser_cards.module.css';
import { CardSurface } from './browser_cards.tsx';
import { RailHeader } from './rail_header.tsx';
import { SeeAllCard } from './see_all_card.tsx';

const SEE_ALL = 'all' as const;

/** A rail of curated lists. Takes no space at all without any. */
export function CollectionCarousel({
  collections,
  openCollection,
  seeAll,
}: {
  collections: readonly CuratedList[];
  openCollection: (collection: CuratedList) => void;
  seeAll?: (() => void) | undefined;
}) {
  const { t, i18n } = useTranslation();
  const { isTvDevice } = useKit().device;
  const { isWideLayout, responsiveValue } = useLayoutMetrics();
  const scale = useTvScaleFactor();
  const space = useRailSpace({ gap: 14, top: 14, bottom: 10 });
  if (collections.length === 0) return null;
  const items = seeAll && isTvDevice ? [...collections, SEE_ALL] : collections;
  const width = isTvDevice ? 300 * scale : responsiveValue(300, 340, 380);
  const height = isTvDevice ? 192 * scale : responsiveValue(180, 200, 260);
  return (
    <section
      aria-label={t('explorer.collections')}
      className={styles.rail}
      data-wide={isWideLayout || undefined}
    >
      <RailHeader title={t('explorer.collections')}>
        {seeAll && !isTvDevice && <SeeAllButton label={t('explorer.seeAll')} onTap={seeAll} />}
      </RailHeader>
      <Rail
        items={items}
        keyOf={(list) => (list === SEE_ALL ? list : list.id)}
        itemWidth={width}
        itemHeight={height}
        {...space}
      >
        {(collection, _, focusNode) => {
          if (collection === SEE_ALL)
            return <SeeAllCard glyph="collections" height={height} focusNode={focusNode} onTap={seeAll!} />;
          const { items } = collection;
          const title = i18n.language.startsWith('fr') ? collection.title : collection.titleEn;
          const isOfSeries = items.length > 0 && items.every(({ kind }) => kind === 'series');
          return (
            <CardSurface
              label={title}
              shape="landscape"
              cornerRadius={16}
              width={width}
              height={height}
              focusNode={focusNode}
              onTap={() => openCollection(collection)}
            >
              <CollectionPicture collection={collection} />
              <span className={`${styles.caption} ${styles.large}`}>
                <strong dir="auto">{title}</strong>
                <span className={styles.meta}>
                  {titleCountText(t, items.length, isOfSeries ? 'series' : 'movie')}
                </span>
              </span>
            </CardSurface>
          );
        }}
      </Rail>
    </section>
  );
}

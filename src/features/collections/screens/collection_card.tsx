import { useTranslation } from 'react-i18next';
import { lookOf } from '#core/titles.ts';
import type { CuratedList } from '#features/metadata';
import { CollectionPicture, lookOfCollection, useIsNear } from '#features/posters';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatList } from '#kit/theme/formats.ts';
import { collectionTitle } from '../collection_facts.ts';
import { openCollection } from '../open_collection.tsx';
import styles from './collection_card.module.css';

export function CollectionCard({
  collection,
  index,
  isWide,
}: {
  collection: CuratedList;
  index: number;
  isWide: boolean;
}) {
  const { t, i18n } = useTranslation();
  const screen = useScreen();
  const { box, isNear } = useIsNear();
  const scale = useTvScaleFactor();
  const { items, tags, source } = collection;
  const title = collectionTitle(collection, i18n.language);
  const open = () => {
    lightHaptic();
    void openCollection(screen, collection);
  };
  return (
    <div
      ref={box}
      className={styles.entrance}
      style={{ animationDelay: `${Math.min(360, 30 + 48 * index)}ms` }}
    >
      <PressableSurface
        shape="landscape"
        cornerRadius={isWide ? 18 : 24}
        scrollAlignment={0.5}
        label={title}
        onTap={open}
      >
        {() => (
          <div className={`${styles.card} ${isWide ? styles.wide : ''}`}>
            {isNear && <CollectionPicture collection={collection} />}
            {isWide && isNear && lookOfCollection(collection).backdropUrl && (
              <div className={styles.strip}>
                {items
                  .slice(0, 3)
                  .map(lookOf)
                  .map((look, at) => (
                    <TitlePicture key={at} title={look} frame="fan" width={40 * scale} height={60 * scale} />
                  ))}
              </div>
            )}
            <div className={styles.about}>
              <div>
                {isWide && source && <small>{source}</small>}
                <h2>{title}</h2>
                <p>
                  {t('explorer.collectionTitleCount', { count: items.length })}
                  {tags.length > 0 && ` · ${formatList(t, tags)}`}
                </p>
              </div>
              <span>
                <AppIcon glyph="forward" size={tvScaled(20)} />
              </span>
            </div>
          </div>
        )}
      </PressableSurface>
    </div>
  );
}

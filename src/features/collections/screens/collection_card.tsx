import { useTranslation } from 'react-i18next';
import type { CuratedList } from '#features/metadata';
import { CollectionPicture, collectionBackdrop, useIsNear } from '#features/posters';
import { TvNetworkImage } from '#kit/images/tv_network_image.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatList } from '#kit/theme/formats.ts';
import { collectionTitle, postersOf } from '../collection_facts.ts';
import { openCollection } from '../open_collection.tsx';
import styles from './collection_card.module.css';

const PLACEHOLDERS = ['#2A2D3E, #1A1D2E', '#1E3A5F, #0D1B2A', '#3D2B4F, #1A0F24', '#2B3D35, #141F1A'];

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
          <div
            className={`${styles.card} ${isWide ? styles.wide : ''}`}
            style={{ background: `linear-gradient(135deg, ${PLACEHOLDERS[index % PLACEHOLDERS.length]})` }}
          >
            {isNear && <CollectionPicture collection={collection} />}
            {isWide && isNear && collectionBackdrop(collection) && (
              <div className={styles.strip}>
                {postersOf(items)
                  .slice(0, 3)
                  .map((address, position) => (
                    <TvNetworkImage
                      key={position}
                      address={address}
                      width={40}
                      height={56}
                      cornerRadius={6}
                    />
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

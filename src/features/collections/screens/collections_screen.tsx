import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { CuratedList } from '#features/metadata';
import { FloatingBackButton } from '#kit/controls/floating_back_button.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { EmptyState } from '#kit/panels/panels.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { collectionTags } from '../collection_facts.ts';
import { CollectionCard } from './collection_card.tsx';
import styles from './collections_screen.module.css';
import { TagArtwork } from './tag_artwork.tsx';

interface Filter {
  label: string;
  icon: ReactNode;
  selected: boolean;
  onTap: () => void;
}

export function CollectionsScreen({ collections }: { collections: readonly CuratedList[] }) {
  const { t } = useTranslation();
  const { isWideLayout } = useLayoutMetrics();
  const [selectedTag, setSelectedTag] = useState<string | null>(null);
  const filterOf = (tag: string | null): Filter => ({
    label: tag ?? t('allCollections.all'),
    icon: tag === null ? <AppIcon glyph="all" size="1.3em" /> : <TagArtwork tag={tag} />,
    selected: tag === selectedTag,
    onTap() {
      selectionHaptic();
      setSelectedTag(tag);
    },
  });
  const all = filterOf(null);
  const tags = collectionTags(collections).map(filterOf);
  const shown = collections.filter(({ tags }) => selectedTag === null || tags.includes(selectedTag));

  const cards =
    shown.length > 0 ? (
      // The key makes the cards of a new selection come in again.
      <div key={selectedTag} className={styles.cards}>
        {shown.map((collection, index) => (
          <CollectionCard key={collection.id} collection={collection} index={index} isWide={isWideLayout} />
        ))}
      </div>
    ) : (
      <div className={styles.empty}>
        <EmptyState
          glyph="nothingFound"
          title={t('allCollections.noCollectionsFound')}
          text={t('allCollections.tryAnotherFilter')}
          actions={[{ label: t('allCollections.viewAll'), onPress: all.onTap }]}
        />
      </div>
    );
  return (
    <div className={styles.page}>
      {isWideLayout ? (
        <div className={styles.wide}>
          <Sidebar count={collections.length} all={all} tags={tags} />
          <main className={styles.scroller} data-focus-column>
            {cards}
          </main>
        </div>
      ) : (
        <main className={styles.scroller}>
          <header className={styles.bar}>
            <FloatingBackButton />
            <h1>{t('allCollections.collections')}</h1>
          </header>
          {tags.length > 0 && (
            <div className={styles.chips}>
              {[all, ...tags].map(({ label, icon, selected, onTap }, index) => (
                <button key={index} type="button" aria-pressed={selected} onClick={onTap}>
                  {icon}
                  {label}
                </button>
              ))}
            </div>
          )}
          {cards}
        </main>
      )}
    </div>
  );
}

function Sidebar({ count, all, tags }: { count: number; all: Filter; tags: readonly Filter[] }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <nav className={styles.sidebar} data-focus-column>
      <header>
        <span>
          <AppIcon glyph="collections" size={tvScaled(20)} />
        </span>
        <div>
          <h1>{t('allCollections.collections')}</h1>
          <p>{t('explorer.collectionCount', { count })}</p>
        </div>
      </header>
      <hr />
      <CollectionFilterEntry
        label={t('common.back')}
        icon={<AppIcon glyph="back" size="1.3em" />}
        onTap={() => close()}
      />
      <CollectionFilterEntry autofocus {...all} />
      <hr />
      <h2>{t('allCollections.tags')}</h2>
      <div className={styles.tags}>
        {tags.map((filter) => (
          <CollectionFilterEntry key={filter.label} {...filter} />
        ))}
      </div>
    </nav>
  );
}

const CollectionFilterEntry = ({
  label,
  icon,
  selected,
  onTap,
  autofocus = false,
}: Omit<Filter, 'selected'> & { selected?: boolean; autofocus?: boolean }) => (
  <PressableSurface shape="bare" cornerRadius={12} pressed={selected} autofocus={autofocus} onTap={onTap}>
    {(focused) => (
      <div className={styles.entry} data-selected={selected || undefined} data-focused={focused || undefined}>
        {icon}
        <span>{label}</span>
      </div>
    )}
  </PressableSurface>
);

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChannelMonogram } from '#features/catalogue';
import type { ActorSpotlight } from '#features/metadata';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import { withBreakableMark } from '#text/title_names.ts';
import type { SmartSearchItem } from '../../services/search_hits.ts';
import { useHitFact, useShownHit } from '../search_hooks.ts';
import styles from './hit_sections.module.css';
import { SearchSection, Strip } from './search_section.tsx';

interface HitsProps {
  items: readonly SmartSearchItem[];
  onTap: (item: SmartSearchItem) => void;
}

const COLLAPSED_CHANNELS = 4;
const TILES_IN_VIEW = 8;

function useExpansion(isOffered: boolean) {
  const { t } = useTranslation();
  const [isExpanded, setIsExpanded] = useState(false);
  const action = {
    label: t(isExpanded ? 'search.showLess' : 'search.seeAll'),
    onTap: () => setIsExpanded(!isExpanded),
  };
  return { isExpanded: isExpanded && isOffered, action: isOffered ? action : undefined };
}

export function BestMatchCard({ item, onHit }: { item: SmartSearchItem; onHit: HitsProps['onTap'] }) {
  const { t } = useTranslation();
  const kind = t(item.kind === 'series' ? 'search.seriesOne' : 'search.movieOne');
  const shown = useShownHit(item);
  const fact = useHitFact(item, shown.name);
  return (
    <PressableSurface shape="list" showRing cornerRadius={18} onTap={() => onHit(item)}>
      {() => (
        <div className={styles.best}>
          <span className={styles.poster} style={{ width: 84 }}>
            <TitlePicture title={shown} frame="upright" width={84} height={126} isNamed />
          </span>
          <div>
            <small>{t('search.bestMatch')}</small>
            <b dir="auto">{shown.name}</b>
            <p>{formatLine([kind, fact])}</p>
            <span className={styles.pill}>
              <AppIcon glyph="play" size="1.3em" />
              {t('search.openDetail')}
            </span>
          </div>
        </div>
      )}
    </PressableSurface>
  );
}

function HitFact({ item, name }: { item: SmartSearchItem; name: string }) {
  const fact = useHitFact(item, name);
  return fact && <small dir="auto">{fact}</small>;
}

function SearchPosterTile({
  item,
  width,
  isInView,
}: {
  item: SmartSearchItem;
  width: number | undefined;
  isInView: boolean;
}) {
  const shown = useShownHit(item, isInView);
  return (
    <div className={styles.tile} style={{ width }}>
      <span className={styles.poster} style={{ width }}>
        <TitlePicture title={shown} frame="upright" width={width} height={width && 1.5 * width} />
      </span>
      {/* A narrow tile breaks "Dune (1984)" before its bracket. */}
      <p dir="auto">{withBreakableMark(shown.name)}</p>
      <HitFact item={item} name={shown.name} />
    </div>
  );
}

export function SearchPosterSection({ title, items, onTap }: HitsProps & { title: string }) {
  const { isExpanded, action } = useExpansion(items.length >= 4);
  if (items.length === 0) return null;
  const width = isExpanded ? undefined : 108;
  const tiles = items.map((item, at) => (
    <PressableSurface key={item.id} cornerRadius={10} onTap={() => onTap(item)}>
      {() => <SearchPosterTile item={item} width={width} isInView={isExpanded || at < TILES_IN_VIEW} />}
    </PressableSurface>
  ));
  return (
    <SearchSection title={title} note={items.length} action={action}>
      {isExpanded ? <div className={styles.grid}>{tiles}</div> : <Strip>{tiles}</Strip>}
    </SearchSection>
  );
}

export function SearchChannelSection({ items, onTap }: HitsProps) {
  const { t } = useTranslation();
  const { isExpanded, action } = useExpansion(items.length > COLLAPSED_CHANNELS);
  if (items.length === 0) return null;
  return (
    <SearchSection title={t('navigation.liveTv')} note={items.length} action={action}>
      <ChannelRows items={isExpanded ? items : items.slice(0, COLLAPSED_CHANNELS)} onTap={onTap} />
    </SearchSection>
  );
}

export const ChannelRows = ({ items, onTap }: HitsProps) =>
  items.map((item) => (
    <PressableSurface shape="list" showRing key={item.id} cornerRadius={12} onTap={() => onTap(item)}>
      {() => (
        <div className={styles.channel}>
          <span className={styles.logo}>
            <NetworkImage
              address={item.image}
              width={52}
              height={34}
              fit="contain"
              fallback={<ChannelMonogram channel={{ name: item.title }} width={52} height={34} />}
              loading={null}
            />
          </span>
          <div>
            <b dir="auto">{item.title}</b>
            <HitFact item={item} name={item.title} />
          </div>
          <AppIcon glyph="play" size="1.6em" />
        </div>
      )}
    </PressableSurface>
  ));

export function SearchActorsStrip({
  actors,
  onActor,
}: {
  actors: readonly ActorSpotlight[];
  onActor: (actor: ActorSpotlight) => void;
}) {
  const { t } = useTranslation();
  if (actors.length === 0) return null;
  return (
    <SearchSection title={t('search.actors')} note={actors.length}>
      <Strip>
        {actors.map((actor) => (
          <PressableSurface key={actor.actorId} cornerRadius={12} onTap={() => onActor(actor)}>
            {() => (
              <div className={styles.actor}>
                <NetworkImage
                  address={actor.actorPhoto}
                  width={72}
                  height={72}
                  className={styles.photo}
                  fallback={<AppIcon glyph="person" size={32} className={styles.centred} />}
                />
                <p>{actor.actorName}</p>
              </div>
            )}
          </PressableSurface>
        ))}
      </Strip>
    </SearchSection>
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { lookOf, type TitleLook } from '#core/titles.ts';
import type { FavouriteItem, TeamResult } from '#features/library';
import type { BackendTitle } from '#features/metadata';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useIsInsideAppSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { useHold } from '#kit/pressable/hold.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import styles from './favourite_tiles.module.css';

type Size = readonly [width: number, height: number];
/** The picture of a title, an actor or a team. */
type Face =
  | { readonly shape: 'poster'; readonly title: TitleLook }
  | { readonly shape: 'star' | 'team'; readonly address: string | null | undefined };

export const faceOf = (item: FavouriteItem): Face =>
  item.kind === 'actor'
    ? { shape: 'star', address: item.posterUrl }
    : { shape: 'poster', title: lookOf(item) };

interface CardProps {
  item: FavouriteItem;
  isFavourite: boolean;
  onTap: () => void;
  onToggleFavourite: () => void;
}

const PLACEHOLDERS = { star: 'person', team: 'shield' } as const;
const OWN_SIZES: Record<'phone' | 'wide', Record<Face['shape'], Size>> = {
  phone: { poster: [90, 120], star: [90, 90], team: [60, 60] },
  wide: { poster: [110, 150], star: [110, 110], team: [60, 60] },
};

function Picture({ face, size: [width, height] }: { face: Face; size: Size }) {
  const box = { width, height };
  if (face.shape === 'poster')
    return <TitlePicture title={face.title} frame="upright" {...box} className={styles.picture} />;
  return (
    <NetworkImage
      address={face.address}
      {...box}
      className={`${styles.picture} ${face.shape === 'star' ? styles.round : ''}`}
      fallback={
        <AppIcon
          glyph={PLACEHOLDERS[face.shape]}
          size={Math.min(32, width / 2)}
          className={styles.placeholder}
        />
      }
    />
  );
}

function Heart({ item, isFavourite, onToggleFavourite, size }: Omit<CardProps, 'onTap'> & { size: number }) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      className={styles.heart}
      aria-label={t('favorites.toggleNamed', { name: item.title })}
      aria-pressed={isFavourite}
      onClick={onToggleFavourite}
    >
      <AppIcon glyph={isFavourite ? 'favouriteOn' : 'favouriteOff'} size={size} />
    </button>
  );
}

/**
 * One of the viewer's own favourites. A long press removes it, as does the badge that a
 * mouse or keyboard reveals.
 */
export function RemovableFavouriteTile({
  face,
  name,
  label = name,
  onTap,
  onRemove,
}: {
  face: Face;
  name: string;
  /** What a screen reader says, if that is not the name. */
  label?: string | undefined;
  onTap: () => void;
  onRemove: () => void;
}) {
  const { t } = useTranslation();
  const isWide = useIsInsideAppSheet();
  const size = OWN_SIZES[isWide ? 'wide' : 'phone'][face.shape];
  const hold = useHold(onRemove);
  return (
    <li className={styles.own} style={{ width: Math.max(size[0], 76) }}>
      <button type="button" className={styles.column} aria-label={label} onClick={onTap} {...hold}>
        <Picture face={face} size={size} />
        <span
          className={`${styles.name} ${isWide && face.shape === 'poster' ? styles.overlaid : ''}`}
          dir="auto"
        >
          {name}
        </span>
      </button>
      <button
        type="button"
        className={styles.remove}
        aria-label={t('favorites.removeNamed', { name: label })}
        onClick={onRemove}
      >
        <AppIcon glyph="close" size={12} />
      </button>
    </li>
  );
}

export function FavouriteResultCard({ onTap, ...heart }: CardProps) {
  const { t } = useTranslation();
  const { item, isFavourite } = heart;
  const isStar = item.kind === 'actor';
  return (
    <div className={styles.result} data-favourite={isFavourite || undefined}>
      <button type="button" className={styles.line} onClick={onTap}>
        <Picture face={faceOf(item)} size={isStar ? [48, 48] : [42, 62]} />
        <Texts title={item.title} subtitle={isStar ? (item.overview ?? t('favorites.artist')) : item.year} />
      </button>
      <Heart {...heart} size={20} />
    </div>
  );
}

export function TeamResultCard({
  team,
  isFavourite,
  onAdd,
}: {
  team: TeamResult;
  isFavourite: boolean;
  onAdd: () => Promise<void>;
}) {
  const [isAdding, setIsAdding] = useState(false);
  const add = async () => {
    setIsAdding(true);
    await onAdd();
    setIsAdding(false);
  };
  return (
    <div className={styles.result} data-favourite={isFavourite || undefined}>
      <button
        type="button"
        className={styles.line}
        disabled={isFavourite || isAdding}
        onClick={() => void add()}
      >
        <Picture face={{ shape: 'team', address: team.teamLogo }} size={[48, 48]} />
        <Texts title={team.teamName} subtitle={team.league} />
        <i className={styles.mark}>
          <AppIcon glyph={isFavourite ? 'check' : 'add'} size={20} />
        </i>
      </button>
    </div>
  );
}

const Texts = ({ title, subtitle }: { title: string; subtitle: string | number | null }) => (
  <span className={styles.texts}>
    <strong dir="auto">{title}</strong> <small>{subtitle}</small>
  </span>
);

export function FavouritePosterCard({ onTap, ...heart }: CardProps & { item: BackendTitle }) {
  const { item, isFavourite } = heart;
  const { formatDecimal } = useFormats();
  return (
    <div className={styles.posterCard} data-favourite={isFavourite || undefined}>
      <button type="button" className={styles.column} onClick={onTap}>
        <Picture face={faceOf(item)} size={[130, 175]} />
        <Texts title={item.title} subtitle={item.year} />
      </button>
      {!!item.rating && item.rating > 0 && (
        <span className={styles.rating}>
          <AppIcon glyph="star" size={10} colour="#ffca28" />
          {formatDecimal(item.rating)}
        </span>
      )}
      <Heart {...heart} size={14} />
    </div>
  );
}

export const FavouriteStarCard = ({ onTap, ...heart }: CardProps) => (
  <div className={styles.starCard} data-favourite={heart.isFavourite || undefined}>
    <button type="button" className={styles.column} onClick={onTap}>
      <Picture face={faceOf(heart.item)} size={[72, 72]} />
      <span className={styles.name} dir="auto">
        {heart.item.title}
      </span>
    </button>
    <Heart {...heart} size={12} />
  </div>
);

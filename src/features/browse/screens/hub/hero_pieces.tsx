/*
 * The parts from which heroes are built: the logo or name of the title, the two action buttons,
 * and a finished card for a platform's page. The logo goes through `useNetworkImage`, and the name
 * stands in for it until it is there. `HeroActionButtons` joins a button that opens the title with
 * one that saves it through `useMyList`. `PlatformHeroCard` combines these pieces with the
 * artwork; `HeroTitleArt` is for heroes whose title changes in place.
 */
import { AnimatePresence, motion } from 'motion/react';
import { useTranslation } from 'react-i18next';
import { newBookmark, useWatchLater } from '#features/library';
import { BadgeBox, type PlatformStyle, PressableCard, RatingChip } from '#features/posters';
import { useNetworkImage } from '#kit/images/use_network_image.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { nameBesideYear } from '#text/title_names.ts';
import { catalogueItemKey, type HubEntry } from '../../hub_data/hub.ts';
import { HeroArtwork } from './hero_artwork.tsx';
import styles from './hero_pieces.module.css';
import { type CatalogueActions, entryMetaLine } from './hub_records.ts';

interface TitleArtProps {
  /**
   * With null or undefined there is no logo to load, and the name is shown in its place.
   */
  logoUrl: string | null | undefined;
  width: number;
  height: number;
  alignment?: 'center' | 'start';
  fallbackFontSize: number;
}

/** The title's logo, or its name in large type until it has loaded. Sits at the bottom of its box. */
export function TitleArt({
  title,
  year,
  logoUrl,
  width,
  height,
  alignment = 'start',
  fallbackFontSize,
}: TitleArtProps & { title: string; year: number | null | undefined }) {
  const name = nameBesideYear(title, year);
  // `place` is empty until the logo can be shown, and the heading fills the box meanwhile. Both
  // have the same box, so the swap does not move what is around it.
  const { place } = useNetworkImage(logoUrl, { width, height, fit: 'contain' });
  return (
    <div className={styles.art} style={{ width, height, justifyContent: alignment, textAlign: alignment }}>
      {place ? (
        <img src={place} alt={name} draggable={false} />
      ) : (
        <h2 style={{ fontSize: fallbackFontSize }}>
          <bdi>{name}</bdi>
        </h2>
      )}
    </div>
  );
}

/** `TitleArt` that cross-fades when the title or its logo changes. */
export function HeroTitleArt({
  entry,
  nextLogoUrl,
  ...art
}: TitleArtProps & {
  entry: HubEntry;
  /** Loaded in advance, so that the next title does not appear without its name. */
  nextLogoUrl: string | null | undefined;
}) {
  // The result is not used; the call is there to start the loading. Width, height and fit are the
  // same as in `TitleArt`, so the picture is asked for just as it will be when its turn comes.
  useNetworkImage(nextLogoUrl, { width: art.width, height: art.height, fit: 'contain' });
  // The key joins title and logo, so a change of either mounts a new element that fades in over
  // 0.6 seconds while the old one fades out. A logo address that goes from undefined to null
  // leaves the key as it was. `initial={false}` spares the first title the fade.
  return (
    <div className={styles.fading}>
      <AnimatePresence initial={false}>
        <motion.div
          key={`${catalogueItemKey(entry.entry)}:${art.logoUrl ?? ''}`}
          initial={{ opacity: 0 }}
          animate={{ opacity: 1 }}
          exit={{ opacity: 0 }}
          transition={{ duration: 0.6 }}
        >
          <TitleArt title={entry.title} year={entry.year} {...art} />
        </motion.div>
      </AnimatePresence>
    </div>
  );
}

/** The second button of a hero. */
export function useMyList(shown: HubEntry): { glyph: Glyph; label: string; toggle: () => void } {
  const { t } = useTranslation();
  const { isBookmarked, toggleWatchLater } = useWatchLater(newBookmark(shown, shown.entry.id), {
    name: shown.title,
  });
  // Glyph and label depend on the same flag, so they change together, and the label names the
  // present state once the title is saved. `toggle` works in both directions.
  return {
    glyph: isBookmarked ? 'watchLaterOn' : 'watchLaterOff',
    label: t(isBookmarked ? 'playerControls.saved' : 'playerControls.toWatch'),
    toggle: () => void toggleWatchLater(),
  };
}

export function HeroActionButtons({
  entry,
  actions,
  height,
  fontSize,
  stretch = false,
}: {
  entry: HubEntry;
  actions: Pick<CatalogueActions, 'openTitle'>;
  height: number;
  fontSize: number;
  stretch?: boolean;
}) {
  // The primary button does not start playback itself. It hands the title to `openTitle`, just as
  // the button over the artwork in `PlatformHeroCard` does.
  const { t } = useTranslation();
  const myList = useMyList(entry);
  return (
    <div className={`${styles.actions} ${stretch ? styles.stretch : ''}`} style={{ height, fontSize }}>
      <HeroButton
        glyph="play"
        label={t('common.watch')}
        onTap={() => actions.openTitle(entry.entry)}
        isPrimary
      />
      <HeroButton glyph={myList.glyph} label={myList.label} onTap={myList.toggle} />
    </div>
  );
}

/** Takes its height and font size from the row that it is in. */
export const HeroButton = ({
  glyph,
  label,
  onTap,
  isPrimary = false,
}: {
  glyph: Glyph;
  label: string;
  onTap: () => void;
  isPrimary?: boolean;
}) => (
  <PressableCard
    label={label}
    onTap={onTap}
    className={`${styles.button} ${isPrimary ? styles.primary : ''}`}
  >
    <span className={styles.buttonContent}>
      <AppIcon glyph={glyph} size="1.3em" />
      <span>{label}</span>
    </span>
  </PressableCard>
);

/** The featured title at the top of a platform's page. */
export function PlatformHeroCard({
  entry,
  logoUrl,
  style,
  height,
  genreNames,
  actions,
}: {
  entry: HubEntry;
  logoUrl: string | null | undefined;
  style: PlatformStyle;
  height: number;
  genreNames: ReadonlyMap<number, string>;
  actions: Pick<CatalogueActions, 'openTitle'>;
}) {
  const { t } = useTranslation();
  // A height of exactly 300 still gets the small art. At 400 the logo's box is 420 by 130, and a
  // name without a logo is set in 40 pixels.
  const art =
    height > 300
      ? { width: 420, height: 130, fallbackFontSize: 40 }
      : { width: 220, height: 70, fallbackFontSize: 24 };
  // The empty button that opens the title is a sibling of the action buttons, because HTML allows
  // no button inside another; `aria-label` gives it a name. `HeroArtwork` is given no provider's
  // backdrop here, so its default of null applies and not undefined, which would mean that one is
  // still being asked for.
  return (
    <div className={styles.featured} style={{ height, boxShadow: `0 26px 54px -16px ${style.glow}` }}>
      <HeroArtwork entry={entry} className={styles.featuredPicture} />
      <button
        type="button"
        className={styles.open}
        aria-label={entry.title}
        onClick={() => actions.openTitle(entry.entry)}
      />
      <BadgeBox colour="#00000080" cornerRadius={8} padding={[10, 5]} className={styles.feature}>
        {t('catalog.hubFeature', { platform: style.displayName })}
      </BadgeBox>
      <div className={styles.about}>
        <TitleArt title={entry.title} year={entry.year} logoUrl={logoUrl} {...art} />
        <p>
          {!!entry.rating && <RatingChip rating={entry.rating} fontSize={12} />}
          <span>{entryMetaLine(t, entry, genreNames)}</span>
        </p>
        <HeroActionButtons entry={entry} actions={actions} height={40} fontSize={15} />
      </div>
    </div>
  );
}

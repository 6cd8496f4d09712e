/*
 * Small building blocks for showing cast and trivia: portraits, a badge, a trivia card, the top
 * bar chip and lines about an actor. They keep no state and change nothing themselves. Data
 * arrives through props, and a tap on the chip goes back through `onTap`.
 */
import { useTranslation } from 'react-i18next';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { formatList } from '#kit/theme/formats.ts';
import type { XrayCastEntry } from '#provider/catalogue/media_credits.ts';
import styles from './xray_pieces.module.css';
import { shortCastName, type XRaySection } from './xray_sections.ts';

/** A photo or poster that fills its parent, with an icon while there is none. */
export const XRayPortrait = ({
  address,
  glyph = 'person',
}: {
  /**
   * Null, undefined and blank addresses all become null, so the fallback icon is shown instead of
   * a request for an empty address.
   */
  address?: string | null | undefined;
  glyph?: Glyph;
}) => (
  <NetworkImage
    address={address?.trim() || null}
    className={styles.portrait}
    fallback={<AppIcon glyph={glyph} size="45%" />}
  />
);

/** `size` is a CSS length. */
export const XRayAvatar = ({ address, size }: { address: string | null; size: string }) => (
  <span className={styles.avatar} style={{ width: size, height: size }}>
    <XRayPortrait address={address} />
  </span>
);

export function XRayBadge() {
  const { t } = useTranslation();
  return (
    <span className={styles.badge}>
      <AppIcon glyph="xRay" size="1.2em" />
      {t('playerControls.xrayPause.badge')}
    </span>
  );
}

/**
 * Chips replace the text when a section has them. Repeated chips are removed first, because each
 * chip is its own React key, and then at most 12 remain: 15 keywords with two repeats leave 13, of
 * which 12 are shown. `bdi` keeps text in another writing direction from disturbing its
 * surroundings.
 */
export function XRaySectionCard({ section }: { section: XRaySection }) {
  const { t } = useTranslation();
  const { title, text, glyph, isQuote, chips, detail } = section;
  return (
    <div className={styles.section}>
      <i>
        <AppIcon glyph={glyph} size="1.25em" />
      </i>
      <div>
        <h4>{title}</h4>
        {chips ? (
          <ul>
            {[...new Set(chips)].slice(0, 12).map((chip) => (
              <li key={chip}>{chip}</li>
            ))}
          </ul>
        ) : (
          <p>
            <bdi>{isQuote ? <em>{t('playerControls.xrayPause.quote', { text })}</em> : text}</bdi>
          </p>
        )}
        {detail && <small>{detail}</small>}
      </div>
    </div>
  );
}

/**
 * How many people the chip names. The others are only counted, though a fourth portrait may
 * appear.
 */
const NAMED = 3;

/** The entry to X-Ray in the phone's top bar. */
export function XRayCastChip({ cast, onTap }: { cast: readonly XrayCastEntry[]; onTap: () => void }) {
  const { t } = useTranslation();
  // Ten people give 7 others, and four give 1, which has its own singular text. Three or fewer
  // give zero or less, and neither text is shown.
  const count = cast.length - NAMED;
  // Comes after the hook, since hooks must run in the same order whether or not there is a cast.
  if (cast.length === 0) return null;
  return (
    <button type="button" className={styles.chip} onClick={onTap}>
      {cast.slice(0, 4).map(({ profileUrl }, index) => (
        <XRayAvatar key={index} address={profileUrl} size="26px" />
      ))}
      <p>
        <b>{formatList(t, cast.slice(0, NAMED).map(shortCastName))}</b>{' '}
        {count === 1 && t('playerControls.xrayPause.othersOne')}
        {count > 1 && t('playerControls.xrayPause.others', { count })}
      </p>
      <AppIcon glyph="xRay" size={16} colour="var(--light-accent-colour)" />
    </button>
  );
}

/** Who plays the role, and what else they are known for. */
export function XRayActorLines({ member, alsoIn }: { member: XrayCastEntry; alsoIn: readonly string[] }) {
  const { t } = useTranslation();
  // Both keys are picked together so that the two sentences agree in gender. Any other value of
  // `gender` gets the neutral pair.
  const [playedBy, knownFor] =
    member.gender === 'female'
      ? (['playedByFemale', 'knownForFemale'] as const)
      : member.gender === 'male'
        ? (['playedByMale', 'knownForMale'] as const)
        : (['playedBy', 'alsoIn'] as const);
  // The marker splits the sentence where the name goes, so that the name can be bold.
  const [before, ...after] = t(`playerControls.xrayPause.${playedBy}`, { actor: '\0' }).split('\0');
  // The first line is dropped without a character name, because the heading of the character view
  // then already shows the actor. Joining the rest with an empty string also copes with a
  // translation that has no marker.
  return (
    <>
      {member.character?.trim() && (
        <p>
          {before}
          <b>{member.name}</b>
          {after.join('')}
        </p>
      )}
      {alsoIn.length > 0 && (
        <p>{t(`playerControls.xrayPause.${knownFor}`, { titles: formatList(t, alsoIn) })}</p>
      )}
    </>
  );
}

/**
 * Expects a count above zero: the character view leaves the heading out for an empty list.
 */
export function XRayPlaylistHeading({ count }: { count: number }) {
  const { t } = useTranslation();
  return (
    <h3 className={styles.playlistHeading}>
      {t('playerControls.xrayPause.inYourPlaylist')}
      <small>{t('playerControls.xrayPause.readyCount', { count })}</small>
    </h3>
  );
}

/*
 * Supplies the parts that show a tile's picture and whether it is followed: the avatar, the state
 * pill and the side panel that combines both. They take their data from the tile and keep no
 * state. Whether a tile is followed is decided in one function here, so pill, check mark and
 * pressed state agree.
 */
import { useTranslation } from 'react-i18next';
import { initialsOf } from '#kit/focus/tv_controls.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { SportFieldBackdrop, SportsImage } from '../cards/crests.tsx';
import { needsDarkBadgeTile } from '../data/crests/built_in_badges.ts';
import type { FollowTileData } from './follow_tiles.ts';
import styles from './follow_views.module.css';

/** A player's photo, or a crest on a ground that suits it. */
export function FollowAvatar({
  tile: { badgeUrl, isPlayer, name, externalId },
  size,
  square = false,
  followed = false,
  busy = false,
  fillsParent = false,
}: {
  tile: FollowTileData;
  /**
   * The unscaled width of the avatar. It is also the base for the picture, the initials and the
   * person icon, so they grow together.
   */
  size: number;
  /** Takes the parent's size. `size` then only measures the crest. */
  fillsParent?: boolean;
  square?: boolean;
  /**
   * Adds the check mark. It is passed in rather than read from the tile, so places that show a
   * pill can leave it out.
   */
  followed?: boolean;
  busy?: boolean;
}) {
  // A player gets grey whatever the name or id. The badge check matters for crests alone and turns
  // the ground blue for those that need a dark one.
  const ground = isPlayer ? 'grey' : needsDarkBadgeTile(externalId, name) ? 'blue' : 'light';
  // A crest takes 70% of the size to leave a margin: at 64 it is 44.8 wide and its initials are
  // about 23 high. A photo fills the whole ground and is aligned near its top edge, so that
  // cropping takes more from the bottom than from the head.
  return (
    <span
      className={styles.avatar}
      data-ground={ground}
      data-square={square || undefined}
      data-followed={followed || undefined}
      style={{ width: fillsParent ? '100%' : tvScaled(size) }}
    >
      <span className={styles.picture}>
        <SportsImage
          address={badgeUrl}
          width={isPlayer ? size : size * 0.7}
          fit={isPlayer ? 'cover' : 'contain'}
          alignment={isPlayer ? '50% 15%' : 'center'}
          style={isPlayer ? { width: '100%', height: '100%' } : {}}
          fallback={
            isPlayer ? (
              <AppIcon glyph="person" size={tvScaled(size * 0.45)} />
            ) : (
              <span aria-hidden className={styles.initials} style={{ fontSize: tvScaled(size * 0.36) }}>
                {initialsOf(name)}
              </span>
            )
          }
        />
        {busy && (
          <span className={styles.veil}>
            <Spinner size={20} />
          </span>
        )}
      </span>
      {followed && (
        <span className={styles.check}>
          <AppIcon glyph="check" size="65%" />
        </span>
      )}
    </span>
  );
}

/**
 * Shows the state and is not a button itself; the surface around it or the focused tile takes the
 * press.
 */
export function FollowStatePill({ followed }: { followed: boolean }) {
  const { t } = useTranslation();
  return (
    <span className={styles.pill} data-followed={followed || undefined}>
      <AppIcon glyph={followed ? 'check' : 'add'} size="1.2em" />
      {t(followed ? 'discovery.follow.followed' : 'discovery.follow.follow')}
    </span>
  );
}

/** Describes the tile that has the remote's focus. */
export function FollowFocusPanel({ tile }: { tile: FollowTileData | undefined }) {
  const { t } = useTranslation();
  // There is no tile when a search shows no results. The check has to follow the hook, because
  // hooks must run in the same order on each render.
  if (!tile) return null;
  // Competitions and teams get a square avatar here and players a round one. The avatar has no
  // check mark, since the pill below states it.
  return (
    <aside className={styles.panel}>
      <div className={styles.art}>
        <SportFieldBackdrop sport={tile.sport}>
          <FollowAvatar tile={tile} size={110} square={!tile.isPlayer} />
        </SportFieldBackdrop>
      </div>
      <div className={styles.about}>
        <h2 dir="auto">{tile.name}</h2>
        <p>{tile.subtitle}</p>
        <FollowStatePill followed={isTileFollowed(tile)} />
        <small>{t('discovery.follow.tvAsideNote')}</small>
      </div>
    </aside>
  );
}

/** A search result can say that it is followed although the list of follows could not be loaded. */
export const isTileFollowed = ({ follow, request }: FollowTileData) => follow !== null || !!request?.followed;

/*
 * Draws crests, competition badges and channel logos, each with a substitute for a picture that
 * can't be shown. Network pictures go through `SportsImage`, which resolves the address and
 * applies the television scale; the components around it pick the address and supply the fallback.
 * A team falls back to a coloured shield with its initials, a competition or channel to a glyph.
 * An event lacking one of its teams is shown by its competition's badge instead of a pair of
 * crests.
 */
import type { CSSProperties, ReactNode } from 'react';
import { useCatalogue } from '#features/catalogue';
import { liveChannelLogo } from '#features/live';
import { initialsOf } from '#kit/focus/tv_controls.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { tvScaled, useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { CrestShieldPainter } from '#kit/painters/painters.tsx';
import { SportFieldPainter } from '#kit/painters/sport_field.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda, useCrests } from '../agenda_services.ts';
import { needsDarkBadgeTile } from '../data/crests/built_in_badges.ts';
import type { Followable } from '../data/crests/team_crest_cache.ts';
import { teamsDirection } from '../data/event_presentation.ts';
import type { SportsEvent } from '../data/records.ts';
import styles from './crests.module.css';
import { sportIcon } from './sport_icon.ts';
import { teamColor } from './team_color.ts';

// All sizes in this file are design units: the components scale themselves on a television.

type Maybe = string | null | undefined;
/**
 * Gives CSS lengths for styles. Components that take numbers are multiplied by `useTvScaleFactor`
 * instead; using both on one size would scale it twice.
 */
const square = (size: number) => ({ width: tvScaled(size), height: tvScaled(size) });

interface SportsImageProps {
  address: Maybe;
  width: number;
  height?: number;
  fit?: 'cover' | 'contain';
  alignment?: string;
  fallback?: ReactNode;
  style?: CSSProperties;
}

/**
 * Without a height the picture is square. The address is passed through `sportsImageUrl` here, so
 * callers hand over the plain one. Fallback, alignment and style go to `NetworkImage` unchanged,
 * which means that lengths inside them must already be scaled.
 */
export function SportsImage({ address, width, height = width, fit = 'contain', ...image }: SportsImageProps) {
  const { crests } = useAgenda();
  const scale = useTvScaleFactor();
  return (
    <NetworkImage
      {...image}
      address={crests.sportsImageUrl(address)}
      width={width * scale}
      height={height * scale}
      fit={fit}
      className={styles.centred}
      gapless
    />
  );
}

/** The stand-in for a missing crest: a shield in the team's colour, with its initials. */
export function TeamBadge({ size, sport, team }: { size: number; sport?: Maybe; team?: Maybe }) {
  // The shield's painter takes a number, the texts take CSS lengths, hence the two ways of
  // scaling. At a size of 50 the initials are 18 high; without a team name a sport glyph of 21
  // takes their place.
  const scale = useTvScaleFactor();
  return (
    <span className={styles.stack} style={square(size)}>
      <CrestShieldPainter colour={teamColor(team)} width={size * scale} />
      {team ? (
        <span aria-hidden className={styles.initials} style={{ fontSize: tvScaled(size * 0.36) }}>
          {initialsOf(team)}
        </span>
      ) : (
        <AppIcon glyph={sportIcon(sport)} size={tvScaled(size * 0.42)} colour="#ffffffeb" />
      )}
    </span>
  );
}

interface TeamCrestImageProps {
  address: Maybe;
  size: number;
  sport?: Maybe;
  team?: Maybe;
  glow?: boolean;
}

/**
 * The fallback shield is a little smaller than the crest, and the glow follows the size: at 50 the
 * shield is 45, and the shadow lies 4 lower with a blur of 5.
 */
export const TeamCrestImage = ({ address, size, sport, team, glow = false }: TeamCrestImageProps) => (
  <SportsImage
    address={address}
    width={size}
    fallback={<TeamBadge size={size * 0.9} sport={sport} team={team} />}
    style={
      glow ? { filter: `drop-shadow(0 ${tvScaled(size * 0.08)} ${tvScaled(size * 0.1)} #ff000059)` } : {}
    }
  />
);

/** The crest of one side of an event: its own, or one that the device knows. */
export function EventCrest({
  event,
  side,
  ...image
}: { event: SportsEvent; side: 'home' | 'away' } & Pick<TeamCrestImageProps, 'size' | 'glow'>) {
  // Offers the event's own badge address together with the team's name and sport, by which a known
  // crest can be looked up. `side` selects both the name and the matching `homeBadgeUrl` or
  // `awayBadgeUrl`, so the two can't get mixed up.
  const address = useCrests().teamBadgeUrl(event[side], event.sport, event[`${side}BadgeUrl`]);
  return <TeamCrestImage {...image} address={address} sport={event.sport} team={event[side]} />;
}

export function FollowCrest({ follow, size }: { follow: Followable; size: number }) {
  const address = useCrests().followBadgeUrl(follow);
  return <TeamCrestImage address={address} size={size} sport={follow.sport} team={follow.name} />;
}

interface CrestPairProps {
  event: SportsEvent;
  size: number;
  /** A negative gap makes the crests overlap. */
  gap: number;
  glow?: boolean;
  /** The size of the competition's badge, which stands in when the event has no two teams. */
  badgeSize?: number;
}

export function CrestPair({ event, size, gap, glow = false, badgeSize = size }: CrestPairProps) {
  // One missing name is enough to give up the pair, because a single crest would not describe the
  // event. `badgeSize` equals `size` unless the caller sets it.
  if (!event.home || !event.away) return <CompetitionBadge event={event} size={badgeSize} />;
  // The home crest comes first in the markup in every case; `dir` decides on which side it
  // appears.
  return (
    <span className={styles.pair} dir={teamsDirection(event)} style={{ '--gap': tvScaled(gap) }}>
      <EventCrest event={event} side="home" size={size} glow={glow} />
      <EventCrest event={event} side="away" size={size} glow={glow} />
    </span>
  );
}

/** The logo of a channel of the playlist. */
export function ChannelLogoBox({
  streamId,
  width,
  height,
}: {
  streamId: number;
  width: number;
  height: number;
}) {
  // The address also decides the background: a logo gets a near-white tile, while the fallback
  // glyph stands on none. At a height of 20 the glyph is 19 and the corners are rounded by 4.4.
  const address = useNotifier(useCatalogue().liveTv, (liveTv) => liveChannelLogo(liveTv, streamId));
  return (
    <SportsImage
      address={address}
      width={width}
      height={height}
      fallback={
        <AppIcon glyph="liveTv" size={tvScaled(height * 0.95)} colour="var(--secondary-text-colour)" />
      }
      style={{ borderRadius: tvScaled(height * 0.22), background: address ? '#ffffffeb' : undefined }}
    />
  );
}

/**
 * Nests three sizes: for 100, the field is 100 with corners of 25, the tile 82 and the logo 66.
 * Without a logo address the tile is left out and a glyph of 50 stands directly on the field. With
 * an address whose picture can't be shown, the tile stays and holds a glyph of 40.
 */
export function CompetitionBadge({ event, size }: { event: SportsEvent; size: number }) {
  const logo = useCrests().competitionLogoUrl(event);
  const glyph = sportIcon(event.sport);
  // Sets the tile and the fallback glyph together, so that the glyph keeps its contrast: white on
  // the dark tile, near-black on the light one.
  const isDark = needsDarkBadgeTile(event.leagueId, event.competitionLabel);
  return (
    <SportFieldBackdrop sport={event.sport} width={size} height={size} radius={size * 0.25}>
      {logo ? (
        <span
          className={styles.stack}
          style={{
            ...square(size * 0.82),
            borderRadius: '24%',
            background: isDark ? '#13286b' : '#ffffffeb',
          }}
        >
          <SportsImage
            address={logo}
            width={size * 0.66}
            fallback={
              <AppIcon glyph={glyph} size={tvScaled(size * 0.4)} colour={isDark ? '#fff' : '#0b0e16'} />
            }
          />
        </span>
      ) : (
        <AppIcon glyph={glyph} size={tvScaled(size * 0.5)} colour="#fff" className={styles.shadowed} />
      )}
    </SportFieldBackdrop>
  );
}

interface SportFieldBackdropProps {
  sport: Maybe;
  /** Without a size it fills its parent. */
  width?: number;
  height?: number;
  radius?: number;
  children?: ReactNode;
}

/**
 * Width and height are judged separately, and 0 counts as missing, so it fills the parent too. An
 * unknown sport gets the football field.
 */
export const SportFieldBackdrop = ({
  sport,
  width,
  height,
  radius = 0,
  children,
}: SportFieldBackdropProps) => (
  <span
    className={styles.field}
    style={{
      width: width ? tvScaled(width) : '100%',
      height: height ? tvScaled(height) : '100%',
      borderRadius: tvScaled(radius),
    }}
  >
    <span className={styles.ground}>
      <SportFieldPainter sport={sport ?? 'football'} />
    </span>
    {children}
  </span>
);

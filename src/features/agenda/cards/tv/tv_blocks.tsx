/*
 * Supplies the building blocks of the agenda's television pages: filter chips, status tags, action
 * pills, crests, a still copy of the navigation rail and a loading skeleton. Only the chip handles
 * focus itself, through `TvFocusable`; the pill is told by its caller when to look highlighted.
 * Sizes are design units, scaled where they are used. An event's crests fall back to the
 * competition's mark when a team is missing.
 */
import { TvLogoBadge, TvMiniLogo } from '#kit/focus/tv_controls.tsx';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useCrests } from '../../agenda_services.ts';
import { teamsDirection } from '../../data/event_presentation.ts';
import type { SportsEvent } from '../../data/records.ts';
import { SportsImage } from '../crests.tsx';
import { sportIcon } from '../sport_icon.ts';
import styles from './tv_blocks.module.css';

interface TvFilterChipProps {
  label: string;
  selected: boolean;
  onActivate?: (() => void) | undefined;
}

/**
 * Focus outranks selection: a chip that is both looks focused, and shows as selected again once
 * the focus moves on. `onActivate` reaches `TvFocusable` through the rest props.
 */
export const TvFilterChip = ({ label, selected, ...focusable }: TvFilterChipProps) => (
  <TvFocusable variant="button" {...focusable}>
    {(focused) => (
      <span className={styles.chip} data-state={focused ? 'focused' : selected ? 'selected' : undefined}>
        {label}
      </span>
    )}
  </TvFocusable>
);

interface TvStatusTagProps {
  label: string;
  textColour: string;
  background: string;
  height: number;
  sideInset: number;
  dot?: boolean;
}

export const TvStatusTag = ({
  label,
  textColour,
  background,
  height,
  sideInset,
  dot = false,
}: TvStatusTagProps) => (
  <span
    className={styles.tag}
    style={{ color: textColour, background, height: tvScaled(height), paddingInline: tvScaled(sideInset) }}
  >
    {dot && <i />}
    {label}
  </span>
);

/**
 * Draws the look of a button without being one: it has no handler and takes no focus, so whatever
 * surrounds it has to react to the remote control and pass `highlighted`.
 */
export const TvActionPill = ({
  label,
  highlighted,
  icon,
}: {
  label: string;
  highlighted: boolean;
  icon?: Glyph | undefined;
}) => (
  <span className={styles.action} data-highlighted={highlighted || undefined}>
    {icon && <AppIcon glyph={icon} size={tvScaled(18)} />}
    {label}
  </span>
);

export function TvMatchCrests({ event, size, gap }: { event: SportsEvent; size: number; gap: number }) {
  const crests = useCrests();
  const { home, away, sport } = event;
  // Both names are needed for a pair. The check also narrows them to strings, which `badge`
  // requires.
  if (!home || !away) return <TvCompetitionMark event={event} size={size} />;
  // First finds the team's badge, then resolves that address with `sportsImageUrl`. `TvLogoBadge`
  // is given the resolved address, whereas `SportsImage` does this step itself.
  const badge = (name: string, badgeUrl: string | null) => (
    <TvLogoBadge
      name={name}
      address={crests.sportsImageUrl(crests.teamBadgeUrl(name, sport, badgeUrl))}
      size={size}
    />
  );
  return (
    <span className={styles.crests} dir={teamsDirection(event)} style={{ gap: tvScaled(gap) }}>
      {badge(home, event.homeBadgeUrl)}
      {badge(away, event.awayBadgeUrl)}
    </span>
  );
}

/**
 * Passes the logo's address unresolved, since `SportsImage` resolves it. The fallback glyph takes
 * 70% of the size: 28 for 40.
 */
export const TvCompetitionMark = ({ event, size }: { event: SportsEvent; size: number }) => (
  <SportsImage
    address={useCrests().competitionLogoUrl(event)}
    width={size}
    fallback={<AppIcon glyph={sportIcon(event.sport)} size={tvScaled(size * 0.7)} colour="#ffffffe6" />}
  />
);

/**
 * The order is the order on the screen. The entry `agenda` is the one marked as selected, so it
 * must stay in the list.
 */
const RAIL_GLYPHS = ['search', 'home', 'liveTv', 'film', 'series', 'agenda', 'settings'] as const;

/** A picture of the collapsed rail, for pages that cover the shell but belong to its agenda tab. */
export const TvRailReplica = () => (
  <div className={styles.rail} aria-hidden>
    <TvMiniLogo size={48} />
    {RAIL_GLYPHS.map((glyph) => (
      <span key={glyph} data-selected={glyph === 'agenda' || undefined}>
        <AppIcon glyph={glyph} size="50%" />
      </span>
    ))}
  </div>
);

/**
 * One placeholder bar. Without a width the style sets none and leaves it to the layout; the check
 * also keeps `tvScaled` from being called with undefined.
 */
const block = (height: number, radius: number, isLight = false, width?: number) => (
  <i
    style={{
      height: tvScaled(height),
      width: width && tvScaled(width),
      borderRadius: tvScaled(radius),
      background: isLight ? '#1a2130' : 'var(--tv-card-colour)',
    }}
  />
);

/**
 * Stands in for two groups of content while they load: four equal bars of 56, the first one
 * lighter, then a short heading of 200 by 16, a tall card of 168 and two cards of 96. `aria-busy`
 * tells assistive technology that the content is still loading.
 */
export const TvAgendaSkeleton = () => (
  <div className={styles.skeleton} aria-busy>
    <div>
      {block(56, 14, true)}
      {block(56, 14)}
      {block(56, 14)}
      {block(56, 14)}
    </div>
    <div>
      {block(16, 6, true, 200)}
      {block(168, 20, true)}
      {block(96, 16)}
      {block(96, 16)}
    </div>
  </div>
);

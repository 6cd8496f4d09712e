/*
 * Draws one half of a match card. `side` picks the metadata keys, so 'home' reads homeTeam and
 * homeTeamLogo, and `size` grows with the television's scale factor.
 */
import { InitialsAvatar } from '#kit/images/initials_avatar.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { useAgenda } from '../../agenda_services.ts';
import type { CalendarEvent } from '../../data/calendar/calendar_event.ts';
import { shortTeamName } from '../../data/sports_names.ts';
import styles from './event_card.module.css';

/** A team's crest above its name. The viewer's favourite is highlighted. */
export function MatchSide({
  event,
  side,
  size,
}: {
  event: CalendarEvent;
  side: 'home' | 'away';
  size: number;
}) {
  const { crests } = useAgenda();
  const scale = useTvScaleFactor();
  // Kept in full because the highlight compares it exactly with `favoriteTeamName`; the shortening
  // is for the caption alone.
  const name = event.metadata[`${side}Team`] ?? '';
  return (
    <div className={styles.side}>
      <InitialsAvatar
        address={crests.sportsImageUrl(event.metadata[`${side}TeamLogo`])}
        name={name}
        size={size * scale}
        highlighted={name === event.favoriteTeamName}
      />
      <span dir="auto">{shortTeamName(name)}</span>
    </div>
  );
}

/*
 * Combines line-ups, favourite players and followed players into the sheet of a match, and tells
 * whether missing line-ups are still worth announcing. The calendar event is passed in by the
 * caller, and follows are read live from the agenda store. Line-ups arrive later through
 * useLineups, after which the players' starting marks are worked out again.
 */
import { HOUR_MS } from '#core/days.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../agenda_services.ts';
import type { CalendarEvent } from '../data/calendar/calendar_event.ts';
import { calendarIdOf } from '../data/calendar/calendar_match.ts';
import type { Lineups } from '../data/calendar/lineups.ts';
import { firstOfEach } from '../data/event_presentation.ts';
import type { AgendaEntry } from '../data/records.ts';
import { normalizeSportsName } from '../data/sports_names.ts';
import { useLineups } from './use_lineups.ts';

/** From this long before kick-off, the page says that line-ups are still missing. */
const EXPECTED_MS = 25 * HOUR_MS;

export interface MatchSheet {
  readonly lineups: Lineups | null;
  /** They have not been announced yet, but soon will be. */
  readonly areLineupsExpected: boolean;
  /**
   * While there are no line-ups, isStarting is false, so false does not prove that a player is on
   * the bench.
   */
  readonly yourPlayers: readonly { name: string; team: string | null; isStarting: boolean }[];
}

/** The line-ups and the viewer's own players. Only football matches of the calendar have line-ups. */
export function useMatchSheet(
  { event, followedBy }: AgendaEntry,
  inCalendar: CalendarEvent | null,
  settleMs: number,
): MatchSheet {
  const follows = useNotifier(useAgenda().agendaStore, (store) => store.follows);
  const isFootball = (event.sport ?? 'football') === 'football';
  const loaded = useLineups(isFootball ? calendarIdOf(event.id) : null, settleMs);
  // Line-ups that were answered but are not available become null, so readers have one case to
  // test.
  const lineups = loaded?.available ? loaded : null;
  // A kick-off in 24 hours is near, one in 26 is not, and an unknown one never is. A past kick-off
  // also counts, since the difference is negative.
  const isNear = event.startsAt !== null && event.startsAt - Date.now() < EXPECTED_MS;

  const favourites = inCalendar?.metadata.favoritePlayers ?? [];
  const followed = followedBy.flatMap(({ followId }) =>
    follows.filter(({ id, entityType }) => id === followId && entityType === 'player'),
  );
  const players = [
    ...favourites.flatMap(({ playerName: name, playerTeamName: team }) => (name ? { name, team } : [])),
    ...followed.map(({ name, teamName }) => ({ name, team: teamName })),
  ];
  const yourPlayers = firstOfEach(players, ({ name }) => normalizeSportsName(name) || name).map((player) => ({
    ...player,
    isStarting: playerInLineups(player.name, lineups),
  }));
  // Nothing is expected while loaded is null, which covers both a request still under way and a
  // match for which none is sent.
  return {
    lineups,
    areLineupsExpected: loaded !== null && !lineups && isNear && event.status !== 'finished',
    yourPlayers,
  };
}

/** Line-ups often abbreviate first names, so the last name decides. */
function playerInLineups(name: string, lineups: Lineups | null) {
  const wordsOf = (text: string) => normalizeSportsName(text).split(' ');
  // If a name normalises to "john smith", the word "smith" also finds a starter normalised to "j
  // smith", whichever team he plays for.
  const lastName = wordsOf(name).at(-1);
  const starters = [lineups?.home, lineups?.away].flatMap((team) => team?.startingXI ?? []);
  return !!lastName && starters.some((starter) => wordsOf(starter.name).includes(lastName));
}

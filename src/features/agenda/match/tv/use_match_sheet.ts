/*
 * Gathers what the sheet below a match shows: its line-ups and the players the viewer cares about.
 * The event's id leads to the calendar event, which supplies the favourite players, while followed
 * players come from the follows passed in. Both sources are merged into one list, and each player
 * is then checked against the starters.
 */
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../../agenda_services.ts';
import type { Lineups } from '../../data/calendar/lineups.ts';
import { firstOfEach } from '../../data/event_presentation.ts';
import type { AgendaEntry, FollowEntity } from '../../data/records.ts';
import { normalizeSportsName } from '../../data/sports_names.ts';
import { useLineups } from '../use_lineups.ts';

const CALENDAR_PREFIX = 'cal:';

export interface MatchSheet {
  readonly lineups: Lineups | null;
  readonly yourPlayers: readonly { name: string; team: string | null; isStarting: boolean }[];
}

/** The line-ups and the viewer's own players. Only football matches of the calendar have line-ups. */
export function useMatchSheet(
  { event, followedBy }: AgendaEntry,
  follows: readonly FollowEntity[],
): MatchSheet {
  const { calendar } = useAgenda();
  // Turns "cal:42" into "42". Other ids give null, and no line-ups are requested for those.
  const calendarId = event.id.startsWith(CALENDAR_PREFIX) ? event.id.slice(CALENDAR_PREFIX.length) : null;
  // An event that names no sport counts as football.
  const isFootball = (event.sport ?? 'football') === 'football';
  const loaded = useLineups(isFootball ? calendarId : null);
  const lineups = loaded?.available ? loaded : null;

  const events = useNotifier(calendar, (store) => store.events);
  const favourites = events.find(({ id }) => id === calendarId)?.metadata.favoritePlayers ?? [];
  // An entry can be followed for several reasons. Follows of other kinds, such as a team, are
  // dropped here.
  const followed = followedBy.flatMap(({ followId }) =>
    follows.filter(({ id, entityType }) => id === followId && entityType === 'player'),
  );
  const players = [
    ...favourites.flatMap(({ playerName: name, playerTeamName: team }) => (name ? { name, team } : [])),
    ...followed.map(({ name, teamName }) => ({ name, team: teamName })),
  ];
  // Names that normalise to nothing keep their raw form as key, otherwise they would all share one
  // empty key.
  const yourPlayers = firstOfEach(players, ({ name }) => normalizeSportsName(name) || name).map((player) => ({
    ...player,
    isStarting: playerInLineups(player.name, lineups),
  }));
  return { lineups, yourPlayers };
}

/** Line-ups often abbreviate first names, so the last name decides. */
function playerInLineups(name: string, lineups: Lineups | null) {
  const wordsOf = (text: string) => normalizeSportsName(text).split(' ');
  const lastName = wordsOf(name).at(-1);
  const starters = [lineups?.home, lineups?.away].flatMap((team) => team?.startingXI ?? []);
  // The check for an empty last name keeps a name without usable words from matching a starter
  // whose name is just as empty.
  return !!lastName && starters.some((starter) => wordsOf(starter.name).includes(lastName));
}

/*
 * Requests the line-ups of one match and turns the untyped answer into a `Lineups` value. The
 * loader repeats a failed request, the fetcher sorts answers by status, and the readers take the
 * body apart down to single players. Missing teams become null and missing names become empty
 * text, so one incomplete field does not discard the rest.
 */
import type * as Api from '#api/index.ts';
import type { BackendClient } from '#core/net/backend_client.ts';
import { pathTo } from '#core/net/path_to.ts';
import { checkSuccess } from '#core/net/response_envelope.ts';
import { isObject, objectsOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { Failure } from '#platform/contract.ts';

const STATUSES = ['probable', 'official', 'final'] as const;
export type LineupStatus = (typeof STATUSES)[number] | 'unavailable';

export interface LineupPlayer {
  readonly name: string;
  readonly number: number | null;
  /** "G", "D", "M" or "F". */
  readonly position: string | null;
}
export interface TeamLineup {
  readonly teamName: string;
  readonly teamLogo: string | null;
  readonly formation: string | null;
  readonly coach: string | null;
  readonly startingXI: readonly LineupPlayer[];
  readonly substitutes: readonly LineupPlayer[];
}
export interface Lineups {
  readonly home: TeamLineup | null;
  readonly away: TeamLineup | null;
  /** True when there is at least one team. */
  readonly available: boolean;
  readonly status: LineupStatus;
}

const UNAVAILABLE: Lineups = { home: null, away: null, available: false, status: 'unavailable' };
/**
 * Counts the first try, so 2 means one repeat, sent without a pause.
 */
const ATTEMPTS = 2;
const TIMEOUT_MS = 20_000;

type Http = Pick<BackendClient, 'get'>;

/** Loads the line-ups of a calendar match. Never rejects: line-ups that cannot be loaded are unavailable. */
export async function loadLineups(http: Http, eventId: string): Promise<Lineups> {
  for (let attempt = 0; attempt < ATTEMPTS; attempt++) {
    // `UNAVAILABLE` is an object and therefore truthy, so a definite "no line-ups" ends the loop
    // at once. Only an attempt that yields nothing leads to the next.
    const lineups = await fetchLineups(http, eventId).catch(ignoreExpectedFailure);
    if (lineups) return lineups;
  }
  return UNAVAILABLE;
}

async function fetchLineups(http: Http, eventId: string) {
  const answer = await http.get(pathTo('/calendar/:id/lineups', { id: eventId }), { timeoutMs: TIMEOUT_MS });
  // Tested before `checkSuccess` so that these statuses count as a final answer and cost no second
  // request.
  if (answer.status === 400 || answer.status === 404) return UNAVAILABLE;
  checkSuccess(answer);
  return readLineups(answer.json());
}

function readLineups(body: unknown): Lineups {
  // Thrown inside the attempt, so a body that is not an object is handled like a failed request.
  if (!isObject(body)) throw new Failure('format');
  // The fields may sit under `data` or directly in the body.
  const data: Api.Unread<Api.Lineups> = isObject(body.data) ? body.data : body;
  // Anything but a literal true empties both teams, while the status is still read. An answer with
  // `available: false` and status "official" gives no teams but keeps "official", so `available`
  // is what tells whether there is something to show.
  const teams: Api.Unread<Api.Lineups['lineups']> =
    data.available === true && isObject(data.lineups) ? data.lineups : {};
  const [home, away] = [readTeam(teams.home), readTeam(teams.away)];
  const status = STATUSES.find((known) => known === data.status) ?? 'unavailable';
  // Worked out from the teams that could be read: `available: true` with an empty `lineups` object
  // still ends up false.
  return { home, away, available: home !== null || away !== null, status };
}

function readTeam(value: unknown): TeamLineup | null {
  if (!isObject(value)) return null;
  const team: Api.Unread<Api.Lineup> = value;
  return {
    teamName: textOf(team.teamName) ?? '',
    teamLogo: textOf(team.teamLogo),
    formation: textOf(team.formation),
    coach: textOf(team.coach),
    startingXI: readPlayers(team.startingXI),
    substitutes: readPlayers(team.substitutes),
  };
}

const readPlayers = (rows: unknown) =>
  objectsOf(rows).map((row: Api.Unread<Api.LineupPlayer>) => ({
    name: textOf(row.name) ?? '',
    number: wholeNumberOf(row.number),
    position: textOf(row.position),
  }));

import type * as Api from '#api/index.ts';
import { idOf, textOf } from './read_fields.ts';

export interface FavouriteTeam {
  /** The id of the favourite, not of the team. */
  readonly id: string | undefined;
  readonly teamName: string;
  readonly league: string | undefined;
  readonly teamLogo: string | undefined;
  readonly externalId: string | undefined;
}

/** A team of the popular list or of a search. */
export interface TeamResult {
  /** The team's id at the sports data source. */
  readonly id: string;
  readonly teamName: string;
  readonly sport: string;
  readonly league: string;
  readonly teamLogo: string | undefined;
}

export function readFavouriteTeam(row: Api.Unread<Api.Team>): FavouriteTeam | null {
  const teamName = textOf(row.team_name ?? row.teamName);
  if (!teamName) return null;
  return {
    id: idOf(row.id),
    teamName,
    league: textOf(row.league),
    teamLogo: textOf(row.team_logo ?? row.teamLogo),
    externalId: idOf(row.external_id ?? row.externalId),
  };
}

export const readTeamResult = (
  row: Api.Unread<Api.TeamHit>,
  unknown: { team: string; league: string },
): TeamResult => ({
  id: idOf(row.externalId ?? row.id) ?? '',
  teamName: textOf(row.teamName ?? row.strTeam) ?? unknown.team,
  sport: textOf(row.sport ?? row.strSport) ?? 'FOOTBALL',
  league: textOf(row.league ?? row.strLeague) ?? unknown.league,
  teamLogo: textOf(row.teamLogo ?? row.strTeamBadge),
});

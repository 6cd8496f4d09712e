import { BUILT_IN_PICKS, type BuiltInPick } from '../built_in_picks.ts';
import { normalizeSportsName } from '../sports_names.ts';

/** More names under which events and follows know a pick, by the pick's id. */
const OTHER_NAMES: Record<string, readonly string[]> = {
  133714: ['Paris'],
  133739: ['Barcelone', 'Barça'],
  134108: ['SL Benfica'],
  134114: ['FC Porto'],
  133707: ['Olympique de Marseille', 'OM'],
  133664: ['Bayern', 'FC Bayern München', 'Bayern Munchen'],
  134806: ['Scuderia Ferrari'],
  134813: ['Red Bull Racing'],
  134812: ['Mercedes-AMG PETRONAS Formula One Team'],
  135339: ['Toulouse'],
  4328: ['English Premier League'],
  4334: ['French Ligue 1'],
  4370: ['Formule 1', 'F1'],
  4430: ['French Top 14'],
  4460: ['Indian Premier League'],
  4480: ['UEFA Champions League', 'Ligue des Champions'],
  4714: ['Six Nations Championship'],
};

const picksByName = new Map<string, BuiltInPick[]>();
for (const pick of BUILT_IN_PICKS)
  for (const name of [pick.name, ...pick.aliases, ...(OTHER_NAMES[pick.externalId] ?? [])]) {
    const key = normalizeSportsName(name);
    picksByName.set(key, [...(picksByName.get(key) ?? []), pick]);
  }

const named = (name: string, entityType: BuiltInPick['entityType']) =>
  picksByName.get(normalizeSportsName(name))?.filter((pick) => pick.entityType === entityType) ?? [];

/** The results are paths at the sports data source. Without a sport, the first team of that name counts. */
export const teamBadgePath = (name: string, sport?: string | null) =>
  named(name, 'team').find((team) => !sport || team.sport === sport)?.picture ?? null;

const leagueOf = (id: string | null, name: string | null) =>
  BUILT_IN_PICKS.find(({ entityType, externalId }) => entityType === 'competition' && externalId === id) ??
  named(name ?? '', 'competition')[0];

export const leagueBadgePath = (id: string | null, name: string | null) =>
  leagueOf(id, name)?.picture ?? null;

/** The sports data source draws these competitions' badges in white. */
const WHITE_BADGE_LEAGUES = new Set(['4334', '4370', '4480', '4481', '5071']);

export const needsDarkBadgeTile = (id: string | null, name: string | null) =>
  WHITE_BADGE_LEAGUES.has(id ?? leagueOf(id, name)?.externalId ?? '');

/**
 * Earlier versions made addresses up from names and saved them with follows. Those of the sports data
 * source end in a time stamp.
 */
export const isMadeUpBadge = (address: string) =>
  /\/images\/media\/(team|league)\/badge\/[a-z0-9-]+\.png$/.test(address) && !/\d{10}\.png$/.test(address);

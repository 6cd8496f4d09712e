import type { TFunction } from 'i18next';
import { formatClock, MINUTE_MS } from '#core/days.ts';
import { trimmedOrNull } from './read_records.ts';
import type { AgendaEntry, FollowEntity, SportsEvent } from './records.ts';
import { containsSportsName, shortTeamName, sportsNamesOverlap } from './sports_names.ts';

/** The known sports, with the usual length of a match in hours. */
const SPORT_HOURS = {
  football: 1.9,
  basketball: 2.5,
  ice_hockey: 2.75,
  american_football: 3.5,
  baseball: 3.5,
  tennis: 3,
  motorsport: 2,
  rugby: 1.9,
  combat: 2,
  cycling: 2,
  handball: 1.75,
  volleyball: 2.5,
  golf: 2,
  cricket: 2,
  other: 2,
};
export type KnownSport = keyof typeof SPORT_HOURS;
/** Half-time and stoppages make a football minute longer than a real one. */
const FOOTBALL_MINUTE = 1.12;
const NEAR_KICKOFF_MS = 16 * MINUTE_MS;

export const knownSport = (sport: string | null | undefined) =>
  (sport && Object.hasOwn(SPORT_HOURS, sport) ? sport : 'other') as KnownSport;

export const sportLabelKey = (sport: string | null | undefined) =>
  `discovery.sport.${knownSport(sport)}` as const;

export function firstOfEach<Item>(items: readonly Item[], keyOf: (item: Item) => unknown) {
  const seen = new Set();
  return items.filter((item) => !seen.has(keyOf(item)) && seen.add(keyOf(item)));
}

/** "PSG – Marseille", or with a score as the separator "PSG 2 – 1 Marseille". */
export const matchTitle = ({ home, away, title }: SportsEvent, separator?: string | null) =>
  home && away ? `${shortTeamName(home)} ${separator ?? '–'} ${shortTeamName(away)}` : title;

/**
 * The direction in which `matchTitle` is read. In Arabic, crests beside Latin names
 * would otherwise be swapped.
 */
export const teamsDirection = ({ home }: SportsEvent) =>
  /^\P{L}*[\p{Script=Arabic}\p{Script=Hebrew}]/u.test(home ?? '') ? 'rtl' : 'ltr';

export function scoreText({ status, liveScore, scores }: SportsEvent, includeFinal = true) {
  const score = status === 'live' ? liveScore : includeFinal && status === 'finished' ? scores : null;
  return score && score.home !== null && score.away !== null ? `${score.home} – ${score.away}` : null;
}

export const liveMinute = (event: SportsEvent) => event.liveScore?.minute ?? event.minute;

export const competitionText = (t: TFunction, event: SportsEvent) =>
  event.competitionLabel ?? t(sportLabelKey(event.sport));

/** The first followed name that the entry does not show already, as a team or as the competition. */
export function followedReason({ event, followedBy }: AgendaEntry) {
  const teams = [event.home, event.away].filter((team) => team !== null);
  const shown = [...teams, event.title, event.competitionLabel ?? ''].join(' ');
  const unseen = followedBy.find(
    ({ name, entityType }) =>
      !containsSportsName(shown, name) &&
      !(entityType === 'team' && teams.some((team) => sportsNamesOverlap(team, name))),
  );
  return unseen?.name ?? null;
}

/** The follow that put the entry on the agenda, if the viewer still has it. */
export const followForEntry = ({ followedBy }: AgendaEntry, follows: readonly FollowEntity[]) =>
  followedBy.flatMap(({ followId }) => follows.find(({ id }) => id === followId) ?? [])[0] ?? null;

/** How far a match has come, from 0 to 1. */
export function liveProgress(event: SportsEvent, now: number) {
  if (event.progress !== null) return Math.min(1, Math.max(0, event.progress));
  if (event.startsAt === null) return null;
  const minute = event.sport === 'football' ? liveMinute(event) : null;
  const elapsed = minute === null ? Math.trunc((now - event.startsAt) / MINUTE_MS) : minute * FOOTBALL_MINUTE;
  return Math.min(1, Math.max(0.02, elapsed / (SPORT_HOURS[knownSport(event.sport)] * 60)));
}

/** `language` may carry a region, as in "pt-BR". */
export const localizedText = ({ labels }: SportsEvent, language: string, key: 'competition' | 'detail') =>
  trimmedOrNull((labels[language.split('-')[0]!] ?? labels.en)?.[key]);

export const kickoffText = ({ startsAt }: SportsEvent) => formatClock(startsAt);

export type LiveBadgeState =
  | { readonly kind: 'live'; readonly liveMinute: number | null }
  | { readonly kind: 'soon'; readonly minutesToStart: number }
  | { readonly kind: 'tonight' | 'scheduled' | 'finished' };

export function liveBadgeStateOf(event: SportsEvent, now: number): LiveBadgeState {
  const { status, startsAt, endsAt } = event;
  if (status === 'finished') return { kind: 'finished' };
  if (status === 'live') return { kind: 'live', liveMinute: liveMinute(event) };
  if (startsAt !== null) {
    const minutes = Math.trunc((startsAt - now) / MINUTE_MS);
    if (minutes <= 0 && endsAt !== null && endsAt < now) return { kind: 'finished' };
    if (minutes >= 0 && minutes <= 180) return { kind: 'soon', minutesToStart: Math.abs(minutes) };
  }
  return { kind: status === 'tonight' || status === 'soon' ? 'tonight' : 'scheduled' };
}

/** True while what is known about the event changes by the minute. */
export const isLiveOrNear = ({ status, startsAt }: SportsEvent) =>
  status === 'live' ||
  (status !== 'finished' && startsAt !== null && Math.abs(startsAt - Date.now()) < NEAR_KICKOFF_MS);

/** True when the follow behind the entry alerts the viewer before kick-off. */
export const hasAlert = (entry: AgendaEntry, follows: readonly FollowEntity[]) =>
  (followForEntry(entry, follows)?.settings.alertBefore ?? null) !== null;

import { DAY_MS, MINUTE_MS } from '../../durations.ts';
import type { Household } from '../household.ts';

export const KEPT_DAYS = 30;
/**
 * A check's result is assumed to hold until the next one, which follows after an hour. Beyond that nobody
 * used the application, and nothing is known.
 */
const LONGEST_GAP_MS = 70 * MINUTE_MS;

export interface Check {
  at: number;
  responseMs: number;
  /** Why the playlist could not be used; absent when it could. */
  failure?: string;
}
/** A check, with the time until which its result held. */
export interface Span extends Check {
  until: number;
}
/** Consecutive checks that failed for the same reason. */
export interface Incident {
  start: number;
  end: number;
  failure: string;
  isOngoing: boolean;
}

/** The checks are stored by day, so that adding one does not rewrite the whole month. */
const prefixOf = (playlistId: string) => `playlist/${playlistId}/checks/`;
const dayOf = (time: number) => Math.floor(time / DAY_MS);

export function recordCheck(household: Household, playlistId: string, check: Check) {
  const prefix = prefixOf(playlistId);
  const checks = household.list<Check>(prefix + dayOf(check.at));
  const isExpired = (name: string) => Number(name.slice(prefix.length)) < dayOf(check.at) - KEPT_DAYS;
  return Promise.all([
    // Those of a later time are from when the clock was ahead.
    household.put(prefix + dayOf(check.at), [...checks.filter(({ at }) => at <= check.at), check]),
    checks.length === 0 && household.removeFrom(prefix, isExpired),
  ]);
}

/** Returns the observed parts of the time between `from` and `to`, oldest first. */
export function readSpans(household: Household, playlistId: string, from: number, to = Date.now()) {
  const checks: Check[] = [];
  for (let day = dayOf(from - LONGEST_GAP_MS); day <= dayOf(to); day++)
    checks.push(...household.list<Check>(prefixOf(playlistId) + day));
  const past = checks.filter(({ at }) => at <= Date.now());
  const spans = past.map((check, index): Span => {
    const next = past[index + 1]?.at ?? Date.now();
    return { ...check, until: next - check.at <= LONGEST_GAP_MS ? next : check.at };
  });
  return clip(spans, from, to);
}

export const clip = (spans: readonly Span[], from: number, to: number) =>
  spans
    .filter(({ at, until }) => at <= to && (at >= from || until > from))
    .map((span) => ({ ...span, at: Math.max(span.at, from), until: Math.min(span.until, to) }));

export function incidentsOf(spans: readonly Span[]) {
  const incidents: Incident[] = [];
  for (const [index, { at, until, failure }] of spans.entries()) {
    if (!failure) continue;
    const isOngoing = index === spans.length - 1;
    const last = incidents.at(-1);
    if (last?.failure === failure && last.end === at) Object.assign(last, { end: until, isOngoing });
    else incidents.push({ start: at, end: until, failure, isOngoing });
  }
  return incidents;
}

/** What a provider says of an account that it refuses, by the reason of the failure. */
export const ACCOUNT_STATUSES: Readonly<Record<string, string>> = {
  subscription_expired: 'Expired',
  account_banned: 'Banned',
  account_disabled: 'Disabled',
  auth_failed: 'Refused',
};
export const isAboutAccount = (failure = '') => Object.hasOwn(ACCOUNT_STATUSES, failure);

/** The provider did not respond at all. Every other failure is a refusal, such as an expired subscription. */
export const isDowntime = ({ failure }: Pick<Check, 'failure'>) => failure === 'unreachable';

export const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
export const workingMs = (spans: readonly Span[]) =>
  sum(spans.map((span) => (isDowntime(span) ? 0 : span.until - span.at)));

/** The percentage of the observed time in which the provider responded, to one decimal. */
export function uptimeOf(spans: readonly Span[]) {
  const observedMs = sum(spans.map(({ at, until }) => until - at));
  const good = spans.filter((span) => !isDowntime(span));
  const share = observedMs > 0 ? workingMs(spans) / observedMs : good.length / Math.max(1, spans.length);
  return Math.round(share * 1000) / 10;
}

export function responseTimeOf(spans: readonly Span[]) {
  const times = spans.flatMap(({ failure, responseMs }) => (failure ? [] : responseMs));
  return Math.round(sum(times) / Math.max(1, times.length));
}

import { setTimeout as wait } from 'node:timers/promises';
import type { Context } from 'hono';
import { DAY_MS, MINUTE_MS } from '../../durations.ts';
import type { SignedIn } from '../calls.ts';
import type { BackendParts } from '../parts.ts';
import { findPlaylist, type Playlist, playlistsOf } from '../playlists.ts';
import { Refused } from '../refused.ts';
import { answer, done, queryOf, routes } from '../routes.ts';
import {
  ACCOUNT_STATUSES,
  clip,
  type Incident,
  incidentsOf,
  isDowntime,
  KEPT_DAYS,
  readSpans,
  responseTimeOf,
  type Span,
  sum,
  uptimeOf,
  workingMs,
} from './check_history.ts';
import { describeIncident, durationText, languageOf } from './incident_texts.ts';
import { endpointOf, measureNetwork } from './network_metrics.ts';
import { HEALTH_DAYS } from './playlist_checks.ts';
import { scoreOf } from './score.ts';

const FRESH_MS = 5 * MINUTE_MS;
/** Less than clients wait for a response. */
const CHECK_WAIT_MS = 8000;
const BARS = 42;

const iso = (time: number) => new Date(time).toISOString();
const lengthOf = ({ start, end }: Incident) => end - start;
const daysOf = (context: Context) =>
  Math.min(KEPT_DAYS, Math.max(1, Math.trunc(Number(queryOf(context).days)) || HEALTH_DAYS));

/** Uptime, incidents, network and server facts of a playlist, all computed from its recorded checks. */
export function healthRoutes({ playlistChecks }: BackendParts) {
  /** Reads the history, after a new check if the last one is old. */
  async function observe(context: Context<SignedIn>, days: number) {
    const { household } = context.var;
    const stored = findPlaylist(household, context.req.param('id'));
    if (readSpans(household, stored.id, Date.now() - FRESH_MS).length === 0)
      await Promise.race([
        playlistChecks.check(household, stored),
        wait(CHECK_WAIT_MS, null, { ref: false }),
      ]);
    const playlist = findPlaylist(household, stored.id);
    const now = Date.now();
    const from = now - days * DAY_MS;
    const spans = readSpans(household, playlist.id, from, now);
    const incidents = incidentsOf(spans).reverse();
    const language = languageOf(context.req.header('Accept-Language'));
    return {
      playlist,
      names: { playlistId: playlist.id, playlistName: playlist.name },
      from,
      now,
      spans,
      incidents,
      downtimes: incidents.filter(isDowntime),
      describe: (incident: Incident) => describeIncident(incident, language),
      lengthText: (ms: number) => durationText(ms, language),
    };
  }

  /** A first failure is not recorded yet. Nothing measured would look like a week without service, or without outages. */
  async function observeMeasured(context: Context<SignedIn>, days: number) {
    const observed = await observe(context, days);
    if (observed.spans.length === 0) throw new Refused(404, 'Nothing has been measured yet');
    return observed;
  }

  return routes()
    .post('/monitoring/force/:id', async (context) => {
      const { household } = context.var;
      await playlistChecks.check(household, findPlaylist(household, context.req.param('id')));
      return done(context);
    })
    .get('/playlists/:id/health', async (context) => {
      const { playlist, names, from, spans, incidents, downtimes, describe } = await observeMeasured(
        context,
        HEALTH_DAYS,
      );
      const earlier = readSpans(context.var.household, playlist.id, from - HEALTH_DAYS * DAY_MS, from);
      const uptime = uptimeOf(spans);
      // Many short failures disturb more than their share of the time says.
      const stability = Math.max(0, uptime - incidents.length);
      const [last] = downtimes;
      return answer(context, {
        ...names,
        currentStatus: playlist.status,
        uptime,
        responseTime: responseTimeOf(spans),
        totalIncidents: incidents.length,
        incidentsBreakdown: { errors: incidents.length - downtimes.length, downtimes: downtimes.length },
        lastDowntime: last && {
          ...describe(last),
          startTime: iso(last.start),
          endTime: last.isOngoing ? null : iso(last.end),
          duration: Math.round(lengthOf(last) / MINUTE_MS),
          durationText: describe(last).duration,
        },
        stability: { score: stability, isHealthy: stability >= 95 },
        measuredAt: lastCheckOf(spans),
        ...(earlier.length > 0 && {
          trends: { incidents: trendOf(incidents.length, incidentsOf(earlier).length) },
        }),
      });
    })
    .get('/playlists/:id/availability-stats', async (context) => {
      const periodDays = daysOf(context);
      const observed = await observeMeasured(context, periodDays);
      const { names, now, spans, incidents, downtimes, describe, lengthText } = observed;
      const lengths = downtimes.map(lengthOf);
      return answer(context, {
        ...names,
        periodDays,
        totalIncidents: incidents.length,
        totalDowntimes: downtimes.length,
        totalErrors: incidents.length - downtimes.length,
        avgDowntimeDuration: lengthText(sum(lengths) / Math.max(1, lengths.length)),
        longestDowntime: lengthText(Math.max(0, ...lengths)),
        mtbf: incidents.length > 0 ? lengthText(workingMs(spans) / incidents.length) : '∞',
        downtimesList: downtimes.map(describe),
        calculatedAt: iso(now),
        checkedSince: iso(spans[0]!.at),
      });
    })
    .get('/playlists/:id/downtime-history', async (context) => {
      const { downtimes, describe } = await observe(context, KEPT_DAYS);
      return answer(context, downtimes.map(describe));
    })
    .get('/playlists/:id/health/uptime-history', async (context) => {
      const periodDays = daysOf(context);
      const { playlist, from, now, spans } = await observe(context, periodDays);
      const stepMs = (now - from) / BARS;
      const dataPoints = Array.from({ length: BARS }, (_, bar) => {
        const start = from + bar * stepMs;
        const within = clip(spans, start, bar === BARS - 1 ? now : start + stepMs);
        return {
          timestamp: iso(start),
          uptime: uptimeOf(within),
          status: statusOf(within),
          responseTime: responseTimeOf(within),
        };
      });
      const uptimes = dataPoints.flatMap(({ status, uptime }) => (status === 'UNKNOWN' ? [] : uptime));
      return answer(context, {
        playlistId: playlist.id,
        periodDays,
        startDate: iso(from),
        endDate: iso(now),
        dataPoints,
        summary: {
          totalChecks: spans.length,
          averageUptime: uptimeOf(spans),
          ...(uptimes.length > 0 && { minUptime: Math.min(...uptimes), maxUptime: Math.max(...uptimes) }),
        },
      });
    })
    .get('/playlists/:id/network-metrics', async (context) =>
      answer(context, await measureNetwork(findPlaylist(context.var.household, context.req.param('id')).url)),
    )
    .get('/playlists/:id/server-info', async (context) => {
      const { playlist, names, now, spans } = await observe(context, 1);
      const { url, type, expirationDate, statusReason } = playlist;
      return answer(context, {
        ...names,
        ...endpointOf(url),
        playlistType: type === 'MAC_PORTAL' ? 'unknown' : type.toLowerCase(),
        authStatus: authStatusOf(playlist),
        hasCredentials: !!(playlist.username ?? playlist.macAddress),
        expirationDate,
        isExpired: statusReason === 'subscription_expired' || Date.parse(expirationDate ?? '') < now,
        lastCheckedAt: lastCheckOf(spans),
      });
    })
    .get('/playlists/:id/ranking', async (context) => {
      const { playlist, now } = await observe(context, 1);
      const { score, scoreBreakdown } = scoreOf(playlist);
      const scores = playlistsOf(context.var.household).map((each) => scoreOf(each).score);
      const worse = scores.filter((other) => other < score).length;
      return answer(context, {
        position: 1 + scores.filter((other) => other > score).length,
        totalProviders: scores.length,
        betterThan: Math.round((100 * worse) / scores.length),
        score,
        scoreBreakdown,
        calculatedAt: iso(now),
      });
    });
}

function lastCheckOf(spans: readonly Span[]) {
  const last = spans.at(-1);
  return last && iso(last.at);
}

/** Empty while the server does not respond, because the account's state is unknown then. */
const authStatusOf = ({ status, statusReason = '' }: Playlist) =>
  status === 'ONLINE' ? 'Active' : (ACCOUNT_STATUSES[statusReason] ?? '');

function statusOf(spans: readonly Span[]) {
  if (spans.length === 0) return 'UNKNOWN';
  if (spans.every(({ failure }) => !failure)) return 'ONLINE';
  return uptimeOf(spans) >= 50 ? 'WARNING' : 'OFFLINE';
}

const directionOf = (delta: number): 'stable' | 'improving' | 'worsening' =>
  delta === 0 ? 'stable' : delta < 0 ? 'improving' : 'worsening';

function trendOf(current: number, previous: number) {
  const delta = current - previous;
  return {
    current,
    previous,
    delta,
    trend: directionOf(delta),
    percentChange: previous > 0 ? Math.round((100 * delta) / previous) : 0,
  };
}

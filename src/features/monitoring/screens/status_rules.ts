import type { ParseKeysWithoutVariables, TFunction } from 'i18next';
import { type Playlist, type PlaylistStatus, subscriptionOf } from '#features/playlists';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import { formatList } from '#kit/theme/formats.ts';
import type { DetailedPlaylist } from '../records/detailed_playlist.ts';
import type { DowntimeItem, PlaylistHealth } from '../records/health.ts';
import { TONES } from './tones.ts';

interface AccountState {
  label: ParseKeysWithoutVariables;
  detail: ParseKeysWithoutVariables;
  glyph: Glyph;
}
type Account = Pick<Playlist, 'status' | 'statusReason' | 'expirationDate'>;

/** A state of the account that replaces the provider's status. */
export function accountOverride(playlist: Account): (AccountState & { isExpired?: true }) | null {
  if (subscriptionOf(playlist) === 'ended')
    return {
      label: 'playlistDetail.subscriptionExpired',
      detail: 'monitoring.playlistExpired',
      glyph: 'expected',
      isExpired: true,
    };
  if (playlist.statusReason === 'account_banned')
    return {
      label: 'monitoring.accountBanned',
      detail: 'monitoring.accountBannedDetail',
      glyph: 'notSupported',
    };
  if (playlist.statusReason === 'account_disabled')
    return { label: 'monitoring.accountDisabled', detail: 'monitoring.accountDisabledDetail', glyph: 'lock' };
  return null;
}

export function pausedNotice({ statusReason }: Account): AccountState | null {
  if (statusReason === 'circuit_breaker')
    return {
      label: 'monitoring.monitoringPaused',
      detail: 'monitoring.circuitBreakerDetail',
      glyph: 'pause',
    };
  if (statusReason === 'rate_limited')
    return { label: 'monitoring.rateLimited', detail: 'monitoring.rateLimitedDetail', glyph: 'pending' };
  return null;
}

const STATUS_LABELS = {
  online: 'monitoring.online',
  offline: 'monitoring.offline',
  warning: 'monitoring.statusUnstable',
  pending: 'monitoring.statusPending',
  maintenance: 'common.maintenance',
  validating: 'monitoring.statusValidating',
} as const;
export const monitoringStatusLabel = (t: TFunction, status: PlaylistStatus) =>
  t(STATUS_LABELS[status]).toUpperCase();

const STATUS_TONES: Partial<Record<PlaylistStatus, string>> = {
  online: TONES.green,
  offline: TONES.red,
  warning: TONES.amber,
};
export const monitoringStatusColor = (status: PlaylistStatus) => STATUS_TONES[status] ?? TONES.accent;

const serviceIsStable = ({ totalIncidents, stability }: PlaylistHealth) =>
  totalIncidents === 0 && stability.score >= 95;

const SCORE_BANDS = [
  [98, 'monitoring.scoreExcellent'],
  [95, 'monitoring.scoreVeryGood'],
  [90, 'monitoring.scoreGood'],
  [85, 'monitoring.scoreFair'],
  [80, 'monitoring.scoreAverage'],
] as const;

/** Null for a playlist whose health was never measured. */
export function stabilityLabel(health: PlaylistHealth | null) {
  if (!health?.measuredAt) return null;
  const { score } = health.stability;
  if (score >= 98 && health.totalIncidents === 0) return 'monitoring.scoreExceptional';
  return SCORE_BANDS.find(([lowest]) => score >= lowest)?.[1] ?? 'monitoring.scorePoor';
}

function incidentsSummaryText(t: TFunction, { incidentsBreakdown: { errors, downtimes } }: PlaylistHealth) {
  const items = [
    errors > 0 && t('monitoring.errorsCount', { count: errors }),
    downtimes > 0 && t('monitoring.outagesCount', { count: downtimes }),
  ].filter(Boolean);
  return items.length > 0
    ? t('monitoring.incidentsLast7Days', { items: formatList(t, items) })
    : t('monitoring.noIncidents7d');
}

export const lastDowntimeText = (t: TFunction, { lastDowntime }: PlaylistHealth) =>
  lastDowntime
    ? t('monitoring.lastDowntime', { duration: lastDowntime.durationText })
    : t('monitoring.noRecentDowntime');

interface Headline {
  title: string;
  detail: string;
  glyph: Glyph;
  tone: string;
  trend?: 'improving' | 'worsening' | 'stable' | undefined;
}

/** Says whether the service is stable, troubled or paused. */
export function stabilityHeadline(t: TFunction, details: DetailedPlaylist): Headline {
  const { health } = details;
  const override = accountOverride(details);
  const state = override ?? pausedNotice(details);
  if (state) {
    const title = t(override ? 'monitoring.monitoringPaused' : state.label);
    return { title, detail: t(state.detail), glyph: state.glyph, tone: TONES.grey };
  }
  if (!health)
    return { title: t('monitoring.loadingError'), detail: '', glyph: 'loadFailed', tone: TONES.grey };
  const incidents = health.trends?.incidents;
  const trend = incidents?.current || incidents?.previous ? incidents.trend : undefined;
  return serviceIsStable(health)
    ? {
        title: t('monitoring.stableService'),
        detail: t('monitoring.noRecentIncidents'),
        glyph: 'checkCircle',
        tone: TONES.green,
        trend,
      }
    : {
        title: t('monitoring.incidentsDetected'),
        detail: incidentsSummaryText(t, health),
        glyph: 'warning',
        tone: TONES.amber,
        trend,
      };
}

/** The label and colour of an outage's impact. */
export function outageImpact({ impact }: DowntimeItem) {
  if (impact === 'total') return { label: 'monitoring.impactTotal', tone: TONES.red } as const;
  if (impact === 'partiel' || impact === 'partial')
    return { label: 'monitoring.impactPartial', tone: TONES.amber } as const;
  if (impact === 'lenteur' || impact === 'slow')
    return { label: 'monitoring.impactSlow', tone: TONES.grey } as const;
  return { label: 'monitoring.impactUnknown', tone: TONES.red } as const;
}

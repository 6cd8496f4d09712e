import type { TFunction } from 'i18next';
import type { TeamCrestCache } from '../data/crests/team_crest_cache.ts';
import {
  channelAvailability,
  competitionText,
  distinctCandidateNames,
  distinctChannelOptions,
  isGuessedBroadcast,
  liveMinute,
  primaryChannel,
  scoreText,
} from '../data/event_presentation.ts';
import type { Broadcast, MatchDetail, SportsEvent } from '../data/records.ts';
import type { LoadedMatch } from './match_detail_cache.ts';

const NO_BROADCAST: Broadcast = {
  status: 'likely',
  channels: [],
  missing: [],
  candidates: [],
  reason: null,
  matchedOnDevice: false,
};

/** Adds the channels, or else the broadcasters, that the detail requests have brought. */
export function effectiveMatchEvent(event: SportsEvent, loaded: LoadedMatch | null): SportsEvent {
  const own = event.broadcast;
  const ofDetail = loaded?.detail?.broadcast;
  const known = new Set(distinctChannelOptions(event).map(({ streamId }) => streamId));
  const extra = [...(loaded?.broadcast?.channels ?? []), ...(ofDetail?.channels ?? [])].filter(
    ({ streamId }) => !known.has(streamId),
  );
  if (extra.length > 0 && !own?.matchedOnDevice) {
    const base = own ?? NO_BROADCAST;
    const status = base.channels.length > 0 || base.status === 'confirmed' ? base.status : 'likely';
    return { ...event, broadcast: { ...base, status, channels: [...base.channels, ...extra] } };
  }
  if (!own?.candidates.length && ofDetail?.candidates.length)
    return { ...event, broadcast: { ...(own ?? ofDetail), candidates: ofDetail.candidates } };
  return event;
}

/** For an event of another playlist, whose stream ids mean nothing here. The broadcasters' names still hold. */
export const withoutChannels = (event: SportsEvent): SportsEvent => ({
  ...event,
  channels: [],
  broadcast: event.broadcast && {
    ...NO_BROADCAST,
    status: 'unknown',
    candidates: event.broadcast.candidates,
  },
});

/** What a match's header shows, from the event and its detail together. */
export function matchFacts(
  t: TFunction,
  crests: Pick<TeamCrestCache, 'competitionLogoUrl'>,
  event: SportsEvent,
  detail: MatchDetail | null,
) {
  const hasBegun = event.status === 'live' || event.status === 'finished';
  const detailScore = detail && scoreText({ ...event, liveScore: detail.score, scores: detail.score });
  return {
    hasBegun,
    score: scoreText(event) ?? detailScore,
    minute: liveMinute(event) ?? detail?.minute ?? null,
    kickoff: detail?.kickoff ?? event.startsAt,
    competition: detail?.competitionName ?? competitionText(t, event),
    competitionLogo:
      event.competitionLogoUrl ?? detail?.competitionLogoUrl ?? crests.competitionLogoUrl(event),
  };
}

/** One line on whether the playlist carries the event. */
export function channelStatusText(t: TFunction, event: SportsEvent) {
  const channel = primaryChannel(event);
  if (channel) {
    const text = t('discovery.live.inPlaylist', { channel: channel.name });
    return isGuessedBroadcast(event) ? `${text} · ${t('discovery.live.probableTag')}` : text;
  }
  const availability = channelAvailability(event);
  if (availability === 'unavailable') {
    const missing = event.broadcast?.missing[0];
    if (!missing) return t('discovery.live.unavailable');
    const key = event.broadcast?.matchedOnDevice ? 'probablyNotInPlaylist' : 'unavailableNamed';
    return t(`discovery.live.${key}`, { channel: missing });
  }
  const [hint] = distinctCandidateNames(event);
  if (availability === 'toConfirm' && (!hint || distinctChannelOptions(event).length > 0))
    return t('discovery.live.toConfirm');
  return hint ? t('discovery.agenda.probably', { channel: hint }) : t('discovery.live.unknown');
}

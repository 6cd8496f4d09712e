import type { TFunction } from 'i18next';
import type { TeamCrestCache } from '../data/crests/team_crest_cache.ts';
import { competitionText, firstOfEach, liveMinute, scoreText } from '../data/event_presentation.ts';
import type { Broadcast, MatchDetail, SportsEvent } from '../data/records.ts';
import type { LoadedMatch } from './match_detail_cache.ts';

/** Adds the channels, or else the broadcasters, that the detail requests have brought. Confirmed channels come first. */
export function effectiveMatchEvent(event: SportsEvent, loaded: LoadedMatch | null): SportsEvent {
  const answers = [event.broadcast, loaded?.broadcast, loaded?.detail?.broadcast].filter(
    (answer) => !!answer,
  );
  const certainty = ({ status }: Broadcast) => (status === 'confirmed' ? 0 : 1);
  const [best, ...others] = answers
    .filter(({ channels }) => channels.length > 0)
    .sort((a, b) => certainty(a) - certainty(b));
  if (best) {
    const channels = [best, ...others].flatMap((answer) => answer.channels);
    const status = best.status === 'unavailable' || best.status === 'unknown' ? 'likely' : best.status;
    return {
      ...event,
      broadcast: { ...best, status, channels: firstOfEach(channels, ({ streamId }) => streamId) },
    };
  }
  const named = answers.find(({ candidates }) => candidates.length > 0);
  return named
    ? { ...event, broadcast: { ...(event.broadcast ?? named), candidates: named.candidates } }
    : event;
}

/** For an event of another playlist, whose stream ids mean nothing here. The broadcasters' names still hold. */
export const withoutChannels = (event: SportsEvent): SportsEvent => ({
  ...event,
  channels: [],
  broadcast: event.broadcast && { ...event.broadcast, status: 'unknown', channels: [], missing: [] },
});

/** What a match's header shows, from the event and its detail together. */
export function matchFacts(
  t: TFunction,
  crests: Pick<TeamCrestCache, 'competitionLogoUrl'>,
  event: SportsEvent,
  detail: MatchDetail | null,
) {
  const [minute, detailMinute] = [liveMinute(event), detail?.minute ?? null];
  const detailScore = detail && scoreText({ ...event, liveScore: detail.score, scores: detail.score });
  // Both are loaded again while the match runs. The one with the later minute is newer.
  const isDetailNewer = event.status === 'live' && detailMinute !== null && detailMinute > (minute ?? 0);
  return {
    score: isDetailNewer ? (detailScore ?? scoreText(event)) : (scoreText(event) ?? detailScore),
    minute: isDetailNewer ? detailMinute : (minute ?? detailMinute),
    kickoff: detail?.kickoff ?? event.startsAt,
    competition: detail?.competitionName ?? competitionText(t, event),
    competitionLogo:
      event.competitionLogoUrl ?? detail?.competitionLogoUrl ?? crests.competitionLogoUrl(event),
  };
}

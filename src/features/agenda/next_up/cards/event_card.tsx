/*
 * Draws the card of a match or custom event at three densities. The full and dense cards stack the
 * sides or title, a status line, a row of facts and the league, whereas the compact one folds
 * score, kick-off and day into its centre and keeps one line for channel and league. What is shown
 * follows from the event's state: a score counts once the match is live or finished, and until
 * then time and channel take its place. Labels and the current time come from useEventLabels.
 */
import { useTranslation } from 'react-i18next';
import { HOUR_MS } from '#core/days.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatList } from '#kit/theme/formats.ts';
import { SportsImage } from '../../cards/crests.tsx';
import type { CalendarEvent } from '../../data/calendar/calendar_event.ts';
import {
  favouriteTeamResult,
  hasStarted,
  isFinished,
  isLiveNow,
  scoreLine,
} from '../../data/calendar/event_state.ts';
import { shortTeamName } from '../../data/sports_names.ts';
import { hasTeams } from '../event_labels.ts';
import { useEventLabels } from '../use_event_labels.ts';
import { CardSurface, type EventCardProps } from './card_surface.tsx';
import styles from './event_card.module.css';
import { leagueLogoUrl } from './league_logos.ts';
import { MatchSide } from './match_side.tsx';

/**
 * Dense and compact cards share one crest size; they differ in what stands between and below the
 * crests.
 */
const CREST_SIZES = { full: 80, dense: 56, compact: 56 };
const RESULT_TEXTS = { win: 'eventCard.victory', draw: 'eventCard.draw', loss: 'eventCard.defeat' } as const;

/** The card of a match or of a custom event. */
export function EventCard({ event, density = 'full', ...surface }: EventCardProps) {
  const { t } = useTranslation();
  const { homeTeam, awayTeam, league } = event.metadata;
  const name = hasTeams(event)
    ? `${shortTeamName(homeTeam ?? '')} vs ${shortTeamName(awayTeam ?? '')}`
    : event.title;
  const label = [name, league, event.iptvChannels[0], isLiveNow(event) && t('common.live')];
  const isCompact = density === 'compact';
  // The compact centre carries the kick-off or score, so a custom event needs it too and shows it
  // under its title. The plain "versus" makes sense between two teams only and is left out there.
  const middle = isCompact ? (
    <CompactCentre event={event} />
  ) : (
    <span className={styles.versus}>{t('common.versus')}</span>
  );
  return (
    <CardSurface {...surface} label={formatList(t, label)}>
      <div className={styles.card} data-density={density}>
        {hasTeams(event) ? (
          <div className={styles.sides}>
            <MatchSide event={event} side="home" size={CREST_SIZES[density]} />
            {middle}
            <MatchSide event={event} side="away" size={CREST_SIZES[density]} />
          </div>
        ) : (
          <>
            <h4 className={styles.title} dir="auto">
              {event.title}
            </h4>
            {isCompact && middle}
          </>
        )}
        {isCompact ? (
          <p className={styles.facts}>
            <ChannelName event={event} />
            {league && <span className={styles.leagueName}>{league}</span>}
          </p>
        ) : (
          <>
            <StatusLine event={event} />
            <InfoRow event={event} />
            {league && <LeagueRow league={league} />}
          </>
        )}
      </div>
    </CardSurface>
  );
}

function CompactCentre({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  const score = scoreLine(event);
  // Stays empty when there is a score but the match is neither live nor finished, and the kick-off
  // and day are then shown instead of the score.
  const state = score && (isLiveNow(event) ? 'live' : isFinished(event) ? 'finished' : null);
  // The status "LIVE" names no period and would repeat the tag above the score.
  const period = event.metadata.matchStatus === 'LIVE' ? null : labels.matchPeriodLabel(event);
  // Read only when a state is set, so full time here means a finished match.
  const caption = state === 'live' ? period : t('common.fullTime');
  return (
    <div className={styles.centre} data-state={state}>
      {state === 'live' && <em>{t('common.live')}</em>}
      <b>{state ? score : labels.kickoff(event)}</b>
      <small>{state ? caption : labels.relativeDayLabel(event)}</small>
    </div>
  );
}

/**
 * Picks one status in order of weight: live score, final score, known channel, then a hint about
 * when a channel may be found. A live match without a score falls through to its channel.
 */
function StatusLine({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  const score = scoreLine(event);
  if (score && isLiveNow(event))
    return (
      <>
        <p className={styles.box} data-result="live">
          <i />
          <b>{score}</b>
          {labels.matchPeriodLabel(event)}
        </p>
        <ChannelName event={event} />
      </>
    );
  if (score && isFinished(event)) {
    // Without a result for a favourite team, the box keeps the score and says just that the match
    // is finished.
    const result = favouriteTeamResult(event);
    return (
      <p className={styles.box} data-result={result}>
        <b>{score}</b>
        {t(result ? RESULT_TEXTS[result] : 'eventCard.finished')}
      </p>
    );
  }
  if (event.iptvChannels.length > 0)
    return (
      <p className={styles.box} data-result="channel">
        <ChannelName event={event} />
      </p>
    );
  // The hints speak of a channel still to be found, so they are limited to matches that have not
  // begun. Custom events and started matches without a channel get no line.
  if (hasStarted(event) || event.eventType !== 'match') return null;
  // With 50 hours to go the hint is channelAtD2, with 30 channelSoonAvailable and with 5
  // channelSearching. Exactly 48 and 24 belong to the earlier hint of each pair.
  const hours = (event.eventDate - labels.now) / HOUR_MS;
  const hint = hours >= 48 ? 'channelAtD2' : hours >= 24 ? 'channelSoonAvailable' : 'channelSearching';
  return <p className={styles.hint}>{t(`eventCard.${hint}`)}</p>;
}

function InfoRow({ event }: { event: CalendarEvent }) {
  const labels = useEventLabels();
  const { venue } = event.metadata;
  // The day is hidden once a match has both a score and a start, when the status line says more. A
  // score on a match that has not started does not hide it, nor does a start without a score.
  const showsDay = scoreLine(event) === null || !(hasStarted(event) || isLiveNow(event));
  return (
    <p className={styles.facts}>
      <span className={styles.time}>
        <AppIcon glyph="time" size="1.1em" />
        {labels.kickoff(event)}
      </span>
      {showsDay && (
        <span className={hasStarted(event) ? styles.time : styles.day}>{labels.relativeDayLabel(event)}</span>
      )}
      {venue && (
        <span>
          <AppIcon glyph="venue" size="1.1em" />
          <bdi>{venue}</bdi>
        </span>
      )}
    </p>
  );
}

function LeagueRow({ league }: { league: string }) {
  // A league without a known logo is shown by name alone.
  const logo = leagueLogoUrl(league);
  return (
    <p className={styles.league}>
      {logo && <SportsImage address={logo} width={22} />}
      <span className={styles.leagueName}>{league}</span>
    </p>
  );
}

/**
 * Names the first channel even when there are several. With an empty list it yields false, which
 * React renders as nothing, so callers need no check of their own.
 */
export const ChannelName = ({ event: { iptvChannels } }: { event: CalendarEvent }) =>
  iptvChannels.length > 0 && (
    <span className={styles.channel}>
      <AppIcon glyph="whereToWatch" size="1.2em" />
      <bdi>{iptvChannels[0]}</bdi>
    </span>
  );

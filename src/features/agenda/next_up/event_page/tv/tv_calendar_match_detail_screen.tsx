import { type KeyboardEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { directionOf } from '#kit/focus/remote_keys.ts';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { SportsImage } from '../../../cards/crests.tsx';
import type { CalendarEvent } from '../../../data/calendar/calendar_event.ts';
import { isFinished, isLiveNow, isRelease, scoreLine } from '../../../data/calendar/event_state.ts';
import type { Lineups, TeamLineup } from '../../../data/calendar/lineups.ts';
import { hasTeams } from '../../event_labels.ts';
import { useEventLabels } from '../../use_event_labels.ts';
import { CountBadge, SectionTitle, YourPlayers } from '../event_cards.tsx';
import { useEventLineups } from '../use_event_lineups.ts';
import styles from './tv_calendar_match_detail_screen.module.css';

const GREEN = '#00ff87';
const STATUSES = {
  probable: { text: 'tvMatchDetail.statusProbable', colour: '#ffaa00' },
  official: { text: 'tvMatchDetail.statusOfficial', colour: GREEN },
  final: { text: 'tvMatchDetail.statusFinal', colour: GREEN },
} as const;

/** The television's page of a calendar event. It has no actions; Up and Down scroll it. */
export function TvCalendarMatchDetailScreen({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const page = useRef<HTMLElement>(null);
  const { lineups, shouldShowLineups } = useEventLineups(event);
  const scroll = ({ key }: KeyboardEvent) => {
    const direction = directionOf(key);
    if (direction !== 'up' && direction !== 'down') return false;
    page.current?.scrollBy({ top: innerHeight * (direction === 'up' ? -0.4 : 0.4), behavior: 'smooth' });
    return true;
  };
  return (
    <TvKeyHandler onKey={scroll}>
      <main
        ref={page}
        className={styles.page}
        style={{ '--event-accent': isLiveNow(event) ? '#ff4444' : '#00d9ff' }}
      >
        <TvFocusable autofocus label={event.title}>
          <Scoreboard event={event} />
        </TvFocusable>
        <div className={styles.body}>
          <Facts event={event} />
          {event.iptvChannels.length > 0 && (
            <section>
              <SectionTitle
                glyph="whereToWatch"
                text={t('tvMatchDetail.whereToWatch')}
                colour="var(--event-accent)"
              >
                <CountBadge text={String(event.iptvChannels.length)} />
              </SectionTitle>
              <ul className={styles.channels}>
                {event.iptvChannels.map((name) => (
                  <li key={name}>
                    <bdi>{name}</bdi>
                    <AppIcon glyph="liveTv" size="1.1em" colour="#ffffff40" />
                  </li>
                ))}
              </ul>
            </section>
          )}
          <YourPlayers event={event} />
          {shouldShowLineups && <TvLineups lineups={lineups} />}
        </div>
      </main>
    </TvKeyHandler>
  );
}

function Scoreboard({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  const { homeTeam, awayTeam, homeTeamLogo, awayTeamLogo, isHomeMatch } = event.metadata;
  const [isLive, isOver] = [isLiveNow(event), isFinished(event)];
  const score = isLive || isOver ? scoreLine(event) : null;
  return (
    <div className={styles.scoreboard}>
      {hasTeams(event) ? (
        <div className={styles.teams}>
          <Team name={homeTeam} logo={homeTeamLogo} isAtHome={isHomeMatch} />
          <div className={styles.centre}>
            {isLive && <span className={styles.pill}>● {labels.matchPeriodLabel(event)}</span>}
            {score ? <b data-live={isLive || undefined}>{score}</b> : <i>{t('matchHeader.vs')}</i>}
            {isOver && <small>{t('tvMatchDetail.fullTime')}</small>}
          </div>
          <Team name={awayTeam} logo={awayTeamLogo} />
        </div>
      ) : (
        <h1 dir="auto">{event.title}</h1>
      )}
      {!isLive && !isOver && (
        <span className={styles.pill}>
          <AppIcon glyph="time" size="1.1em" />
          {labels.relativeDayLabel(event)}
        </span>
      )}
    </div>
  );
}

function Team({
  name,
  logo,
  isAtHome = false,
}: {
  name: string | null;
  logo: string | null;
  isAtHome?: boolean;
}) {
  const { t } = useTranslation();
  const shown = name ?? t('tvMatchDetail.tbd');
  return (
    <div className={styles.team}>
      <span className={styles.crest}>
        <SportsImage address={logo} width={100} fallback={[...shown].slice(0, 2).join('')} />
      </span>
      <h2 dir="auto">{shown}</h2>
      {isAtHome && <small className={styles.pill}>{t('tvMatchDetail.home')}</small>}
    </div>
  );
}

function Facts({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  const { league, thumbnail, venue, city } = event.metadata;
  const status = isLiveNow(event)
    ? `● ${t('tvMatchDetail.live')}`
    : isFinished(event)
      ? null
      : labels.relativeDayLabel(event);
  return (
    <div className={styles.facts}>
      <section>
        {thumbnail && <SportsImage address={thumbnail} width={56} />}
        <div>
          <h3>{league ?? t('tvMatchDetail.competition')}</h3>
          {venue && (
            <p>
              <AppIcon glyph="venue" size="1em" /> {city ? `${venue}, ${city}` : venue}
            </p>
          )}
        </div>
      </section>
      <section>
        <AppIcon glyph="date" size="1.8em" colour="var(--event-accent)" />
        <div>
          <h3>{labels.eventDate(event, 'yMMMMEEEEd')}</h3>
          {!isRelease(event) && <p>{labels.kickoff(event)}</p>}
        </div>
        <small className={styles.pill} data-finished={!status || undefined}>
          {status ?? t('tvMatchDetail.finished')}
        </small>
      </section>
    </div>
  );
}

function TvLineups({ lineups }: { lineups: Lineups | null }) {
  const { t } = useTranslation();
  const { home, away, available, status = 'unavailable' } = lineups ?? {};
  return (
    <section>
      <SectionTitle glyph="lineUps" text={t('tvMatchDetail.lineups')} colour={GREEN}>
        {status !== 'unavailable' && (
          <CountBadge text={t(STATUSES[status].text)} colour={STATUSES[status].colour} />
        )}
        {home?.formation && away?.formation && <CountBadge text={`${home.formation} vs ${away.formation}`} />}
      </SectionTitle>
      {available ? (
        <div className={styles.lineups}>
          <Starters team={home} />
          <Starters team={away} />
        </div>
      ) : (
        <p className={styles.note}>
          {lineups ? <AppIcon glyph="time" size="1.1em" /> : <Spinner size={22} stroke={2} colour={GREEN} />}
          {t(lineups ? 'tvMatchDetail.lineupsNotAnnounced' : 'tvMatchDetail.loadingLineups')}
        </p>
      )}
    </section>
  );
}

function Starters({ team }: { team: TeamLineup | null | undefined }) {
  const { t } = useTranslation();
  if (!team) return <p>{t('tvMatchDetail.tbd')}</p>;
  return (
    <div>
      <h4>
        {team.teamLogo && <SportsImage address={team.teamLogo} width={36} />}
        {team.teamName}
      </h4>
      <p>{team.coach}</p>
      <ul>
        {team.startingXI.map(({ name, number }) => (
          <li key={`${number}/${name}`}>
            <b>{number}</b>
            {name}
          </li>
        ))}
      </ul>
    </div>
  );
}

import type { UIEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { HOUR_MS } from '#core/days.ts';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { SportsImage } from '../../../cards/crests.tsx';
import type { CalendarEvent } from '../../../data/calendar/calendar_event.ts';
import { isFinished, isLiveNow, isRelease, scoreLine } from '../../../data/calendar/event_state.ts';
import { hasTeams, kickoffCountdownText, matchHeaderTitle } from '../../event_labels.ts';
import { useEventLabels } from '../../use_event_labels.ts';
import styles from './match_header.module.css';

const COLLAPSING_HEIGHT = 256;

/** The scroll handler of the page that holds the header. It collapses the header without rendering it again. */
export function followScroll({ currentTarget: page }: UIEvent<HTMLElement>) {
  page.style.setProperty('--collapsed', String(Math.min(1, page.scrollTop / COLLAPSING_HEIGHT)));
}

export function MatchHeader({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { league, thumbnail, isHomeMatch, homeTeam, awayTeam, homeTeamLogo, awayTeamLogo } = event.metadata;
  return (
    <>
      <header className={styles.toolbar}>
        <IconButton glyph="back" label={t('common.back')} filled onPress={() => close()} />
        <h1 dir="auto">{matchHeaderTitle(event)}</h1>
      </header>
      <div className={styles.expanded}>
        <p className={styles.competition}>
          {league && thumbnail && (
            <SportsImage
              address={thumbnail}
              width={18}
              fallback={<AppIcon glyph="star" size={16} colour="#ffb627" />}
            />
          )}
          {league && <span>{league}</span>}
          {league && isHomeMatch && '·'}
          {isHomeMatch && <b>{t('matchDetail.atHome')}</b>}
        </p>
        {hasTeams(event) ? (
          <div className={styles.teams}>
            <TeamCrest address={homeTeamLogo} name={homeTeam ?? t('matchHeader.home')} />
            <HeaderCentre event={event} />
            <TeamCrest address={awayTeamLogo} name={awayTeam ?? t('matchHeader.away')} />
          </div>
        ) : (
          <>
            <h2 dir="auto">{event.title}</h2>
            {!isRelease(event) && <HeaderCentre event={event} />}
          </>
        )}
        <KickoffChip event={event} />
      </div>
    </>
  );
}

const TeamCrest = ({ address, name }: { address: string | null; name: string }) => (
  <div className={styles.team}>
    <span className={styles.crest}>
      <SportsImage address={address} width={58} fallback={<b>{[...name][0]}</b>} />
    </span>
    <span dir="auto">{name}</span>
  </div>
);

function HeaderCentre({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  const score = scoreLine(event);
  const isLive = isLiveNow(event);
  if (!isLive && !isFinished(event))
    return (
      <div className={styles.centre}>
        <b>{labels.kickoff(event)}</b>
        <small>{labels.eventDate(event, 'EEE d MMM')}</small>
      </div>
    );
  return (
    <div className={styles.centre}>
      {score ? <b>{score}</b> : <i>{t('matchHeader.vs')}</i>}
      <span className={styles.status} data-live={isLive || undefined}>
        {isLive ? `● ${labels.matchPeriodLabel(event)}` : t('matchHeader.finished')}
      </span>
    </div>
  );
}

function KickoffChip({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  if (isLiveNow(event) || isFinished(event)) return null;
  const remainingMs = event.eventDate - labels.now;
  const isCountingDown = !isRelease(event) && remainingMs < 24 * HOUR_MS;
  const countdown = () =>
    remainingMs < 0
      ? t('matchDetail.inProgress')
      : t('matchDetail.kickoffIn', { time: kickoffCountdownText(t, remainingMs) });
  return (
    <p className={styles.chip} data-started={remainingMs < 0 || undefined}>
      <AppIcon glyph="time" size={15} />
      {isCountingDown ? countdown() : labels.relativeDayLabel(event)}
    </p>
  );
}

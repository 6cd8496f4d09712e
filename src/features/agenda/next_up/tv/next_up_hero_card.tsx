import { useTranslation } from 'react-i18next';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import type { CalendarEvent } from '../../data/calendar/calendar_event.ts';
import { isLiveNow, isRelease, scoreLine } from '../../data/calendar/event_state.ts';
import { FeaturedBackdrop } from '../cards/event_artwork.tsx';
import { ChannelName } from '../cards/event_card.tsx';
import { MatchSide } from '../cards/match_side.tsx';
import { hasTeams } from '../event_labels.ts';
import { useEventLabels } from '../use_event_labels.ts';
import { useOpenEvent } from '../use_open_event.tsx';
import styles from './next_up_hero_card.module.css';

interface HeroProps {
  event: CalendarEvent;
  /** Null unless the match is live and its score is known. */
  liveScore: string | null;
}

/** Today's first event on the television. */
export function NextUpHeroCard({ event, ...focus }: { event: CalendarEvent; autofocus: boolean }) {
  const openNextUpEvent = useOpenEvent();
  const liveScore = isLiveNow(event) ? scoreLine(event) : null;
  const Variant = isRelease(event) || event.metadata.backdropPath ? BackdropHero : MatchHero;
  return (
    <div className={styles.hero} style={{ '--event-accent': liveScore ? '#ff4444' : '#7b73ff' }}>
      <TvFocusCard
        {...focus}
        shape="list"
        cornerRadius={24}
        showRing
        label={event.title}
        onSelect={() => openNextUpEvent(event)}
      >
        <Variant key={`${event.eventType}_${event.title}`} event={event} liveScore={liveScore} />
      </TvFocusCard>
    </div>
  );
}

function BackdropHero({ event, liveScore }: HeroProps) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  const { league, venue } = event.metadata;
  const isLive = isLiveNow(event);
  return (
    <div className={styles.backdropHero}>
      <FeaturedBackdrop event={event} />
      <div className={styles.texts}>
        <span className={styles.badge} data-live={liveScore ?? undefined}>
          {liveScore ? `● ${t('common.live')}` : labels.eventKindLabel(event)}
        </span>
        <h2>{event.title}</h2>
        <div className={styles.facts}>
          <b>{t('eventCard.todayLabel')}</b>
          {/* A release has a day but no time. */}
          {!isRelease(event) && <span>{liveScore ?? labels.kickoff(event)}</span>}
          {league && <span className={styles.league}>{league}</span>}
          {venue && <span>{venue}</span>}
          <ChannelName event={event} />
        </div>
        {event.description && <p>{event.description}</p>}
        <span
          className={styles.action}
          data-filled={isLive || isRelease(event) || event.iptvChannels.length > 0 || undefined}
        >
          {isLive ? `${t('common.watch')} ${t('common.live')}` : t('mediaDetail.viewDetails')}
        </span>
      </div>
    </div>
  );
}

function MatchHero({ event, liveScore }: HeroProps) {
  const { t } = useTranslation();
  const labels = useEventLabels();
  const { league, venue } = event.metadata;
  return (
    <div className={styles.matchHero}>
      <header>
        <span className={styles.league}>{league}</span>
        {liveScore ? (
          <span className={styles.badge} data-live>
            {t('common.live')}
          </span>
        ) : (
          <time>{labels.kickoff(event)}</time>
        )}
      </header>
      {hasTeams(event) ? (
        <div className={styles.sides}>
          <MatchSide event={event} side="home" size={84} />
          {liveScore ? <b>{liveScore}</b> : <i>{t('common.versus')}</i>}
          <MatchSide event={event} side="away" size={84} />
        </div>
      ) : (
        <h2>{event.title}</h2>
      )}
      <div className={styles.facts}>
        <ChannelName event={event} />
        {venue && <span>{venue}</span>}
        <b>{t('eventCard.todayLabel')}</b>
      </div>
    </div>
  );
}

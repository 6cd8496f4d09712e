import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { LivePulseDot } from '#kit/painters/live_pulse_dot.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda, useCrests } from '../../agenda_services.ts';
import { CompetitionBadge, EventCrest, SportFieldBackdrop, SportsImage } from '../../cards/crests.tsx';
import { useEventPlayback } from '../../cards/use_event_playback.ts';
import { channelStatusText } from '../../cards/watch_text.ts';
import { kickoffText, matchTitle } from '../../data/event_presentation.ts';
import type { AgendaEntry, SportsEvent } from '../../data/records.ts';
import { shortTeamName } from '../../data/sports_names.ts';
import { hasMatchAlert } from '../../follows/follow_editor.ts';
import { reminderFollow } from '../../follows/use_match_alert.ts';
import { matchFacts } from '../match_presentation.ts';
import { useMatch } from '../use_match.ts';
import { recommendedOption, watchOptionChannel } from '../watch_options.ts';
import { MatchInfosCard, RecentFormCard, WhereToWatchCard } from './match_cards.tsx';
import styles from './match_detail.module.css';

export interface MatchDetailViewProps {
  entry: AgendaEntry;
  /** Beside the wide agenda's list, as a page of its own, or beside the list on a television. */
  layout: 'pane' | 'screen' | 'tv';
  /** Opens the alerts of the follow behind the match. With it, a coming match shows whether the viewer is reminded. */
  onFollowAlerts?: (() => void) | undefined;
}

const SETTLE_MS = 300;

/** Who plays, where to watch it, and what else is known about a match. */
export const MatchDetailView = (props: MatchDetailViewProps) => (
  <Match key={props.entry.event.id} {...props} />
);

function Match({ entry, layout, onFollowAlerts }: MatchDetailViewProps) {
  const { t } = useTranslation();
  const { playEventChannel } = useEventPlayback();
  const { event, detail, options } = useMatch(entry.event, SETTLE_MS);
  const [chosenId, setChosenId] = useState<number | null>(null);
  const selected = options.find(({ streamId }) => streamId === chosenId) ?? recommendedOption(options);
  const follow = useNotifier(useAgenda().agendaStore, ({ follows }) => reminderFollow(entry, follows));
  const alertOn = follow && hasMatchAlert(follow);
  const facts = matchFacts(t, useCrests(), event, detail);
  const kickoffLine = [
    detail?.round,
    detail?.venue,
    facts.kickoff !== null && t('discovery.match.kickoffAt', { time: formatClock(facts.kickoff) }),
  ].filter(Boolean);
  return (
    <article className={styles.view} data-layout={layout} aria-label={matchTitle(event)}>
      <MatchHero event={event} facts={facts} />
      <div className={styles.body}>
        {kickoffLine.length > 0 && <p className={styles.kickoff}>{kickoffLine.join(' · ')}</p>}
        {selected ? (
          <ActionButton
            variant="primary"
            icon="play"
            label={
              layout === 'screen'
                ? t('discovery.live.watchOn', { channel: selected.channel.name })
                : t('common.watch')
            }
            onPress={() => playEventChannel(watchOptionChannel(selected))}
          />
        ) : (
          event.status !== 'finished' && (
            <p className={styles.status}>
              <AppIcon glyph="whereToWatch" size="1.4em" />
              {channelStatusText(t, event)}
            </p>
          )
        )}
        {onFollowAlerts && follow && (
          <ActionButton
            icon={alertOn ? 'reminderOn' : 'reminderOff'}
            label={t(alertOn ? 'mediaDetail.reminderOn' : 'discovery.match.remindMe')}
            onPress={onFollowAlerts}
          />
        )}
        {selected && (
          <WhereToWatchCard event={event} options={options} selected={selected} onSelect={setChosenId} />
        )}
        <div className={styles.facts}>
          <MatchInfosCard detail={detail} why={(detail?.why[0] ?? entry.followedBy[0])?.name} />
          {detail && <RecentFormCard event={event} detail={detail} showsNames={layout === 'screen'} />}
        </div>
      </div>
    </article>
  );
}

function MatchHero({ event, facts }: { event: SportsEvent; facts: ReturnType<typeof matchFacts> }) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const { score, minute, competition, competitionLogo } = facts;
  const team = (side: 'home' | 'away', name: string) => (
    <div className={styles.team}>
      <EventCrest event={event} side={side} size={74} />
      <h2 dir="auto">{shortTeamName(name)}</h2>
    </div>
  );
  return (
    <header className={styles.hero}>
      <div className={styles.field}>
        <SportFieldBackdrop sport={event.sport} />
      </div>
      <div className={styles.top}>
        {event.status === 'live' && (
          <span className={styles.badge} data-live="">
            <LivePulseDot size={7} colour="#fff" />
            {minute === null
              ? t('discovery.live.badgeLive')
              : t('discovery.live.badgeLiveMinute', { minute })}
          </span>
        )}
        {event.status === 'finished' && (
          <span className={styles.badge}>{t('discovery.agenda.finished')}</span>
        )}
        <span className={styles.competition}>
          {competitionLogo && <SportsImage address={competitionLogo} width={18} />}
          <span>{competition}</span>
        </span>
      </div>
      {event.home && event.away ? (
        <div className={styles.teams}>
          {team('home', event.home)}
          <div className={styles.centre}>
            <strong data-score={score ? '' : undefined}>{score ?? kickoffText(event)}</strong>
            {!score && event.startsAt !== null && (
              <span className={styles.badge}>
                {formatDateLocalized('EEE d MMM', new Date(event.startsAt))}
              </span>
            )}
          </div>
          {team('away', event.away)}
        </div>
      ) : (
        <div className={styles.team} data-alone="">
          <CompetitionBadge event={event} size={76} />
          <h2 dir="auto">{matchTitle(event)}</h2>
        </div>
      )}
    </header>
  );
}

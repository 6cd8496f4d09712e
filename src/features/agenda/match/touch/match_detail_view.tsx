import { type RefObject, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { PageBar } from '#kit/pages/page_bar.tsx';
import { LivePulseDot } from '#kit/painters/live_pulse_dot.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatLine, useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda, useCrests } from '../../agenda_services.ts';
import { CompetitionBadge, EventCrest, SportFieldBackdrop, SportsImage } from '../../cards/crests.tsx';
import { LeadTimeCard } from '../../cards/lead_time_card.tsx';
import { useEventPlayback } from '../../cards/use_event_playback.ts';
import { channelStatusText } from '../../cards/watch_text.ts';
import type { CalendarZone } from '../../data/calendar/calendar_zone.ts';
import { hasStarted } from '../../data/calendar/event_state.ts';
import { matchTitle } from '../../data/event_presentation.ts';
import type { AgendaEntry, SportsEvent } from '../../data/records.ts';
import { shortTeamName } from '../../data/sports_names.ts';
import { hasMatchAlert } from '../../follows/follow_editor.ts';
import { alertFollow } from '../../follows/use_match_alert.ts';
import { useMatchFollow } from '../../follows/use_match_follow.ts';
import { showFollowConfirmSheet } from '../../pages.ts';
import { type MatchFacts, matchFacts } from '../match_presentation.ts';
import { useMatch } from '../use_match.ts';
import { useMatchSheet } from '../use_match_sheet.ts';
import { recommendedOption, watchOptionChannel } from '../watch_options.ts';
import { LineupsCard } from './lineups_card.tsx';
import { MatchInfosCard, RecentFormCard, WhereToWatchCard, YourPlayersCard } from './match_cards.tsx';
import styles from './match_detail.module.css';

export interface MatchDetailViewProps {
  entry: AgendaEntry;
  /** Beside the wide agenda's list, as a page of its own, or beside the list on a television. */
  layout: 'pane' | 'screen' | 'tv';
  /** The calendar's time zone, for a match that was opened there. */
  zone?: CalendarZone;
  /** Opens the alerts of the follow behind the match. By default that is all it does. */
  onFollowAlerts?: (() => void) | undefined;
}

const SETTLE_MS = 300;

/** Who plays, where to watch it, and what else is known about a match. */
export const MatchDetailView = (props: MatchDetailViewProps) => (
  <Match key={props.entry.event.id} {...props} />
);

function Match({ entry, layout, zone, onFollowAlerts }: MatchDetailViewProps) {
  const { t } = useTranslation();
  const { playEventChannel } = useEventPlayback();
  const match = useMatch(entry.event, SETTLE_MS);
  const { event, detail, options, inCalendar } = match;
  const { lineups, areLineupsExpected, yourPlayers } = useMatchSheet(entry, inCalendar, SETTLE_MS);
  const names = useRef<HTMLDivElement>(null);
  const [chosenId, setChosenId] = useState<number | null>(null);
  const selected = options.find(({ streamId }) => streamId === chosenId) ?? recommendedOption(options);
  const follow = useNotifier(useAgenda().agendaStore, ({ follows }) => alertFollow(entry, follows));
  const alertOn = follow && hasMatchAlert(follow);
  const screen = useScreen();
  const { offer, offered, isFollowing, follow: followOffered } = useMatchFollow(entry);
  const followTeam = async () => {
    const added = await followOffered();
    if (added && screen.isMounted()) void showFollowConfirmSheet(screen, added);
  };
  const facts = matchFacts(t, useCrests(), match, zone);
  const kickoffLine = [
    detail?.round,
    facts.venue,
    facts.clock && t('discovery.match.kickoffAt', { time: facts.clock.hour }),
  ].filter(Boolean);
  return (
    <article className={styles.view} data-layout={layout} aria-label={matchTitle(event)}>
      {layout === 'screen' && <PageBar name={matchTitle(event)} largeName={names} />}
      <MatchHero event={event} facts={facts} names={names} />
      <div className={styles.body}>
        {kickoffLine.length > 0 && <p className={styles.kickoff}>{formatLine(kickoffLine)}</p>}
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
        {follow && (onFollowAlerts || !inCalendar) ? (
          <ActionButton
            icon={alertOn ? 'reminderOn' : 'reminderOff'}
            label={t(alertOn ? 'mediaDetail.reminderOn' : 'discovery.match.remindMe')}
            onPress={onFollowAlerts ?? (() => void showFollowConfirmSheet(screen, follow))}
          />
        ) : inCalendar ? (
          !hasStarted(inCalendar) && <LeadTimeCard event={inCalendar} />
        ) : (
          offer === 'open' &&
          offered && (
            <ActionButton
              icon="add"
              label={t('discovery.live.followTeam', {
                name: shortTeamName(offered.name, offered.entityType),
              })}
              onPress={isFollowing ? undefined : () => void followTeam()}
            />
          )
        )}
        {selected && (
          <WhereToWatchCard event={event} options={options} selected={selected} onSelect={setChosenId} />
        )}
        <div className={styles.facts}>
          <MatchInfosCard
            venue={facts.venue}
            detail={detail}
            why={detail?.followed[0] ?? entry.followedBy[0]?.name}
          />
          {detail && <RecentFormCard event={event} detail={detail} showsNames={layout === 'screen'} />}
        </div>
        <YourPlayersCard players={yourPlayers} />
        {(lineups || areLineupsExpected) && <LineupsCard event={event} lineups={lineups} />}
      </div>
    </article>
  );
}

function MatchHero({
  event,
  facts,
  names,
}: {
  event: SportsEvent;
  facts: MatchFacts;
  names: RefObject<HTMLDivElement | null>;
}) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const { score, minute, period, competition, competitionLogo, clock } = facts;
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
            {minute !== null
              ? t('discovery.live.badgeLiveMinute', { minute })
              : formatLine([t('discovery.live.badgeLive'), period])}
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
        <div ref={names} className={styles.teams}>
          {team('home', event.home)}
          <div className={styles.centre}>
            <strong data-score={score ? '' : undefined}>{score ?? clock?.hour}</strong>
            {!score && clock && (
              <span className={styles.badge}>{formatDateLocalized('EEE d MMM', new Date(clock.day))}</span>
            )}
          </div>
          {team('away', event.away)}
        </div>
      ) : (
        <div ref={names} className={styles.team} data-alone="">
          <CompetitionBadge event={event} size={76} />
          <h2 dir="auto">{matchTitle(event)}</h2>
        </div>
      )}
    </header>
  );
}

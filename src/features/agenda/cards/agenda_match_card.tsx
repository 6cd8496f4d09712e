/*
 * Draws a match that is upcoming or finished as a row: start time, crests, texts and a mark at the
 * end. The entry supplies the event and the reason it is followed, while `watch` feeds the line
 * about channels. The end mark depends on the state of the match first, then on whether it can be
 * watched, and last on the reminder.
 */
import { useTranslation } from 'react-i18next';
import { canWatchNow, type MatchedEntry, type WhereToWatch } from '../data/channels/where_to_watch.ts';
import { competitionText, followedReason, matchTitle } from '../data/event_presentation.ts';
import styles from './agenda_card.module.css';
import { ChannelAvailabilityLine } from './channel_availability_line.tsx';
import { CrestPair, SportFieldBackdrop } from './crests.tsx';
import { AgendaTimeColumn, RoundIconBadge } from './small_views.tsx';

/** What the match card and the title card have in common. */
export interface AgendaCardLayout {
  /**
   * Passed on to the time column only, so it has no effect when that column is hidden.
   */
  showDay?: boolean;
  tvLayout?: boolean;
  /** False when the row around the card shows the date itself. */
  showTimeColumn?: boolean;
}

interface AgendaMatchCardProps extends AgendaCardLayout {
  entry: MatchedEntry;
  watch: WhereToWatch | undefined;
  /**
   * Shows only while the match is neither finished nor watchable; the play icon takes precedence
   * over the reminder.
   */
  alertOn: boolean;
}

/** A match that is not live. */
export function AgendaMatchCard({
  entry,
  watch,
  alertOn,
  showDay = false,
  tvLayout = false,
  showTimeColumn = true,
}: AgendaMatchCardProps) {
  const { t } = useTranslation();
  const { event } = entry;
  const isFinished = event.status === 'finished';
  const canWatch = canWatchNow(event);
  // Without a name the "you follow" part of the subtitle is left out, along with its dot.
  const name = followedReason(entry);
  // On a television these are placed on a sport backdrop, but only if both teams are known;
  // otherwise they stand alone.
  const crests = tvLayout ? (
    <CrestPair event={event} size={38} gap={4} badgeSize={64} />
  ) : (
    <CrestPair event={event} size={32} gap={-6} />
  );
  // React would write `false` as the text "false" into a data attribute. With undefined the
  // attribute is absent, so a style rule can test for its mere presence.
  return (
    <div className={styles.card} data-tv={tvLayout || undefined} data-finished={isFinished || undefined}>
      {showTimeColumn && event.startsAt !== null && (
        <AgendaTimeColumn date={event.startsAt} showDay={showDay} tvLayout={tvLayout} />
      )}
      <span className={styles.leading}>
        {tvLayout && event.home && event.away ? (
          <SportFieldBackdrop sport={event.sport} width={130} height={84} radius={12}>
            {crests}
          </SportFieldBackdrop>
        ) : (
          crests
        )}
      </span>
      <span className={styles.texts}>
        <span className={styles.title}>
          <bdi>{matchTitle(event)}</bdi>
        </span>
        <span className={styles.subtitle}>
          {competitionText(t, event)}
          {name && ` · ${t('discovery.agenda.youFollow', { name })}`}
        </span>
        <ChannelAvailabilityLine watch={watch} fontSize={tvLayout ? 15 : 12} />
      </span>
      {isFinished ? (
        <span className={styles.finished}>{t('discovery.agenda.finished')}</span>
      ) : (
        <RoundIconBadge
          icon={canWatch ? 'play' : alertOn ? 'reminderOn' : 'reminderOff'}
          size={tvLayout ? 46 : 32}
          active={!canWatch && alertOn}
        />
      )}
    </div>
  );
}

/*
 * Shows a calendar event's page, choosing the television or the phone layout. The outer component
 * keeps the event current and repaints it as time passes; the phone layout adds the channel search
 * and the lineups, and hands both to its cards. The two cards that open a channel share one
 * handler and one `openingName`, so a single channel is opened at a time.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useKit } from '#kit/kit_services.ts';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { useScreen } from '#kit/screen_context.ts';
import { TrackedScreen } from '#kit/tracked_screen.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda } from '../../agenda_services.ts';
import type { CalendarEvent } from '../../data/calendar/calendar_event.ts';
import { hasStarted, isFinished, isLiveNow } from '../../data/calendar/event_state.ts';
import { useRepaint } from '../use_event_labels.ts';
import { MatchDetailsCard, RemindMeCard, YourPlayers } from './event_cards.tsx';
import styles from './event_page.module.css';
import { NowOnAirCard, WhereToWatchPanel } from './touch/channel_cards.tsx';
import { LineupsCard } from './touch/lineups_card.tsx';
import { followScroll, MatchHeader } from './touch/match_header.tsx';
import { type BroadcastChannelMatch, useBroadcastChannels } from './touch/use_broadcast_channels.ts';
import { TvCalendarMatchDetailScreen } from './tv/tv_calendar_match_detail_screen.tsx';
import { useEventLineups } from './use_event_lineups.ts';

const TICK_MS = 30_000;

/** The page of a calendar event. It follows the calendar, so that a new score shows while it is open. */
export function MatchDetailScreen({ event: opened }: { event: CalendarEvent }) {
  const { isTvDevice } = useKit().device;
  const { calendar, featureUsage } = useAgenda();
  // Looks the event up again by id when the calendar changes. If it has left the calendar, the
  // event the page was opened with stays on show.
  const event = useNotifier(calendar, ({ events }) => events.find(({ id }) => id === opened.id)) ?? opened;
  // Whether a match has started or is live depends on the time, which changes without any news
  // from the calendar. The tick lets the reminder and on-air cards come and go, and a finished
  // event no longer needs it.
  useRepaint(TICK_MS, !isFinished(event));
  // Placed before the choice of layout, so both kinds of device count as a use.
  useEffect(() => void featureUsage.markFeatureUsed('matchSheet'), [featureUsage]);
  if (isTvDevice) return <TvCalendarMatchDetailScreen event={event} />;
  return (
    <TrackedScreen name="match_detail">
      <PhoneMatchDetail event={event} />
    </TrackedScreen>
  );
}

function PhoneMatchDetail({ event }: { event: CalendarEvent }) {
  const { t } = useTranslation();
  const { liveTuner } = useAgenda();
  const screen = useScreen();
  const { matches, isSearching } = useBroadcastChannels(event);
  const { lineups, shouldShowLineups } = useEventLineups(event);
  // The name of the channel being opened, or null. It serves both as a lock and to place the
  // spinner.
  const [openingName, setOpeningName] = useState<string | null>(null);
  // The first broadcaster found in the playlist; those without a channel remain in the panel.
  const firstMatched = matches.find(({ channel }) => channel);

  function showMatchSnack(text: string) {
    // Takes down the message on show, so that repeated taps do not queue up. The check matters
    // because tuning may end after the page has closed.
    if (screen.isMounted()) screen.snackBars.hideCurrent();
    showSnackBar(screen, text, { durationMs: 4000, background: '#252b3a' });
  }

  async function openMatchChannel({ name, channel }: BroadcastChannelMatch) {
    // While the search runs, a missing channel may still turn up, so the tap does nothing.
    // Afterwards it is answered with a message, even if another channel is being opened.
    if (!channel) return isSearching ? undefined : showMatchSnack(t('eventDetail.channelNotAvailable'));
    // Holds for the whole page: a second channel cannot be tuned until the first attempt ends.
    if (openingName !== null) return;
    setOpeningName(name);
    // `finally` releases the lock even if tuning throws; otherwise the spinner would stay and no
    // channel could be opened again.
    const outcome = await liveTuner.tune(channel).finally(() => setOpeningName(null));
    // Other outcomes pass without a message.
    if (outcome === 'unavailable') showMatchSnack(t('matchDetail.openFailed'));
  }

  return (
    <main className={styles.page} onScroll={followScroll}>
      <MatchHeader event={event} />
      <div className={styles.body}>
        {firstMatched && !isFinished(event) && (
          <NowOnAirCard
            match={firstMatched}
            isLive={isLiveNow(event)}
            isOpening={openingName === firstMatched.name}
            onOpen={openMatchChannel}
          />
        )}
        <WhereToWatchPanel
          matches={matches}
          isSearching={isSearching}
          openingName={openingName}
          onOpen={openMatchChannel}
        />
        {!hasStarted(event) && <RemindMeCard event={event} />}
        <MatchDetailsCard event={event} />
        <YourPlayers event={event} />
        {shouldShowLineups && (
          <LineupsCard
            lineups={lineups}
            homeName={event.metadata.homeTeam}
            awayName={event.metadata.awayTeam}
          />
        )}
      </div>
    </main>
  );
}

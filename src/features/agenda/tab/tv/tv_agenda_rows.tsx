import { memo, type ReactNode, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type KeyHandler, TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { TvFocusFrame } from '#kit/focus/frames.tsx';
import { stepAlong } from '#kit/focus/remote_keys.ts';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { showInfoToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { formatLine, useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAgenda, useCrests } from '../../agenda_services.ts';
import { AgendaPoster } from '../../cards/agenda_vod_card.tsx';
import { calendarItemStatus, calendarItemTitle } from '../../cards/calendar_item_texts.ts';
import { SportsImage } from '../../cards/crests.tsx';
import { CalendarKindBadge, LiveProgressBar } from '../../cards/small_views.tsx';
import { TvActionPill, TvMatchCrests, TvStatusTag } from '../../cards/tv/tv_blocks.tsx';
import { useKeyActions } from '../../cards/tv/tv_hints.tsx';
import { availabilityLine, liveAvailabilityLine, sportGradient } from '../../cards/tv/tv_presentation.ts';
import shared from '../../cards/tv/tv_sports.module.css';
import { useEventPlayback } from '../../cards/use_event_playback.ts';
import type { CalendarAgendaItem } from '../../data/calendar_agenda_item.ts';
import {
  canWatchNow,
  type MatchedEntry,
  type MatchedEvent,
  primaryChannel,
  type WhereToWatch,
} from '../../data/channels/where_to_watch.ts';
import {
  competitionText,
  followedReason,
  kickoffText,
  liveMinute,
  liveProgress,
  matchTitle,
  scoreText,
} from '../../data/event_presentation.ts';
import { shortTeamName } from '../../data/sports_names.ts';
import { hasMatchAlert } from '../../follows/follow_editor.ts';
import { alertFollow, matchAlertHint, useMatchAlert } from '../../follows/use_match_alert.ts';
import { openMatchDetailPage } from '../../match/match_detail_page.tsx';
import { TvLiveTag } from '../../match/tv/tv_match_header.tsx';
import { useWatchOptions } from '../../match/use_match.ts';
import { useChosenReminders } from '../../use_reminder.ts';
import { useOpenAgendaTitle } from '../use_agenda_titles.ts';
import styles from './tv_agenda_rows.module.css';

/** More letters than this need two lines, and smaller ones. */
const LONG_TITLE = 34;

interface RowProps {
  autofocus: boolean;
  showDay: boolean;
  showsPictures: boolean;
}

/** A match. It stays the same element when it goes live, so that it keeps the focus. */
export const AgendaMatchRow = memo(function AgendaMatchRow({
  autofocus,
  showDay,
  showsPictures,
  entry,
  watch,
  now,
}: RowProps & { entry: MatchedEntry; watch: WhereToWatch | undefined; now: number }) {
  const { t } = useTranslation();
  const screen = useScreen();
  const { playEventChannel } = useEventPlayback();
  const toggleMatchAlert = useMatchAlert();
  const follow = useNotifier(useAgenda().agendaStore, (store) => alertFollow(entry, store.follows));
  const [wantsOthers, setWantsOthers] = useState(false);
  const node = useFocusNode();
  const { event } = entry;
  const isLive = event.status === 'live';
  const isFinished = event.status === 'finished';
  const channel = canWatchNow(event) ? primaryChannel(event) : null;
  const canPlay = isLive && channel !== null;
  const isOnOthers = canPlay && wantsOthers;

  const open = () => void openMatchDetailPage(screen, { entry });
  const playOrOpen = () => (channel ? playEventChannel(channel) : open());
  const openHint = t('tvV2.hint.open');
  const switchPill: KeyHandler = (key) => {
    if (!canPlay || stepAlong('horizontal', key) !== (isOnOthers ? -1 : 1)) return false;
    setWantsOthers(!isOnOthers);
    return true;
  };
  const others = t('tvV2.agenda.hintOtherChannels');
  const keys = useKeyActions(node, {
    ok:
      canPlay && !isOnOthers
        ? { text: t('common.watch'), run: playOrOpen }
        : { text: isOnOthers ? others : openHint, run: open },
    forward: canPlay && !isOnOthers && others,
    okLong: canPlay
      ? { text: openHint, run: open }
      : follow && !follow.legacy
        ? { text: matchAlertHint(t, follow, 'hintRemind'), run: () => void toggleMatchAlert(follow) }
        : null,
  });

  const followed = followedReason(entry);
  const face = (focused: boolean) =>
    isLive ? (
      <LiveMatchCard
        event={event}
        watch={watch}
        now={now}
        highlighted={focused ? (isOnOthers ? 'others' : 'main') : null}
      />
    ) : (
      <AgendaRowFrame
        day={showDay ? event.startsAt : null}
        time={kickoffText(event)}
        artwork={
          <span className={styles.crests} style={{ background: sportGradient(event.sport) }}>
            {showsPictures && <TvMatchCrests event={event} size={38} gap={6} />}
          </span>
        }
        title={matchTitle(event, scoreText(event))}
        subtitle={formatLine([
          event.competitionLabel && shortTeamName(event.competitionLabel, 'competition'),
          watch && availabilityLine(t, watch),
          followed && t('discovery.agenda.youFollow', { name: shortTeamName(followed) }),
        ])}
        tag={
          isFinished ? (
            <RowTag state="finished" />
          ) : (
            follow && <RowTag state={hasMatchAlert(follow) ? 'on' : 'off'} />
          )
        }
      />
    );
  return (
    <TvKeyHandler onKey={switchPill}>
      <TvFocusable
        {...keys}
        autofocus={autofocus}
        onPlay={playOrOpen}
        onFocusChange={(focused) => focused || setWantsOthers(false)}
      >
        {(focused) => <TvFocusFrame>{face(focused)}</TvFocusFrame>}
      </TvFocusable>
    </TvKeyHandler>
  );
});

/** A film, an episode or a star's appearance. */
export const AgendaNextUpRow = memo(function AgendaNextUpRow({
  autofocus,
  showDay,
  showsPictures,
  item,
}: RowProps & { item: CalendarAgendaItem }) {
  const { t } = useTranslation();
  const screen = useScreen();
  const { calendar } = useAgenda();
  const openTitle = useOpenAgendaTitle();
  const chosenReminder = useChosenReminders();
  /** What the viewer wants while the request runs. */
  const [wanted, setWanted] = useState<boolean | null>(null);
  const isChanging = useRef(false);
  const node = useFocusNode();
  const { kind, tmdbId, available } = item;
  const title =
    tmdbId === null || kind === 'star'
      ? null
      : ({ tmdbId, kind: kind === 'episode' ? 'series' : 'movie' } as const);
  const isReminded = wanted ?? (title && chosenReminder(title)) ?? item.reminder;
  // New episodes of favourite series are announced anyway, and the playlist has the series already.
  const offersReminder = title !== null && (isReminded || (title.kind === 'movie' && !available));
  const keys = useKeyActions(node, {
    ok: { text: t(available ? 'common.watch' : 'tvV2.hint.open'), run: () => openTitle(item) },
    okLong: offersReminder
      ? {
          text: t(isReminded ? 'tvV2.agenda.hintUnremind' : 'tvV2.agenda.hintRemind'),
          run: () => void toggleAgendaReminder(),
        }
      : null,
  });

  async function toggleAgendaReminder() {
    if (!title || isChanging.current) return;
    isChanging.current = true;
    setWanted(!isReminded);
    const isDone = await (isReminded
      ? calendar.reminders.clear(title)
      : calendar.reminders.set({ ...title, title: item.title, posterUrl: item.posterUrl }));
    isChanging.current = false;
    setWanted(null);
    if (isDone)
      showInfoToast(
        screen,
        t(isReminded ? 'discovery.agenda.reminderCleared' : 'discovery.agenda.reminderSet'),
      );
  }
  return (
    <TvFocusable {...keys} autofocus={autofocus}>
      <TvFocusFrame>
        <AgendaRowFrame
          day={showDay ? item.date : null}
          // Releases have a day but no hour.
          time={<CalendarKindBadge kind={kind} large />}
          artwork={
            <AgendaPoster address={showsPictures ? item.posterUrl : null} width={56} height={76} radius={8} />
          }
          title={calendarItemTitle(t, item)}
          subtitle={calendarItemStatus(t, item).text}
          isGood={available && kind !== 'star'}
          tag={offersReminder && <RowTag state={isReminded ? 'on' : 'off'} />}
        />
      </TvFocusFrame>
    </TvFocusable>
  );
});

interface AgendaRowFrameProps {
  day: number | null;
  time: ReactNode;
  artwork: ReactNode;
  title: string;
  subtitle: string;
  isGood?: boolean;
  tag: ReactNode;
}

function AgendaRowFrame({ day, time, artwork, title, subtitle, isGood = false, tag }: AgendaRowFrameProps) {
  const { formatDateLocalized } = useFormats();
  return (
    <div className={styles.row}>
      <span className={styles.time}>
        {day !== null && <small>{formatDateLocalized('EEE d', new Date(day))}</small>}
        {time}
      </span>
      {artwork}
      <div className={styles.texts}>
        <h3 dir="auto" data-long={title.length > LONG_TITLE || undefined}>
          {title}
        </h3>
        <p data-good={isGood || undefined}>{subtitle}</p>
      </div>
      {tag}
    </div>
  );
}

const TAGS = {
  on: ['tvV2.agenda.reminderOn', '#fff', 'var(--selection-colour)'],
  off: ['discovery.match.remindMe', 'var(--soft-text-colour)', 'var(--panel-colour)'],
  finished: ['discovery.agenda.finished', 'var(--secondary-text-colour)', 'var(--panel-colour)'],
} as const;

function RowTag({ state }: { state: keyof typeof TAGS }) {
  const { t } = useTranslation();
  const [label, textColour, background] = TAGS[state];
  return (
    <TvStatusTag
      label={t(label)}
      textColour={textColour}
      background={background}
      height={34}
      sideInset={14}
    />
  );
}

interface LiveMatchCardProps {
  event: MatchedEvent;
  watch: WhereToWatch | undefined;
  now: number;
  highlighted: 'main' | 'others' | null;
}

function LiveMatchCard({ event, watch, now, highlighted }: LiveMatchCardProps) {
  const { t } = useTranslation();
  const logo = useCrests().competitionLogoUrl(event);
  const playable = liveAvailabilityLine(t, event, useWatchOptions(event));
  const minute = liveMinute(event);
  const title = matchTitle(event, scoreText(event));
  return (
    <div className={styles.live}>
      <div
        className={styles.field}
        data-halves={event.home && event.away ? '' : undefined}
        style={{ background: sportGradient(event.sport) }}
      >
        <TvLiveTag />
        <TvMatchCrests event={event} size={72} gap={14} />
      </div>
      <div className={styles.about}>
        <div className={styles.line}>
          {logo && <SportsImage address={logo} width={20} />}
          <span className={`${shared.eyebrow} ${shared.oneLine}`}>{competitionText(t, event)}</span>
          {minute !== null && <bdi className={styles.minute}>{minute}'</bdi>}
        </div>
        <h3 dir="auto" data-long={title.length > LONG_TITLE || undefined}>
          {title}
        </h3>
        <p className={`${shared.soft} ${shared.oneLine}`}>
          {playable ?? (watch && availabilityLine(t, watch))}
        </p>
        <div className={styles.line}>
          <TvActionPill
            label={t(playable ? 'common.watch' : 'discovery.match.openDetails')}
            icon={playable ? 'play' : undefined}
            highlighted={highlighted === 'main'}
          />
          {playable && (
            <TvActionPill
              label={t('discovery.explorer.otherChannels')}
              highlighted={highlighted === 'others'}
            />
          )}
        </div>
      </div>
      <div className={styles.progress}>
        <LiveProgressBar progress={liveProgress(event, now)} height={4} />
      </div>
    </div>
  );
}

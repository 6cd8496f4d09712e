import { type MouseEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type Programme, programmeAt } from '#features/catalogue';
import { animateScroll } from '#kit/focus/ensure_visible.ts';
import { TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { useFocusNode, useHasFocus } from '#kit/focus/focus_node.ts';
import { isRightToLeft, stepAlong } from '#kit/focus/remote_keys.ts';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { isReplayable } from '../guide/replayable.ts';
import { followClock, guideWindowAt, minutesInto, timeRangeLabel } from '../guide/time_axis.ts';
import { useLive } from '../live_services.ts';
import { JoinedFacts } from '../screens/joined_facts.tsx';
import type { ShownChannels } from '../screens/touch/channel_list.tsx';
import { type GridSizes, GuideTable } from '../screens/touch/guide_grid.tsx';
import { showProgrammeChoice } from './live_dialogs.tsx';
import styles from './remote_guide_grid.module.css';
import { stepInTime } from './step_in_time.ts';

const SIZES: GridSizes = {
  column: 116,
  row: 64,
  minute: 5,
  ruler: 40,
  logo: 18,
  text: 12,
  inset: 4,
  restFrom: 0,
  timesFrom: 80,
};
const GLIDE_MS = 150;
/** The time that the remote is at keeps these distances, in pixels, from the edges of the view. */
const ROOM_BEFORE = 60;
const ROOM_AFTER = 220;

/** The guide as a single focus stop, in which the arrows pick a programme. */
export function RemoteGuideGrid(props: ShownChannels) {
  const { channels, now, onLongPress } = props;
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const node = useFocusNode();
  const hasFocus = useHasFocus(node);
  useEffect(() => void node.requestFocus(), [node]);
  const scroller = useRef<HTMLDivElement>(null);
  const openProgramme = useOpenProgramme(props);
  const [{ window, time }, setView] = useState(() => ({ window: guideWindowAt(now), time: now }));
  const current = followClock(window, now);
  if (current !== window) setView({ window: current, time: now });
  const [wantedRow, setRow] = useState(0);
  const row = Math.min(wantedRow, channels.length - 1);
  const channel = channels[row];
  if (!channel) return <p className={styles.empty}>{t('playerControls.noChannelAvailable')}</p>;

  const moveTo = (next: { row: number; time: number }, isGlide: boolean) => {
    setRow(next.row);
    setView({ window, time: next.time });
    const view = scroller.current!;
    const rowsHeight = view.clientHeight - SIZES.ruler;
    const at = minutesInto(window, next.time) * SIZES.minute;
    const left = leftFor(at, Math.abs(view.scrollLeft), view.clientWidth - SIZES.column);
    animateScroll(
      view,
      {
        left: isRightToLeft(view) ? -left : left,
        top: Math.max(0, next.row * SIZES.row - (rowsHeight - SIZES.row) / 2),
      },
      isGlide ? GLIDE_MS : 1,
    );
  };
  const programme = programmeAt(liveTv.programmesForChannel(channel.streamId), time);
  const handleClick = (event: MouseEvent) => {
    const clicked = (event.target as Element).closest<HTMLElement>('[data-row]')?.dataset.row;
    event.stopPropagation();
    if (clicked === undefined) return;
    setRow(Number(clicked));
    props.onOpen(channels[Number(clicked)]!);
  };
  return (
    <div className={styles.guide}>
      <TvKeyHandler
        onKey={(event) => {
          const across = stepAlong('horizontal', event);
          const down = stepAlong('vertical', event);
          if (down) {
            if (row + down < 0) return false;
            if (row + down < channels.length) moveTo({ row: row + down, time }, !event.repeat);
            return true;
          }
          if (!across) return false;
          const next = stepInTime(across, { time, programme, window });
          if (next !== null) moveTo({ row, time: next }, !event.repeat);
          return next !== null;
        }}
      >
        <div className={styles.grid} data-scrolls-itself="" onClickCapture={handleClick}>
          <TvFocusable
            focusNode={node}
            label={t('playerControls.epgGrid')}
            onActivate={() => openProgramme(channel, programme)}
            onLongPress={() => onLongPress(channel)}
          >
            <GuideTable
              {...props}
              scroller={scroller}
              window={window}
              sizes={SIZES}
              cursor={{ row: hasFocus ? row : null, time }}
            />
          </TvFocusable>
        </div>
      </TvKeyHandler>
      <DetailsBar channel={channel} time={time} now={now} />
    </div>
  );
}

/** Ended programmes can be replayed. Everything else opens the channel. */
function useOpenProgramme({ onOpen }: ShownChannels) {
  const screen = useScreen();
  const { liveTv, liveTuner } = useLive();
  return async (channel: LiveChannel, programme: Programme | null) => {
    if (!programme || !isReplayable(liveTv, channel.streamId, programme, Date.now())) return onOpen(channel);
    const choice = await showProgrammeChoice(screen, { channel, programme });
    if (choice === 'live') onOpen(channel);
    else if (choice === 'replay')
      void liveTuner.playLiveChannel(channel, { replay: liveTv.findReplay(channel.streamId, programme) });
  };
}

function leftFor(at: number, current: number, width: number) {
  if (at < current + ROOM_BEFORE) return Math.max(0, at - ROOM_BEFORE);
  return at > current + width - ROOM_AFTER ? at - width + ROOM_AFTER : current;
}

/** The programme that the remote is on. */
function DetailsBar({ channel, time, now }: { channel: LiveChannel; time: number; now: number }) {
  const { t } = useTranslation();
  const { liveTv } = useLive();
  const { streamId } = channel;
  const isSettled = useNotifier(liveTv, (live) => live.guideStateOf(streamId) !== 'loading');
  const programmes = useNotifier(liveTv, (live) => live.programmesForChannel(streamId));
  const programme = isSettled ? programmeAt(programmes, time) : null;
  return (
    <footer className={styles.details}>
      <small dir="auto">{channelDisplayName(channel)}</small>
      <p>
        {programme ? (
          <JoinedFacts facts={[programme.title, timeRangeLabel(programme)]} />
        ) : (
          t(isSettled ? 'liveTv.guideNoProgram' : 'liveTv.guideLoading')
        )}
      </p>
      {isReplayable(liveTv, streamId, programme, now) && <b>{t('liveTv.guideReplayHint')}</b>}
    </footer>
  );
}

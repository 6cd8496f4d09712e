/*
 * Draws the guide's channel rows under a half-hour ruler and keeps two positions apart: the
 * highlighted channel, which the list moves up and down, and the time in `cursor`, which the left
 * and right keys move. The cursor's `view` supplies both the visible window and the pointed time,
 * so header, ruler and rows shift together when it changes. Opening a channel looks up the
 * programme under the cursor at that moment and hands it to `onPlay` only if it can be replayed.
 * The rows in view are reported to `useGuideInView`, together with a margin and a cap that depend
 * on the device.
 */
import { type CSSProperties, useCallback, useDeferredValue, useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { formatClock, MINUTE_MS } from '#core/days.ts';
import { isLowTierTv } from '#core/device_facts.ts';
import { programmeAt } from '#features/catalogue';
import { TvKeyHandler } from '#kit/focus/focus_area.tsx';
import { stepAlong } from '#kit/focus/remote_keys.ts';
import { TvTag } from '#kit/focus/tv_controls.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { guideRequestCap, guideRequestMargin } from '../../guide/guide_near.ts';
import { isReplayable } from '../../guide/replayable.ts';
import { halfHourMarks } from '../../guide/time_axis.ts';
import { useLive } from '../../live_services.ts';
import { useGuideInView } from '../use_guide_in_view.ts';
import styles from './guide_grid.module.css';
import { TvGuideHeader } from './guide_header.tsx';
import { TvGuideRow } from './guide_row.tsx';
import { HighlightList } from './highlight_list.tsx';
import { TvEmptyCategoryNote } from './notes.tsx';
import type { ShownTvChannels } from './tv_live_screen.tsx';
import { useHighlight } from './use_highlighted_channel.ts';

/**
 * Blank rows drawn when no channel is highlighted. An empty list that has finished loading returns
 * the note earlier, so an empty list gets here only while loading.
 */
const PLACEHOLDERS = 6;

/** Two and a half hours of the channels, on one time axis. */
export function TvGuideGrid(props: ShownTvChannels) {
  const { channels, now, isLoading, nodes, positions, cursor, onPlay, onOptions } = props;
  const { t } = useTranslation();
  const { liveTv, device } = useLive();
  const { highlighted, moveTo } = useHighlight({ channels, positions }, nodes.guide);
  const { window, time } = useNotifier(cursor, (c) => c.view);
  // Tells the cursor of the passing clock even when no key is pressed.
  useEffect(() => cursor.followClock(now), [cursor, now]);
  const isLowTier = isLowTierTv(device);
  const { onVisibleChange: handleVisible } = useGuideInView({
    channels,
    now,
    withPast: true,
    focused: highlighted,
    margin: guideRequestMargin(isLowTier),
    cap: guideRequestCap(isLowTier),
  });
  // Only the focused row receives the time. The others get null, so moving the cursor inside one
  // window leaves their props equal and the memoised rows skip rendering.
  const rowBuilder = useCallback(
    (index: number, focused: boolean) => {
      const channel = channels[index];
      return (
        channel && <TvGuideRow channel={channel} window={window} now={now} time={focused ? time : null} />
      );
    },
    [channels, window, now, time],
  );
  const channel = channels[highlighted];
  // Deferred, so that the rows render first while a key is held.
  const described = useDeferredValue(channel);
  // Stands below the hooks, because React needs the same hooks in the same order on each render.
  if (channels.length === 0 && !isLoading) return <TvEmptyCategoryNote />;

  /** Reads the current cursor, which may be ahead of the last render. */
  const pointedAt = (channel: LiveChannel | undefined) => {
    // `now` is as old as the last render, so the clock is read afresh. The cursor follows it
    // before `view.time` is read, so the lookup uses the time the cursor holds afterwards.
    const present = Date.now();
    cursor.followClock(present);
    const programmes = channel ? liveTv.programmesForChannel(channel.streamId) : [];
    return { present, programme: programmeAt(programmes, cursor.view.time) };
  };
  const open = (index: number) => {
    const opened = channels[index]!;
    const { present, programme } = pointedAt(opened);
    // Without a replay the second argument is undefined, which equals the plain call that the play
    // key makes below.
    const isReplay = isReplayable(liveTv, opened.streamId, programme, present);
    onPlay(opened, (isReplay && programme) || undefined);
  };
  // In minutes from the start of the window, unlike the `present` in milliseconds that `pointedAt`
  // returns. With a window from 18:00 and a clock at 18:45 it is 45.
  const present = (now - window.start) / MINUTE_MS;
  const isNowShown = window.start <= now && now <= window.end;
  // At 18:08 the 18:00 mark lies 8 minutes back and is dropped, while 18:30 gives -22 and stays.
  // At 18:26 the 18:30 mark gives -4 and is dropped.
  const marks = halfHourMarks(window).filter((mark) => !isUnderNow((now - mark) / MINUTE_MS));
  return (
    <div className={styles.guide}>
      <TvGuideHeader channel={described} time={time} now={now} />
      <div className={styles.area} style={isNowShown ? { '--now': present } : undefined}>
        <div className={styles.ruler}>
          {marks.map((mark) => (
            <time key={mark} style={at((mark - window.start) / MINUTE_MS)}>
              {formatClock(new Date(mark))}
            </time>
          ))}
        </div>
        <div className={styles.rows}>
          {channel ? (
            <TvKeyHandler
              onKey={(event) => {
                // Keys that do not run along the row give no step, and false leaves them to
                // others.
                const step = stepAlong('horizontal', event);
                if (!step) return false;
                const { present, programme } = pointedAt(channel);
                // The result of `moveBack` decides whether the key is used up here, whereas a step
                // forward is used up in any case.
                if (step < 0) return cursor.moveBack(programme, present);
                cursor.moveForward(programme, present);
                return true;
              }}
            >
              <HighlightList
                node={nodes.guide}
                label={t('playerControls.epgGrid')}
                count={channels.length}
                highlighted={highlighted}
                onHighlight={moveTo}
                contentKey={channels}
                rowHeight={56}
                gap={6}
                context={1}
                pageStep={6}
                rowBuilder={rowBuilder}
                onActivate={open}
                onLongPress={(index) => onOptions(channels[index]!)}
                onPlay={(index) => onPlay(channels[index]!)}
                onVisibleChange={handleVisible}
              />
            </TvKeyHandler>
          ) : (
            [...Array(PLACEHOLDERS).keys()].map((at) => <i key={at} />)
          )}
        </div>
        {isNowShown && (
          <div className={styles.now}>
            <TvTag
              text={formatClock(new Date(now))}
              textColour="#fff"
              background="var(--live-colour)"
              fontSize={12}
            />
          </div>
        )}
      </div>
    </div>
  );
}

/**
 * Hands the distance from the start of the window to the stylesheet, so 18:30 in a window from
 * 18:00 becomes 30.
 */
const at = (minutes: number): CSSProperties => ({ '--at': minutes });

/** The "now" label would half cover a ruler label this close to it. */
const isUnderNow = (minutesAfter: number) => minutesAfter > -5 && minutesAfter < 12;

/*
 * Draws the feedback of jumps and scrubs over the bare picture, and turns a drag with the primary
 * pointer into a scrub. The surface feeds pointer events to a ScrubDrag, which drives the remote's
 * seeking object. The indicators read the result back from the seeking view, so a scrub shows in
 * the same way whether or not it began on this surface. A scrub takes precedence over both the
 * jump card and the undo message.
 */
import { type PointerEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import { formatShortTime, formatSignedTime } from '../../page/play_times.ts';
import { FlashMessage } from '../flash_message.tsx';
import { ScrubDrag } from './scrub_drag.ts';
import styles from './seek_feedback.module.css';
import { shareOf } from './tv_vod_progress_bar.tsx';
import type { VodRemote } from './vod_remote.ts';

/** What lies over the bare picture: the feedback of jumps and scrubs, and the surface for dragging. */
export function SeekFeedback({ remote }: { remote: VodRemote }) {
  const { t } = useTranslation();
  const { scrub, isFlashing } = useNotifier(remote.seeking, ({ view }) => view);
  const undoSeconds = useNotifier(remote.page.parts.seek, ({ view }) => view.undoSeconds);
  const duration = useNotifier(remote.page.engine, ({ state }) => state.durationSeconds);
  return (
    <>
      {scrub && <TvScrubIndicator {...scrub} duration={duration} />}
      {!scrub && isFlashing && <TvJumpIndicator remote={remote} duration={duration} />}
      {!scrub && undoSeconds !== null && (
        <FlashMessage text={t('playerControls.undoJump', { time: formatShortTime(undoSeconds) })} />
      )}
      <DragSurface remote={remote} />
    </>
  );
}

function TvScrubIndicator({ start, target, duration }: { start: number; target: number; duration: number }) {
  // Rounded first, so a target of 600.4 from a start of 600 counts as no movement: no direction,
  // no origin mark and "0s".
  const delta = Math.round(target - start);
  return (
    <div className={styles.band} dir="ltr" data-testid="scrub">
      <div
        className={styles.scrub}
        data-way={delta === 0 ? undefined : delta < 0 ? 'back' : 'on'}
        style={{ '--at': shareOf(target, duration), '--origin': shareOf(start, duration) }}
      >
        <div className={styles.track}>
          <i className={styles.fill} />
          <i className={styles.jump} />
          {delta !== 0 && <i className={styles.origin} />}
          <i className={styles.knob} />
          <output className={styles.bubble}>
            {formatShortTime(target)}
            <small>{delta === 0 ? '0s' : formatSignedTime(delta)}</small>
          </output>
        </div>
        <p className={styles.times}>
          <span>{formatShortTime(target)}</span>
          <span>{formatShortTime(duration)}</span>
        </p>
      </div>
    </div>
  );
}

function TvJumpIndicator({ remote: { page, seeking }, duration }: { remote: VodRemote; duration: number }) {
  // Subscribes to the engine but reads the position from seeking. Flooring keeps the selected
  // value equal within one second.
  const seconds = useNotifier(page.engine, () => Math.floor(seeking.shownSeconds));
  const share = shareOf(seconds, duration);
  return (
    <div className={styles.card} dir="ltr" style={{ '--at': share, '--origin': share }}>
      <div className={styles.track}>
        <i className={styles.fill} />
      </div>
      <p className={styles.times}>
        <span>{formatShortTime(seconds)}</span>
        <span>-{formatShortTime(duration - seconds)}</span>
      </p>
    </div>
  );
}

function DragSurface({ remote }: { remote: VodRemote }) {
  // Null between drags, which turns stray move and up events into no-ops.
  const drag = useRef<ScrubDrag | null>(null);
  const begin = (event: PointerEvent) => {
    // Further fingers, other mouse buttons and a press during a running scrub must not start a
    // second drag.
    if (!event.isPrimary || event.button !== 0 || remote.seeking.view.scrub) return;
    // Capture keeps move and up events coming here even after the pointer leaves the element.
    event.currentTarget.setPointerCapture(event.pointerId);
    drag.current = new ScrubDrag(remote.seeking, event.clientX);
  };
  const end = ({ isPrimary, timeStamp }: PointerEvent) => {
    if (!isPrimary) return;
    // Compares with false strictly: without a drag the call yields undefined, and a press that
    // begin turned down must not open the controls.
    if (drag.current?.end(timeStamp) === false) remote.showControls();
    drag.current = null;
  };
  return (
    <div
      className={styles.surface}
      onPointerDown={begin}
      onPointerMove={({ isPrimary, clientX, timeStamp }) =>
        isPrimary && drag.current?.move(clientX, timeStamp)
      }
      onPointerUp={end}
      onPointerCancel={() => {
        // A cancelled pointer abandons the scrub instead of gliding to its target.
        drag.current = null;
        remote.seeking.cancelScrub();
      }}
    />
  );
}

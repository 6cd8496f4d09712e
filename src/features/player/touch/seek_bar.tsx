/*
 * Draws the position bar of the phone player and turns pointer events into seeks. One pointer owns
 * a drag from press to release: if it stays within the tap slop, the release jumps to that place,
 * and otherwise the move opens a scrub that the release ends or a lost pointer cancels. While a
 * scrub runs, the shown time follows the finger; at other times it follows the playhead, which
 * prefers the target of a pending seek to the player's own position.
 */
import { type CSSProperties, type PointerEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import { formatShortTime, formatSignedTime } from '../page/play_times.ts';
import styles from './seek_bar.module.css';
import type { TouchControls } from './touch_controls.ts';

const BUFFER_MS = 1000;
/** A finger that moves less than this many pixels is still tapping. */
const TAP_SLOP = 6;

interface Drag {
  readonly pointerId: number;
  readonly startX: number;
  /**
   * The playhead at the press. The bubble subtracts its whole seconds, so from 100.7 a finger at
   * 130 shows a distance of 30.
   */
  readonly fromSeconds: number;
  readonly isScrubbing: boolean;
  /** The finger's position on the bar, from 0 to 1. */
  readonly share: number;
}

/** Shows the position, and seeks on a tap or a drag. */
export function PhoneSeekBar({ controls }: { controls: TouchControls }) {
  const { t } = useTranslation();
  const { engine } = controls.page;
  const bar = useRef<HTMLDivElement>(null);
  const [drag, setDrag] = useState<Drag | null>(null);
  /** Where the mouse is on the bar, from 0 to 1. */
  const [pointedAt, setPointedAt] = useState<number | null>(null);
  const duration = useNotifier(engine, ({ state }) => state.durationSeconds);
  const position = usePlayhead(controls);
  const isScrubbing = drag?.isScrubbing === true;
  // Rounded for display, while the release seeks to the exact place. A share of 0.25 in 7201 s
  // shows 1800 and seeks to 1800.25.
  const seconds = isScrubbing ? Math.round(drag.share * duration) : position;
  const buffered = useBuffered(controls);
  // An unknown length gives 0 instead of a division by zero.
  const shareOf = (place: number) => (duration > 0 ? Math.min(1, place / duration) : 0);

  // Clamped, since a captured pointer can go past either end. On a bar 300 px wide that starts at
  // 20, a clientX of 95 gives (95 - 20) / 300 = 0.25.
  const shareAt = ({ clientX }: PointerEvent) => {
    const { left, width } = bar.current!.getBoundingClientRect();
    return Math.min(1, Math.max(0, (clientX - left) / width));
  };
  // A second finger is ignored during a drag. A primary pointer may start over, and then replaces
  // a drag whose end was not heard.
  const begin = (event: PointerEvent) => {
    // While the length is unknown, a place on the bar means no time.
    if (event.button !== 0 || duration <= 0 || (drag && !event.isPrimary)) return;
    // Capture keeps the moves and the release coming here after the finger has left the bar.
    bar.current!.setPointerCapture(event.pointerId);
    const { pointerId, clientX: startX } = event;
    setDrag({ pointerId, startX, fromSeconds: position, isScrubbing: false, share: shareAt(event) });
  };
  const slide = (event: PointerEvent) => {
    if (event.pointerType === 'mouse') setPointedAt(shareAt(event));
    if (event.pointerId !== drag?.pointerId) return;
    const isFar = Math.abs(event.clientX - drag.startX) > TAP_SLOP;
    if (isFar && !drag.isScrubbing) controls.jumps.beginScrub();
    // A scrub stays a scrub, so a finger that returns to its start does not end as a tap.
    setDrag({ ...drag, isScrubbing: drag.isScrubbing || isFar, share: shareAt(event) });
  };
  const choose = (event: PointerEvent) => {
    if (event.pointerId !== drag?.pointerId) return;
    const target = shareAt(event) * duration;
    if (drag.isScrubbing) controls.jumps.endScrub(target);
    else controls.jumps.to(target);
    setDrag(null);
  };
  const cancelDrag = (event: PointerEvent) => {
    if (event.pointerId !== drag?.pointerId) return;
    controls.jumps.cancelScrub();
    setDrag(null);
  };

  return (
    <div
      ref={bar}
      className={styles.bar}
      role="slider"
      tabIndex={0}
      aria-label={t('playerControls.position')}
      aria-valuemin={0}
      aria-valuemax={Math.round(duration)}
      aria-valuenow={Math.round(seconds)}
      aria-valuetext={formatShortTime(seconds)}
      data-held={isScrubbing || undefined}
      style={{ '--played': shareOf(seconds), '--buffered': shareOf(buffered) } as CSSProperties}
      onPointerDown={begin}
      onPointerMove={slide}
      onPointerUp={choose}
      onPointerCancel={cancelDrag}
      onPointerLeave={() => setPointedAt(null)}
      onLostPointerCapture={cancelDrag}
    >
      <div className={styles.track}>
        <i data-of="buffer" />
        <i />
      </div>
      <b />
      {isScrubbing && duration > 0 && (
        <Bubble at={drag.share} seconds={seconds} by={seconds - Math.floor(drag.fromSeconds)} />
      )}
      {!isScrubbing && pointedAt !== null && duration > 0 && (
        <Bubble at={pointedAt} seconds={Math.round(pointedAt * duration)} />
      )}
    </div>
  );
}

/** Returns the position, or the target of a seek that is under way. */
export function usePlayhead(controls: TouchControls) {
  const { engine, parts } = controls.page;
  const position = useNotifier(engine, ({ state }) => state.positionSeconds);
  // With `??`, a target of 0 still counts as a seek under way.
  return useNotifier(parts.seek, ({ view }) => view.landingSeconds) ?? position;
}

/** Returns the position in seconds up to which the film is buffered. */
function useBuffered(controls: TouchControls) {
  const { engine } = controls.page;
  const isShown = useNotifier(controls, ({ view }) => view.isShown);
  const [seconds, setSeconds] = useState(0);
  useEffect(() => {
    // Hidden controls ask the player nothing, and the last value stays until they show again.
    if (!isShown) return;
    const poll = async () => setSeconds(Number(await engine.get('demuxer-cache-time')) || 0);
    void poll();
    const timer = setInterval(() => void poll(), BUFFER_MS);
    return () => clearInterval(timer);
  }, [engine, isShown]);
  return seconds;
}

/** Shows the time above the finger or the mouse, and its distance from where a drag began. */
const Bubble = ({ at, seconds, by = 0 }: { at: number; seconds: number; by?: number }) => (
  <output className={styles.bubble} style={{ '--at': at } as CSSProperties}>
    {formatShortTime(seconds)}
    {by !== 0 && <small data-way={by > 0 ? 'on' : 'back'}>{formatSignedTime(by)}</small>}
  </output>
);

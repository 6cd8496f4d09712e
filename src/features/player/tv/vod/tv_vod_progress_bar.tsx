/*
 * Draws the progress bar of a film and turns remote keys into seeks while it has the focus. Arrow
 * steps go to the seeking object, whose pending target and origin come back through its view and
 * are drawn as a preview. Once a seek is under way, its landing position is shown until playback
 * takes over. The file also supplies the clamped share of the duration with which the scrub and
 * jump indicators are placed.
 */
import type { KeyboardEvent } from 'react';
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import { consume, isTvActivateKey } from '#kit/focus/remote_keys.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { formatShortTime, formatSignedTime } from '../../page/play_times.ts';
import styles from './seek_feedback.module.css';
import { ARROW_DIRECTIONS, FAST_DIRECTIONS, type VodRemote } from './vod_remote.ts';

/** Left and Right step through the film and preview the jump. OK commits it at once. */
export function TvVodProgressBar({ remote, isShown }: { remote: VodRemote; isShown: boolean }) {
  const { t } = useTranslation();
  const { page, seeking } = remote;
  const { pendingTarget, previewOrigin } = useNotifier(seeking, ({ view }) => view);
  const { landingSeconds, undoSeconds } = useNotifier(page.parts.seek, ({ view }) => view);
  // Whole seconds only, and none while hidden, so that playback rarely re-renders the bar.
  useNotifier(page.engine, ({ state }) => isShown && Math.floor(state.positionSeconds));
  const duration = useNotifier(page.engine, ({ state }) => state.durationSeconds);
  const speed = useNotifier(page.engine, ({ state }) => state.speed);
  // An intro is marked where it ends and an outro where it starts. The empty array makes flatMap
  // drop all other kinds. Marks at 0 or at the end of the film are left out when drawing.
  const markers = useNotifier(page, ({ view }) => view.segments).flatMap(
    ({ kind, startSeconds, endSeconds }) =>
      kind === 'intro' ? endSeconds : kind === 'outro' ? startSeconds : [],
  );
  // The preview comes first, then a seek that has not landed, then playback. Without the middle
  // step the knob would jump back to the old position until the seek lands. A target of 0 is kept,
  // because ?? passes over null and undefined only.
  const shown = pendingTarget ?? landingSeconds ?? page.engine.state.positionSeconds;
  const remaining = Math.max(0, duration - shown);
  const delta = previewOrigin === null ? 0 : shown - previewOrigin;
  // Wall-clock time depends on speed: 1200 s left at double speed end in 600 s.
  const endsAt = new Date(Date.now() + (remaining / speed) * 1000);

  const handleKey = (event: KeyboardEvent) => {
    const step = ARROW_DIRECTIONS[event.key];
    const fast = FAST_DIRECTIONS[event.key];
    if (step) seeking.stepSeek(step, event.repeat);
    else if (fast) {
      // A throttled press skips the seek but is still consumed below, so nothing else reacts to
      // it.
      if (!remote.isThrottled(event)) seeking.seekRelative(fast * 60, { isHeld: event.repeat });
    } else if (isTvActivateKey(event.key)) seeking.commitPendingSeek();
    else return;
    // Reached only by keys handled above. The rest have returned and travel on to other handlers.
    remote.stay();
    consume(event);
  };
  return (
    <div
      className={styles.progress}
      dir="ltr"
      role="slider"
      tabIndex={0}
      aria-label={t('playerControls.position')}
      aria-valuemin={0}
      aria-valuemax={Math.round(duration)}
      aria-valuenow={Math.floor(shown)}
      aria-valuetext={formatShortTime(shown)}
      data-way={previewOrigin === null ? undefined : delta < 0 ? 'back' : 'on'}
      style={{ '--at': shareOf(shown, duration), '--origin': shareOf(previewOrigin ?? shown, duration) }}
      onKeyDown={handleKey}
    >
      <div className={styles.track}>
        <i className={styles.fill} />
        {markers
          .filter((seconds) => seconds > 0 && seconds < duration)
          .map((seconds) => (
            <i key={seconds} className={styles.marker} style={{ left: `${(seconds / duration) * 100}%` }} />
          ))}
        {previewOrigin !== null && (
          <>
            <i className={styles.jump} />
            <i className={styles.origin} />
            <output className={styles.bubble}>
              <AppIcon glyph={delta < 0 ? 'rewind' : 'fastForward'} size="1.2em" />
              {formatShortTime(shown)}
              {Math.abs(delta) >= 1 && <small>{formatSignedTime(Math.round(delta))}</small>}
            </output>
          </>
        )}
        <i className={styles.knob} />
      </div>
      <p className={styles.times}>
        <span>{formatShortTime(shown)}</span>
        {undoSeconds !== null && previewOrigin === null && (
          <bdi className={styles.undo}>
            {t('playerControls.undoJump', { time: formatShortTime(undoSeconds) })}
          </bdi>
        )}
        <span>
          -{formatShortTime(remaining)}
          {duration > 0 && (
            <>
              {' · '}
              <bdi>{t('playerControls.endsAt', { time: formatClock(endsAt) })}</bdi>
            </>
          )}
        </span>
      </p>
    </div>
  );
}

/**
 * Always between 0 and 1: 4000 s of 3600 give 1. An unknown duration of 0 gives 0 instead of a
 * division by zero.
 */
export const shareOf = (seconds: number, duration: number) =>
  duration > 0 ? Math.min(1, Math.max(0, seconds / duration)) : 0;

/*
 * Lists what is on now and what follows for one channel, and asks the store to load the guide when
 * the channel changes. The list and the loading state both come from the store, and the minute
 * clock removes programmes as they end. When nothing is left, the loading state picks the message.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import type { LiveTvStore } from '#features/catalogue';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMinute } from '../use_minute.ts';
import styles from './live_panels.module.css';

/**
 * The known state needs a message too: a loaded guide can consist solely of programmes that have
 * ended.
 */
const NOTHING_SHOWN = {
  loading: 'liveTv.guideLoading',
  unknown: 'common.loadFailedTitle',
  none: 'playerControls.noProgramInfo',
  known: 'playerControls.noProgramInfo',
} as const;

/** The channel's current and coming programmes. */
export function GuidePanel({ liveTv, streamId }: { liveTv: LiveTvStore; streamId: number }) {
  const { t } = useTranslation();
  const now = useMinute();
  const programmes = useNotifier(liveTv, (live) => live.programmesForChannel(streamId));
  const guideState = useNotifier(liveTv, (live) => live.guideStateOf(streamId));
  // The void makes the effect return undefined, since React would take any other result for a
  // cleanup function.
  useEffect(() => void liveTv.requestEpg([streamId]), [liveTv, streamId]);
  // At 21:04 a programme that ended at 21:00 is dropped, as is one ending at exactly the current
  // time. One without an end time stays, because nothing shows that it is over.
  const coming = programmes.filter(({ endTime }) => !endTime || endTime > now);
  if (coming.length === 0)
    return (
      <p className={styles.nothing}>
        <AppIcon glyph="guide" size={20} />
        {t(NOTHING_SHOWN[guideState])}
      </p>
    );
  return (
    <ul className={styles.guide}>
      {coming.map(({ title, description, startTime, endTime }, i) => {
        // The filter above has already ensured that a known end lies ahead, so only the start is
        // compared. A programme from 21:00 to 22:00 is on air at 21:04; one that lacks either time
        // gets the clock icon instead of the play icon.
        const isOnAir = startTime !== null && endTime !== null && startTime <= now;
        return (
          <li key={i} data-on-air={isOnAir || undefined}>
            <AppIcon glyph={isOnAir ? 'play' : 'time'} size={18} />
            <div>
              <p>
                <bdi>{title}</bdi>
              </p>
              {description && (
                <small>
                  <bdi>{description}</bdi>
                </small>
              )}
            </div>
            <time dir="ltr">{[startTime, endTime].map(formatClock).filter(Boolean).join(' - ')}</time>
          </li>
        );
      })}
    </ul>
  );
}

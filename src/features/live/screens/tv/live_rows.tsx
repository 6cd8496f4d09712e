import { formatClock } from '#core/days.ts';
import { airingProgress } from '#features/catalogue';
import { TvProgressBar } from '#kit/focus/tv_controls.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { useLive } from '../../live_services.ts';
import { ChannelLogoTile } from '../channel_logo_tile.tsx';
import styles from './live_rows.module.css';

const LOGO = { width: 56, height: 40 };

export interface LiveCategoryChoice {
  readonly id: string | null;
  readonly label: string;
  readonly count: number;
}

export const TvLiveCategoryRow = ({
  choice: { label, count },
  focused,
  isCurrent,
}: {
  choice: LiveCategoryChoice;
  focused: boolean;
  /** True for the category whose channels are shown. */
  isCurrent: boolean;
}) => (
  <div
    className={styles.category}
    data-look={focused ? 'focused' : isCurrent ? 'current' : undefined}
    aria-current={isCurrent || undefined}
  >
    <bdi>{label}</bdi>
    <small>{count}</small>
  </div>
);

export function TvLiveChannelRow({
  number,
  channel,
  now,
  focused,
}: {
  number: number;
  channel: LiveChannel;
  now: number;
  focused: boolean;
}) {
  const { liveTv } = useLive();
  const onAir = useNotifier(liveTv, (live) => live.currentProgrammeFor(channel.streamId));
  const next = useNotifier(liveTv, (live) => live.nextProgrammeFor(channel.streamId));
  return (
    <div className={styles.channel} data-focused={focused || undefined}>
      {/* Five digits have to fit in as well. */}
      <small className={styles.number} data-long={number > 999 || undefined}>
        {number}
      </small>
      <ChannelLogoTile channel={channel} {...LOGO} radius={8} monogramSize={14} />
      <div>
        <b dir="auto">{channelDisplayName(channel)}</b>
        {onAir?.title && (
          <small className={styles.programme} dir="auto">
            {onAir.title}
          </small>
        )}
        {onAir && (
          <TvProgressBar
            value={airingProgress(onAir, now)}
            height={4}
            fill={focused ? 'var(--live-colour)' : 'var(--accent-colour)'}
            track={focused ? '#0b0d1326' : 'var(--veil-20)'}
          />
        )}
      </div>
      {next?.startTime && <time>{formatClock(next.startTime)}</time>}
    </div>
  );
}

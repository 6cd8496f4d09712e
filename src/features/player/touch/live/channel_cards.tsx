/*
 * Draws one channel in two forms, a card with its programme and a smaller tile with a quality tag,
 * and the progress bar of a programme. The card looks its programme up in the live TV store, while
 * the tile needs nothing beyond its channel. Both leave the switch of channel to the onTap of
 * their owner.
 */
import type { CSSProperties } from 'react';
import { useTranslation } from 'react-i18next';
import { airingProgress, ChannelLogo, type LiveTvStore, type Programme } from '#features/catalogue';
import { QualityTag } from '#kit/controls/quality_tag.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { channelQualityLabel } from '#text/version_menu.ts';
import { useMinute } from '../use_minute.ts';
import styles from './channel_cards.module.css';

interface CardProps {
  channel: LiveChannel;
  isCurrent: boolean;
  onTap: () => void;
}

/** A channel with its current programme and that programme's progress. */
export function ChannelCard({ channel, isCurrent, onTap, liveTv }: CardProps & { liveTv: LiveTvStore }) {
  const { t } = useTranslation();
  // May be missing, for example when nothing is known for this channel. The card then shows just
  // the logo and the name.
  const programme = useNotifier(liveTv, (live) => live.currentProgrammeFor(channel.streamId));
  return (
    <button
      type="button"
      className={styles.card}
      aria-current={isCurrent || undefined}
      onClick={() => {
        selectionHaptic();
        // The playing channel's card gives the haptic but does not call its owner, so a tap cannot
        // start the same stream again. An owner that wants such a tap must pass isCurrent as
        // false, as the live overlay does during a replay.
        if (!isCurrent) onTap();
      }}
    >
      <span className={styles.top}>
        <ChannelLogo channel={channel} width={58} height={22} className={styles.logo} />
        {isCurrent && <em>{t('playerControls.now')}</em>}
      </span>
      <b dir="auto">{channelDisplayName(channel)}</b>
      {programme && (
        <>
          <small dir="auto">{programme.title}</small>
          <ProgrammeProgress programme={programme} />
        </>
      )}
    </button>
  );
}

/** A channel in the zap panel's strip. */
export const ZapTile = ({ channel, isCurrent, onTap }: CardProps) => {
  const quality = channelQualityLabel(channel);
  return (
    <button
      type="button"
      className={styles.tile}
      aria-current={isCurrent || undefined}
      onClick={() => {
        // Unlike the card, the tile passes on taps on the current channel too, so its owner
        // decides what they mean.
        selectionHaptic();
        onTap();
      }}
    >
      <span className={styles.face}>
        <ChannelLogo channel={channel} width={34} height={34} className={styles.logo} />
      </span>
      <b dir="auto">{channelDisplayName(channel)}</b>
      {quality && <QualityTag label={quality} />}
    </button>
  );
};

export function ProgrammeProgress({ programme }: { programme: Programme }) {
  // The time comes from the shared minute hook, so the bar moves on without a new programme being
  // passed in. The calculated progress goes to the stylesheet as a custom property.
  const now = useMinute();
  return (
    <i
      className={styles.progress}
      style={{ '--done': airingProgress(programme, now.getTime()) } as CSSProperties}
    />
  );
}

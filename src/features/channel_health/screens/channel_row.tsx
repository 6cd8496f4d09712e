/*
 * Draws one channel as a row whose main area opens a detail sheet and whose trailing controls
 * depend on the caller. Both exported components wrap the same Row: one adds a pin toggle, the
 * other an unpin button and an optional drag handle. Pins and the playlist id come from the shared
 * channelHealth service.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { withoutEntities } from '#text/entities.ts';
import { useChannelHealth } from '../channel_health_services.ts';
import type { ChannelSearchHit } from '../services/records.ts';
import styles from './cards.module.css';
import { ChannelHealthDetailSheet, PinToggle } from './channel_health_detail_sheet.tsx';
import { formatLatency, statusColour } from './formats.ts';
import { ChannelLogo, Pill, QualityChip } from './marks.tsx';
import { useCategoryName } from './use_category_name.ts';

/** A scanned channel or a search hit. */
export const ChannelHealthRow = ({ channel }: { channel: ChannelSearchHit }) => (
  <Row channel={channel}>
    <PinToggle channel={channel} />
  </Row>
);

/**
 * The narrow pinned list passes a drag handle; the wide one passes none, and the row then ends
 * with the unpin button.
 */
export function PinnedChannelCard({ channel, handle }: { channel: ChannelSearchHit; handle?: ReactNode }) {
  const { t } = useTranslation();
  const { pins } = useChannelHealth().channelHealth;
  // The haptic comes first and the unpinning is not awaited, so the press is felt without delay.
  const unpin = () => {
    lightHaptic();
    void pins.unpin(channel.index);
  };
  return (
    <Row channel={channel}>
      <IconButton glyph="close" label={t('channelHealth.unpin')} onPress={unpin} />
      {handle}
    </Row>
  );
}

/**
 * The children sit beside the main button and not inside it, because HTML does not allow a button
 * within a button.
 */
function Row({ channel, children }: { channel: ChannelSearchHit; children: ReactNode }) {
  const { t } = useTranslation();
  const categoryName = useCategoryName();
  const screen = useScreen();
  // Read from the service and not from a prop, so it can be null while the service has no playlist
  // open.
  const playlistId = useNotifier(useChannelHealth().channelHealth, (health) => health.playlistId);
  const showChannelHealthDetail = () => {
    lightHaptic();
    // Without a playlist the tap gives its haptic but opens no sheet.
    if (playlistId)
      void showAdaptiveSheet(screen, <ChannelHealthDetailSheet playlistId={playlistId} channel={channel} />);
  };
  // A null status means the channel has no result yet: the row takes the colour for unknown and
  // the pill invites a check. The status "unknown" is a non-empty string and takes the other
  // branch, with a latency. For example, "up" with 340 shows "340ms", and a null response time
  // shows "-".
  return (
    <div
      className={styles.row}
      style={{ '--accent': statusColour(channel.status) }}
      data-channel={channel.index}
    >
      <button type="button" className={styles.main} onClick={showChannelHealthDetail}>
        <ChannelLogo channel={channel} />
        <span className={styles.text}>
          <strong dir="auto">{withoutEntities(channel.name)}</strong>
          <span className={styles.line}>
            {channel.group && <small dir="auto">{categoryName(channel.group)}</small>}
            <QualityChip label={channel.resolution} />
            <QualityChip label={channel.audio} />
          </span>
        </span>
        {channel.status ? (
          <Pill colour={statusColour(channel.status)}>{formatLatency(channel.responseTime)}</Pill>
        ) : (
          <Pill colour="var(--light-accent-colour)">
            <AppIcon glyph="checkPill" size={14} />
            {t('common.check')}
          </Pill>
        )}
      </button>
      {children}
    </div>
  );
}

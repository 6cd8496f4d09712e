/*
 * Draws a card that opens the channel scan, or explains the lack of it. Support is decided once
 * from the kind of the playlist, and that decision drives the dimming, the subtitle, the icon and
 * what a tap does. An unsupported card therefore stays tappable and opens the sheet on supported
 * features.
 */
import { useTranslation } from 'react-i18next';
import { openChannelHealth } from '#features/channel_health';
import { PLAYLIST_KINDS, showFeatureSupportSheet } from '#features/playlists';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import type { DetailedPlaylist } from '../../records/detailed_playlist.ts';
import { CardHeading, MonitoringCard, Pill, Tappable } from '../cards.tsx';
import styles from './blocks.module.css';
import type { LibraryCounts } from './library_counts.ts';

/** Leads to the channel scan. The wide layout passes `counts` and gets a second row. */
export function ChannelHealthCard({
  details,
  counts,
}: {
  details: DetailedPlaylist;
  /**
   * Leaving this out and passing null differ: undefined drops the second row, while null keeps it
   * with an empty count until the numbers arrive. `areStreams` then picks the wording, and the
   * comparison with `false` keeps null from counting as channels.
   */
  counts?: LibraryCounts | null;
}) {
  const { t } = useTranslation();
  // The live channel text gets the number twice: raw as `count`, by which i18next picks the plural
  // form, and formatted as `number`.
  const { formatCount } = useFormats();
  const screen = useScreen();
  // A playlist whose kind is unknown counts as unsupported.
  const isSupported = details.type !== null && !PLAYLIST_KINDS[details.type].lacks.channelHealth;
  const open = () => {
    lightHaptic();
    if (isSupported) void openChannelHealth(screen, { playlistId: details.id, playlistName: details.name });
    else void showFeatureSupportSheet(screen);
  };
  return (
    <Tappable onTap={open}>
      <MonitoringCard isDimmed={!isSupported} className={styles.fill}>
        <CardHeading
          glyph="channelHealth"
          title={t('playlistDetail.channelHealth')}
          subtitle={t(
            isSupported ? 'playlistDetail.channelHealthSubtitle' : 'featureSupport.notAvailableShort',
          )}
        >
          <AppIcon glyph={isSupported ? 'chevronRight' : 'information'} size={20} />
        </CardHeading>
        {counts !== undefined && isSupported && (
          <>
            <hr />
            <p className={styles.line}>
              <span>
                {counts?.areStreams && t('liveTv.streamCount', { count: counts.channels })}
                {counts?.areStreams === false &&
                  t('monitoring.liveChannelsCount', {
                    count: counts.channels,
                    number: formatCount(counts.channels),
                  })}
              </span>
              <Pill>{t('monitoring.viewDetails')}</Pill>
            </p>
          </>
        )}
      </MonitoringCard>
    </Tappable>
  );
}

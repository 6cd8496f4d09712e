/*
 * Draws a short notice with the logo, number, name, quality and current programme of a channel.
 * The caller decides when it appears by passing the channel, and the remote supplies the channel's
 * place in the list. Apart from the name, each part is left out or replaced when its data is
 * missing.
 */
import { qualityBadgeColour } from '#kit/controls/quality_tag.tsx';
import { TvTag } from '#kit/focus/tv_controls.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { channelQualityLabel } from '#text/version_menu.ts';
import type { LiveRemote } from './live_remote.ts';
import styles from './zap_banner.module.css';

/** Names the new channel after a zap with the controls hidden. */
export function ZapBanner({ remote, channel }: { remote: LiveRemote; channel: LiveChannel }) {
  // The logo takes its size as a plain number, so the TV scale is multiplied in here.
  const logoSize = 40 * useTvScaleFactor();
  // Only the programme on air now is shown. Unlike the channel strip, the banner does not fall
  // back to the next one.
  const programme = useNotifier(remote.page.services.liveTv, (live) =>
    live.currentProgrammeFor(channel.streamId),
  );
  // Turns the zero-based position into a number for display: position 4 of 120 channels reads "5 /
  // 120". A channel missing from the list has position -1, which gives 0 and hides the number.
  const number = remote.positionOf(channel) + 1;
  const quality = channelQualityLabel(channel);
  return (
    <div className={styles.banner} role="status">
      {channel.logo && (
        <NetworkImage
          address={channel.logo}
          width={logoSize}
          height={logoSize}
          fit="contain"
          fallback={
            <span className={styles.noLogo}>
              <AppIcon glyph="television" size="55%" />
            </span>
          }
        />
      )}
      <div>
        <p>
          {number > 0 && (
            <span className={styles.number} dir="ltr">
              <b>{number}</b> / {remote.channels.length}
            </span>
          )}
          <strong dir="auto">{channelDisplayName(channel)}</strong>
          {quality && (
            <TvTag
              text={quality}
              textColour={qualityBadgeColour(quality)}
              background="var(--veil-8)"
              fontSize={15}
            />
          )}
        </p>
        {programme?.title && <small dir="auto">{programme.title}</small>}
      </div>
    </div>
  );
}

/*
 * Draws the card for a channel that is being zapped to, with its name, quality, place in the list
 * and current programme, and a strip of channels to go on to. The channel comes from the caller,
 * while the list and the visibility come from the page and the touch controls. Input on the panel
 * goes back to the controls, which decide how long it stays and start the next zap.
 */
import { ChannelLogo } from '#features/catalogue';
import { QualityTag } from '#kit/controls/quality_tag.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { channelQualityLabel } from '#text/version_menu.ts';
import type { TouchControls } from '../touch_controls.ts';
import { ZapTile } from './channel_cards.tsx';
import { ChannelStrip } from './channel_strip.tsx';
import styles from './zap_panel.module.css';

/** Names the channel that is coming, and offers its neighbours. */
export function ChannelZapPanel({ controls, channel }: { controls: TouchControls; channel: LiveChannel }) {
  const { liveTv } = controls.page.services;
  const channels = useNotifier(controls.page, ({ view }) => view.zapChannels);
  // When there is no zap at all, this is false too. The panel then stays mounted and is only
  // marked as hidden.
  const isShown = useNotifier(controls, ({ view }) => view.zap?.isShown === true);
  const programme = useNotifier(liveTv, (live) => live.currentProgrammeFor(channel.streamId));
  const isFavourite = useNotifier(liveTv, (live) => live.isFavouriteChannel(channel));
  // findIndex gives -1 for a channel outside the list, so a position of 0 means "not found" and
  // hides the counter. Index 2 of 40 channels shows as "3/40".
  const position = channels.findIndex(({ streamId }) => streamId === channel.streamId) + 1;
  const quality = channelQualityLabel(channel);
  // Moving a mouse over the panel nudges it, while other pointers do not. The strip calls hold
  // when a touch begins and release when it ends, so both calls must stay paired. With one channel
  // or none there is nothing to switch to and the strip is left out.
  return (
    <div
      className={styles.panel}
      data-hidden={!isShown || undefined}
      onPointerMove={({ pointerType }) => pointerType === 'mouse' && controls.nudgeZapPanel()}
    >
      <div className={styles.card} role="status">
        <ChannelLogo channel={channel} width={52} height={52} className={styles.logo} />
        <div>
          <strong>{channelDisplayName(channel)}</strong>
          <p>
            {quality && <QualityTag label={quality} />}
            {position > 0 && <bdi dir="ltr">{`${position}/${channels.length}`}</bdi>}
            {isFavourite && <AppIcon glyph="favouriteOn" size={15} colour="var(--light-accent-colour)" />}
          </p>
          {programme && <small>{programme.title}</small>}
        </div>
      </div>
      {channels.length > 1 && (
        <ChannelStrip
          channels={channels}
          currentId={channel.streamId}
          itemWidth={92}
          height={122}
          onTouch={(isTouched) => (isTouched ? controls.holdZapPanel() : controls.releaseZapPanel())}
        >
          {(other, isCurrent) => (
            <ZapTile channel={other} isCurrent={isCurrent} onTap={() => controls.zapTo(other)} />
          )}
        </ChannelStrip>
      )}
    </div>
  );
}

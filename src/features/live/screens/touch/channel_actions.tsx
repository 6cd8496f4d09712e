import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { mediumHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetPanel } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import { type ScreenContext, useScreen } from '#kit/screen_context.ts';
import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { useLive } from '../../live_services.ts';
import styles from './channel_actions.module.css';

export interface ChannelActions {
  onOpen: (channel: LiveChannel) => void;
  onLongPress: (channel: LiveChannel) => void;
}

/**
 * A quality, which is remembered for the channel, or 'favourite' to add it to the favourites or remove it.
 */
export type ChannelChoice = ChannelVersion | 'favourite';
export interface ChannelMenuProps {
  channel: LiveChannel;
  isFavourite: boolean;
}

const showChannelMenu = (screen: ScreenContext, props: ChannelMenuProps) =>
  showAdaptiveSheet<ChannelChoice>(screen, <ChannelMenu {...props} />);

/** The tap and long-press handlers of a channel. */
export function useChannelActions(showMenu = showChannelMenu): ChannelActions {
  const screen = useScreen();
  const { liveTv, liveTuner, liveQuality } = useLive();
  return useMemo(
    () => ({
      onOpen: (channel) => void liveTuner.playLiveChannel(channel),
      async onLongPress(channel) {
        mediumHaptic();
        const choice = await showMenu(screen, { channel, isFavourite: liveTv.isFavouriteChannel(channel) });
        if (!choice) return;
        if (choice === 'favourite') return void liveTv.toggleLiveFavourite(channel);
        liveQuality.rememberLiveVersion(channel, choice.quality);
        void liveTuner.playLiveChannel(channel, { streamId: choice.streamId });
      },
    }),
    [screen, liveTv, liveTuner, liveQuality, showMenu],
  );
}

/** The qualities to choose from; empty when there is only one. */
export const offeredQualities = ({ versions }: LiveChannel) =>
  versions.length > 1 ? versions.filter(({ isBackup }) => !isBackup) : [];

const BADGE_COLOURS: Readonly<Record<string, string>> = {
  '4K': '#e53935',
  'FHD+': '#1e88e5',
  FHD: '#1e88e5',
  HD: '#43a047',
};

function ChannelMenu({ channel, isFavourite }: ChannelMenuProps) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const choices = offeredQualities(channel);
  return (
    <SheetPanel title={channelDisplayName(channel)}>
      {choices.length > 0 && (
        <>
          <h3 className={styles.heading}>{t('playerControls.quality')}</h3>
          {choices.map((resolution) => (
            <OptionRow
              key={resolution.streamId}
              label={
                <>
                  <span
                    className={styles.badge}
                    style={{ background: BADGE_COLOURS[resolution.quality] ?? '#757575' }}
                  >
                    {resolution.quality}
                  </span>{' '}
                  {resolution.label !== resolution.quality && resolution.label}
                </>
              }
              onPress={() => close(resolution)}
            />
          ))}
          <hr className={styles.line} />
        </>
      )}
      <OptionRow
        icon={isFavourite ? 'favouriteOn' : 'favouriteOff'}
        iconColour={isFavourite ? 'var(--error-colour)' : undefined}
        label={t(isFavourite ? 'playerControls.removeFromFavorites' : 'playerControls.addToFavorites')}
        onPress={() => close('favourite')}
      />
    </SheetPanel>
  );
}

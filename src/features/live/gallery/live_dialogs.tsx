import { useTranslation } from 'react-i18next';
import type { Programme } from '#features/catalogue';
import { GuideChoiceButton, TvMenuAction } from '#kit/gallery/guide_choices.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import type { ScreenContext } from '#kit/screen_context.ts';
import { presentTvDialog } from '#kit/tv_dialogs/tv_dialog_frame.tsx';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { timeRangeLabel } from '../guide/time_axis.ts';
import { JoinedFacts } from '../screens/joined_facts.tsx';
import {
  type ChannelChoice,
  type ChannelMenuProps,
  offeredQualities,
} from '../screens/touch/channel_actions.tsx';
import styles from './live_dialogs.module.css';

/** The channel's qualities and its favourite mark, for a held OK. */
export const showChannelDialog = (screen: ScreenContext, props: ChannelMenuProps) =>
  presentTvDialog<ChannelChoice>(screen, { width: 520, content: <ChannelDialog {...props} /> });

function ChannelDialog({ channel, isFavourite }: ChannelMenuProps) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const qualities = offeredQualities(channel);
  return (
    <div className={styles.dialog}>
      <h2 dir="auto">{channelDisplayName(channel)}</h2>
      {qualities.length > 0 && <h3>{t('playerControls.quality')}</h3>}
      {qualities.map((resolution, index) => (
        <TvMenuAction
          key={resolution.streamId}
          icon="quality"
          label={[resolution.quality, resolution.label].filter(Boolean).join(' — ')}
          autofocus={index === 0}
          onTap={() => close(resolution)}
        />
      ))}
      <TvMenuAction
        icon={isFavourite ? 'favouriteOn' : 'favouriteOff'}
        iconColour={isFavourite ? 'var(--error-colour)' : undefined}
        label={t(isFavourite ? 'playerControls.removeFromFavorites' : 'playerControls.addToFavorites')}
        autofocus={qualities.length === 0}
        onTap={() => close('favourite')}
      />
    </div>
  );
}

interface ChosenProgramme {
  channel: LiveChannel;
  programme: Programme;
}

/** Asks whether to replay a programme that has ended or to watch its channel. */
export const showProgrammeChoice = (screen: ScreenContext, props: ChosenProgramme) =>
  presentTvDialog<'replay' | 'live'>(screen, { width: 520, content: <ProgrammeChoice {...props} /> });

function ProgrammeChoice({ channel, programme }: ChosenProgramme) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <div className={styles.dialog}>
      <h2 className={styles.title} dir="auto">
        {programme.title}
      </h2>
      <p>
        <JoinedFacts facts={[channelDisplayName(channel), timeRangeLabel(programme)]} />
      </p>
      <GuideChoiceButton
        icon="restart"
        label={t('liveTv.guideWatchReplay')}
        autofocus
        onTap={() => close('replay')}
      />
      <GuideChoiceButton icon="liveTv" label={t('liveTv.guideWatchLive')} onTap={() => close('live')} />
    </div>
  );
}

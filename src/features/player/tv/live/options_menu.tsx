import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { ChannelResolution, LiveChannel } from '#sources/catalogue/records.ts';
import { channelFullName } from '#text/channels/shown_name.ts';
import { offeredQualities } from '../../live/offered_qualities.ts';
import type { AspectMode } from '../../page/player_view.ts';
import { TvOptionList } from '../../tracks/tv/tv_option_list.tsx';
import { TvTrackColumns } from '../../tracks/tv/tv_track_lists.tsx';
import { useSleepChoices } from '../sleep_choices.ts';
import type { LiveMenu, LiveRemote } from './live_remote.ts';
import styles from './options_menu.module.css';
import { AUTO } from './playing_quality.ts';

/** The quality, language or aspect menu. The channel keeps playing behind it. */
export function OptionsMenu({ remote, menu }: { remote: LiveRemote; menu: LiveMenu }) {
  switch (menu.kind) {
    case 'quality':
      return <QualityOptions remote={remote} channel={menu.channel} />;
    case 'tracks':
      return <TrackOptions remote={remote} />;
    case 'sleep':
      return <SleepOptions remote={remote} />;
    case 'aspect':
      return <AspectOptions remote={remote} />;
  }
}

function QualityOptions({ remote, channel }: { remote: LiveRemote; channel: LiveChannel }) {
  const { t } = useTranslation();
  const { liveQuality } = remote.page.services;
  const isAutomatic = liveQuality.isLiveAutoQualityActive(channel);
  const playingId = useNotifier(remote.page, ({ view }) => view.liveStreamId);
  const offered = offeredQualities(channel);
  const chosen = liveQuality.loadLiveVariantChoice(channel);
  const chosenId = playingId ?? offered.find(({ quality }) => quality === chosen)?.streamId;
  const nameOf = ({ quality, label }: ChannelResolution) => quality || label;
  const variants = offered.map((variant) => {
    const namesakes = offered.filter((other) => nameOf(other) === nameOf(variant));
    const number = namesakes.length > 1 && namesakes.indexOf(variant) + 1;
    return {
      key: `${variant.streamId}`,
      label: number ? `${nameOf(variant)} · ${number}` : nameOf(variant),
      detail: linesOf(variant.label),
      isChosen: !isAutomatic && variant.streamId === chosenId,
      choose: () => remote.chooseQuality(variant),
    };
  });
  const automatic = {
    key: AUTO,
    label: AUTO,
    detail: t('playerControls.qualityAuto'),
    isChosen: isAutomatic,
    choose: () => remote.chooseQuality(null),
  };
  return (
    <Panel title={t('playerControls.quality')} of={channelFullName(channel)}>
      <TvOptionList choices={[automatic, ...variants]} />
    </Panel>
  );
}

/** Extracts a resolution such as "1080p" from a stream's label. */
function linesOf(label: string) {
  const [, lines] = /\b(2160|1080|720|576|480|360|240)p?\b/i.exec(label) ?? [];
  return lines && `${lines}p`;
}

function TrackOptions({ remote }: { remote: LiveRemote }) {
  const { t } = useTranslation();
  return (
    <Panel title={t('playerControls.audioSub')} isWide>
      <TvTrackColumns page={remote.page} flash={(text) => remote.flash(text)} />
    </Panel>
  );
}

function SleepOptions({ remote }: { remote: LiveRemote }) {
  const { t } = useTranslation();
  return (
    <Panel title={t('playerControls.sleepTimer')}>
      <TvOptionList choices={useSleepChoices(remote.page, () => remote.closeMenu())} />
    </Panel>
  );
}

const MODES = { fit: 'playerControls.aspectFit', cover: 'playerControls.aspectCover' } as const;

function AspectOptions({ remote }: { remote: LiveRemote }) {
  const { t } = useTranslation();
  const current = useNotifier(remote.page, ({ view }) => view.aspectMode);
  const choices = (Object.keys(MODES) as AspectMode[]).map((mode) => ({
    key: mode,
    label: t(MODES[mode]),
    isChosen: mode === current,
    choose: () => remote.setAspectMode(mode),
  }));
  return (
    <Panel title={t('playerControls.aspectRatio')}>
      <TvOptionList choices={choices} />
    </Panel>
  );
}

function Panel({
  title,
  of,
  isWide = false,
  children,
}: {
  title: string;
  /** The name of the channel that the options belong to. */
  of?: string;
  isWide?: boolean;
  children: ReactNode;
}) {
  const { t } = useTranslation();
  return (
    <div className={styles.veil}>
      <section className={styles.panel} data-wide={isWide || undefined} role="dialog" aria-label={title}>
        <header>
          <i />
          <h2>{title}</h2>
          {of && <bdi>{of}</bdi>}
        </header>
        <div className={styles.body}>{children}</div>
        <footer>
          <AppIcon glyph="back" size="1.2em" />
          {t('common.back')}
        </footer>
      </section>
    </div>
  );
}

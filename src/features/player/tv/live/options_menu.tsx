/*
 * Builds the side panel that lists playback options for a live channel. The kind of the open menu
 * selects both the title and the one body that is drawn. The quality and aspect lists turn player
 * state into choices for TvOptionList and send the pick to the remote, while the sleep list gets
 * its choices ready-made from useSleepChoices. The playing stream and the aspect mode are watched
 * with useNotifier, so their marks follow the player while the panel is open.
 */
import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import type { ChannelVersion, LiveChannel } from '#provider/catalogue/records.ts';
import { offeredQualities } from '../../live/offered_qualities.ts';
import type { AspectMode } from '../../page/player_view.ts';
import { TvOptionList } from '../../tracks/tv/tv_option_list.tsx';
import { TvTrackPanel } from '../../tracks/tv/tv_track_lists.tsx';
import { SidePanel } from '../side_panel.tsx';
import { useSleepChoices } from '../sleep_choices.ts';
import type { LiveMenu, LiveRemote } from './live_remote.ts';
import { AUTO } from './playing_quality.ts';

/** The quality, language or aspect menu. The channel keeps playing behind it. */
export function OptionsMenu({ remote, menu }: { remote: LiveRemote; menu: LiveMenu }) {
  const { t } = useTranslation();
  return (
    <SidePanel title={t(TITLES[menu.kind])} focusesClose={false} onClose={() => remote.closeMenu()}>
      {menu.kind === 'quality' && <QualityOptions remote={remote} channel={menu.channel} />}
      {menu.kind === 'tracks' && <TvTrackPanel page={remote.page} flash={(text) => remote.flash(text)} />}
      {menu.kind === 'sleep' && <SleepOptions remote={remote} />}
      {menu.kind === 'aspect' && <AspectOptions remote={remote} />}
    </SidePanel>
  );
}

/**
 * Keyed by menu kind, so a new kind needs an entry here as well as a branch in OptionsMenu.
 * Without the branch the panel would open with a title and no content.
 */
const TITLES = {
  quality: 'playerControls.quality',
  tracks: 'playerControls.audioSub',
  sleep: 'playerControls.sleepTimer',
  aspect: 'playerControls.aspectRatio',
} as const;

function QualityOptions({ remote, channel }: { remote: LiveRemote; channel: LiveChannel }) {
  const { t } = useTranslation();
  const { liveQuality } = remote.page.services;
  // While automatic quality is active, no single version is marked, even though one of them is
  // playing. The mark shows the setting, not the stream.
  const isAutomatic = liveQuality.isLiveAutoQualityActive(channel);
  const playingId = useNotifier(remote.page, ({ view }) => view.liveStreamId);
  const offered = offeredQualities(channel);
  const chosen = liveQuality.loadLiveVersionChoice(channel);
  // The stream that is playing wins over the saved choice. The saved quality serves only while no
  // stream id is known, and then marks the first offered version of that quality.
  const chosenId = playingId ?? offered.find(({ quality }) => quality === chosen)?.streamId;
  const nameOf = ({ quality, label }: ChannelVersion) => quality || label;
  const versions = offered.map((version) => {
    // Versions that share a name are numbered in the order they are offered. Two versions named HD
    // become "HD · 1" and "HD · 2", while a single 4K keeps its plain name because the number is
    // then false.
    const namesakes = offered.filter((other) => nameOf(other) === nameOf(version));
    const number = namesakes.length > 1 && namesakes.indexOf(version) + 1;
    return {
      key: `${version.streamId}`,
      label: number ? `${nameOf(version)} · ${number}` : nameOf(version),
      detail: linesOf(version.label),
      isChosen: !isAutomatic && version.streamId === chosenId,
      choose: () => remote.chooseQuality(version),
    };
  });
  const automatic = {
    key: AUTO,
    label: AUTO,
    detail: t('playerControls.qualityAuto'),
    isChosen: isAutomatic,
    // Null stands for automatic quality, where the other choices pass a version.
    choose: () => remote.chooseQuality(null),
  };
  return <TvOptionList choices={[automatic, ...versions]} />;
}

/** Extracts a resolution such as "1080p" from a stream's label. */
function linesOf(label: string) {
  // The number must stand as a word of its own, with or without the p. "News 720" and "News 720P"
  // both give "720p", but "1080i" gives undefined because a letter follows directly.
  const [, lines] = /\b(2160|1080|720|576|480|360|240)p?\b/i.exec(label) ?? [];
  return lines && `${lines}p`;
}

const SleepOptions = ({ remote }: { remote: LiveRemote }) => (
  <TvOptionList choices={useSleepChoices(remote.page, () => remote.closeMenu())} />
);

const MODES = { fit: 'playerControls.aspectFit', cover: 'playerControls.aspectCover' } as const;

function AspectOptions({ remote }: { remote: LiveRemote }) {
  const { t } = useTranslation();
  const current = useNotifier(remote.page, ({ view }) => view.aspectMode);
  // The order of the keys in MODES is the order on screen. Object.keys returns plain strings,
  // hence the cast, so MODES may hold only valid aspect modes.
  const choices = (Object.keys(MODES) as AspectMode[]).map((mode) => ({
    key: mode,
    label: t(MODES[mode]),
    isChosen: mode === current,
    choose: () => remote.setAspectMode(mode),
  }));
  return <TvOptionList choices={choices} />;
}

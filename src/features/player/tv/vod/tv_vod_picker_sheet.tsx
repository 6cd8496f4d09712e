/*
 * Fills one side panel with the page for the requested kind: tracks, quality, sleep timer or
 * online subtitles. The pages share no state of their own; each reads the player page and acts
 * through the remote, which also switches to another panel or back to the controls. Closing the
 * sheet leads to the controls.
 */
import { useTranslation } from 'react-i18next';
import { useNotifier } from '#kit/use_notifier.ts';
import { buildVersionMenu } from '#text/version_menu.ts';
import { TvOnlineSubtitlesPanel } from '../../subtitles/tv_online_subtitles_panel.tsx';
import { useDownloadedChoices } from '../../subtitles/use_downloaded_choices.ts';
import { TvOptionList } from '../../tracks/tv/tv_option_list.tsx';
import { TvTrackPanel } from '../../tracks/tv/tv_track_lists.tsx';
import { SidePanel } from '../side_panel.tsx';
import { useSleepChoices } from '../sleep_choices.ts';
import type { TvVodPickerKind, VodRemote } from './vod_remote.ts';

/**
 * The pages are function declarations and therefore hoisted, so the table can name them before
 * they appear.
 */
const PAGES = {
  tracks: { title: 'playerControls.audioSub', Page: TracksPage },
  quality: { title: 'playerControls.quality', Page: QualityPage },
  sleep: { title: 'playerControls.sleepTimer', Page: SleepPage },
  onlineSubs: { title: 'playerControls.onlineSubtitles.title', Page: OnlineSubtitlesPage },
} as const;

export function TvVodPickerSheet({ remote, kind }: { remote: VodRemote; kind: TvVodPickerKind }) {
  const { t } = useTranslation();
  // Each kind has its own component, so changing the kind mounts a fresh page without state from
  // the previous one.
  const { title, Page } = PAGES[kind];
  return (
    <SidePanel title={t(title)} focusesClose={kind === 'onlineSubs'} onClose={() => remote.showControls()}>
      <Page remote={remote} />
    </SidePanel>
  );
}

function confirmAndClose(remote: VodRemote, message: string) {
  remote.flash(message);
  remote.showControls();
}

function TracksPage({ remote }: { remote: VodRemote }) {
  const { t } = useTranslation();
  // A failure leads on to the online search; success shows the label as a message and returns to
  // the controls.
  const downloaded = useDownloadedChoices(remote.page, (failure, label) =>
    failure ? remote.openPanel('onlineSubs') : confirmAndClose(remote, label),
  );
  // Never marked as chosen, since these entries open another panel rather than set anything.
  const link = (panel: 'onlineSubs' | 'avSync', label: string) => ({
    key: panel,
    label,
    isChosen: false,
    choose: () => remote.openPanel(panel),
  });
  return (
    <TvTrackPanel
      page={remote.page}
      flash={(text) => remote.flash(text)}
      moreSubtitles={[
        ...downloaded,
        ...(remote.page.hasOnlineSubtitles
          ? [link('onlineSubs', t('playerControls.onlineSubtitles.searchOnline'))]
          : []),
        link('avSync', t('playerControls.avSync')),
      ]}
    />
  );
}

function QualityPage({ remote }: { remote: VodRemote }) {
  const { t, i18n } = useTranslation();
  const { page } = remote;
  const { versions, versionStreamId } = useNotifier(page, ({ view }) => view);
  // Rows are matched to versions by position below, so the menu must be built from this same
  // filtered list.
  const offered = versions.filter(({ isBackup }) => !isBackup);
  const { rows } = buildVersionMenu(offered, t, i18n.language);
  const choices = offered.map((version, at) => ({
    key: `${version.id}`,
    label: rows[at]!.menuLabel,
    isChosen: version.id === versionStreamId,
    // Choosing the running version only closes the panel, without switching the stream.
    choose() {
      remote.showControls();
      if (version.id !== versionStreamId) void page.parts.versions.switchStreamVersion(version);
    },
  }));
  return <TvOptionList choices={choices} />;
}

function SleepPage({ remote }: { remote: VodRemote }) {
  return <TvOptionList choices={useSleepChoices(remote.page, () => remote.showControls())} />;
}

function OnlineSubtitlesPage({ remote }: { remote: VodRemote }) {
  return <TvOnlineSubtitlesPanel page={remote.page} onApplied={(label) => confirmAndClose(remote, label)} />;
}

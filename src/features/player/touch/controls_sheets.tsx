/*
 * Builds the sheets that the touch controls open: picture format, audio and subtitle tracks, and
 * replays. useControlsSheets turns each into an opener that holds the controls for as long as its
 * sheet is open. The sheets read the page and its engine through useNotifier, so a mark follows
 * the actual state and not the press. Choosing something passes it to the page or engine and
 * closes the sheet through its route.
 */
import { type ReactNode, useEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { Track } from '../../../platform/contract.ts';
import { OptionRow } from '../../../ui/kit/controls/choices.tsx';
import { Spinner } from '../../../ui/kit/motion/spinner.tsx';
import { useRoute } from '../../../ui/kit/navigation/route_context.ts';
import { showAdaptiveSheet, useIsInsideAppSheet } from '../../../ui/kit/overlays/show_adaptive_sheet.tsx';
import { useScreen } from '../../../ui/kit/screen_context.ts';
import { AppIcon, type Glyph } from '../../../ui/kit/theme/app_icon.tsx';
import { useNotifier } from '../../../ui/kit/use_notifier.ts';
import type { CatchUpEntry } from '../../catalogue/index.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import type { AspectMode } from '../page/player_view.ts';
import { trackLabel } from '../tracks/track_labels.ts';
import styles from './controls_sheets.module.css';
import type { TouchControls } from './touch_controls.ts';

/** What the buttons of the controls open from below. */
export function useControlsSheets(controls: TouchControls) {
  const screen = useScreen();
  // Keeps the same openers between renders, until the controls or the screen change.
  return useMemo(() => {
    const { page } = controls;
    // Returns a handler and opens nothing yet; the sheet's element is made once and reused for
    // each opening.
    const open = (sheet: ReactNode) => () => {
      // Taken before the sheet appears. `finally` gives it back even if showing the sheet fails,
      // since the controls would otherwise stay held.
      const release = controls.hold();
      void showAdaptiveSheet(screen, sheet).finally(release);
    };
    return {
      openAspect: open(<AspectSheet page={page} />),
      openAudio: open(<TrackSheet page={page} kinds={['audio']} />),
      openSubtitles: open(<TrackSheet page={page} kinds={['subtitle']} />),
      openTracks: open(<TrackSheet page={page} kinds={['audio', 'subtitle']} />),
      openReplays: open(<ReplaysSheet page={page} />),
    };
  }, [controls, screen]);
}
export type ControlsSheets = ReturnType<typeof useControlsSheets>;

interface SheetProps {
  page: PlayerScreenState;
}

/**
 * The handle is for the sheet standing alone; within an app sheet it is dropped and the attribute
 * marks the case for the styles.
 */
function ControlsSheet({ glyph, title, children }: { glyph: Glyph; title: string; children: ReactNode }) {
  const isInDialog = useIsInsideAppSheet();
  return (
    <section className={styles.sheet} data-in-dialog={isInDialog || undefined} aria-label={title}>
      {!isInDialog && <i className={styles.handle} />}
      <h2>
        <AppIcon glyph={glyph} size={20} colour="var(--accent-colour)" />
        {title}
      </h2>
      <div className={styles.content}>{children}</div>
    </section>
  );
}

/**
 * Stateless: the tick follows isChosen, which the sheets derive from the page or the engine.
 */
const Choice = ({
  label,
  isChosen,
  onChoose,
}: {
  label: string;
  isChosen: boolean;
  onChoose: () => void;
}) => (
  <OptionRow
    label={label}
    pressed={isChosen}
    onPress={onChoose}
    icon={isChosen ? 'checkCircle' : 'categoryNotScanned'}
    iconColour={isChosen ? 'var(--accent-colour)' : '#ffffff66'}
  />
);

/**
 * The keys are the modes themselves, and their order is the order of the rows. A mode without an
 * entry here is not offered.
 */
const MODES = { fit: 'playerControls.aspectFit', cover: 'playerControls.aspectCover' } as const;

function AspectSheet({ page }: SheetProps) {
  const { t } = useTranslation();
  const { close } = useRoute();
  // Subscribes to the one value, so the mark also moves when the mode changes by other means while
  // the sheet is open.
  const current = useNotifier(page, ({ view }) => view.aspectMode);
  return (
    <ControlsSheet glyph="aspectRatio" title={t('playerControls.aspectRatio')}>
      <p className={styles.hint}>{t('playerControls.zoomHint')}</p>
      {(Object.keys(MODES) as AspectMode[]).map((mode) => (
        <Choice
          key={mode}
          label={t(MODES[mode])}
          isChosen={mode === current}
          onChoose={() => {
            page.parts.zoom.setAspectMode(mode);
            close();
          }}
        />
      ))}
    </ControlsSheet>
  );
}

/** Of the film or channel that plays. */
function TrackSheet({ page, kinds }: SheetProps & { kinds: readonly ('audio' | 'subtitle')[] }) {
  const { t } = useTranslation();
  const titles = { audio: t('playerControls.audioTrack'), subtitle: t('playerControls.subtitles') };
  // With one kind, its name is the sheet's title and the heading above the list is dropped. With
  // two, the title is the common one and each list gets its own heading.
  const isOne = kinds.length === 1;
  return (
    <ControlsSheet
      glyph={kinds.includes('subtitle') ? 'audioAndSubtitles' : 'audio'}
      title={isOne ? titles[kinds[0]!] : t('playerControls.audioSub')}
    >
      {kinds.map((kind) => (
        <div key={kind}>
          {!isOne && <h3>{titles[kind]}</h3>}
          <TrackChoices page={page} kind={kind} />
        </div>
      ))}
    </ControlsSheet>
  );
}

/**
 * Lists the tracks of one kind. For subtitles a row for "off" comes first, so that list is not
 * empty even without tracks.
 */
function TrackChoices({ page, kind }: SheetProps & { kind: 'audio' | 'subtitle' }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const { engine } = page;
  const tracks: readonly Track[] = useNotifier(engine, ({ state }) =>
    kind === 'audio' ? state.audioTracks : state.subtitleTracks,
  );
  const selected = useNotifier(engine, ({ state }) => state.selected[kind]);
  // Makes the handler for one row. The id 'no' stands for no subtitles, and the engine shows that
  // choice as a selection of null.
  const choose = (id: string) => () => {
    if (kind === 'audio') engine.selectAudioTrack(id);
    else engine.selectSubtitleTrack(id);
    close();
  };
  // Stands after the hooks, which have to run in the same order in each render. Subtitles are
  // exempt, because their "off" row remains useful.
  if (kind === 'audio' && tracks.length === 0)
    return <p className={styles.nothing}>{t('playerControls.noAudioTrack')}</p>;
  return (
    <>
      {kind === 'subtitle' && (
        <Choice
          label={t('playerControls.subtitlesOff')}
          isChosen={selected === null}
          onChoose={choose('no')}
        />
      )}
      {tracks.map((track) => (
        <Choice
          key={track.id}
          label={trackLabel(track)}
          isChosen={track.id === selected}
          onChoose={choose(track.id)}
        />
      ))}
    </>
  );
}

/** What the channel has shown and can send again. */
function ReplaysSheet({ page }: SheetProps) {
  const { t } = useTranslation();
  const { close } = useRoute();
  // null means still loading and shows the spinner; an empty list means there is nothing to replay
  // and shows the text.
  const [programmes, setProgrammes] = useState<readonly CatchUpEntry[] | null>(null);
  const streamId = page.view.channel?.streamId;
  useEffect(() => {
    // Belongs to this run of the effect. It keeps an answer for a previous channel, arriving late,
    // from replacing the list of the current one.
    let isShown = true;
    const load = async () => {
      // Without a channel the list is empty at once, and the service is not asked.
      const found = streamId === undefined ? [] : await page.services.liveTv.buildCatchupList(streamId);
      if (isShown) setProgrammes(found);
    };
    void load();
    return () => {
      isShown = false;
    };
  }, [page, streamId]);
  return (
    <ControlsSheet glyph="history" title={t('playerControls.replays')}>
      {!programmes && (
        <div className={styles.waiting}>
          <Spinner size={22} stroke={2} label={t('common.loading')} />
        </div>
      )}
      {programmes?.length === 0 && <p className={styles.nothing}>{t('playerControls.noReplayAvailable')}</p>}
      {programmes?.map((programme, i) => (
        <OptionRow
          key={i}
          icon="restart"
          iconColour="#ffffff66"
          label={programme.title}
          trailing={<ReplayTimes {...programme} />}
          onPress={() => {
            // Closes the sheet first, then starts the replay without waiting for it, so the sheet
            // does not stay over the picture while the replay loads.
            close();
            void page.parts.channels.playReplay(programme);
          }}
        />
      ))}
    </ControlsSheet>
  );
}

/**
 * The time is set in `bdi` so that its digits and signs keep their order within right-to-left
 * text. `count` lets the translation pick the plural form.
 */
function ReplayTimes({ timeLabel, durationMin }: CatchUpEntry) {
  const { t } = useTranslation();
  return (
    <span className={styles.times}>
      <bdi>{timeLabel}</bdi>
      <small>{t('playerControls.minutes', { count: durationMin })}</small>
    </span>
  );
}

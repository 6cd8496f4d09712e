/*
 * Draws the control bar of a film and connects its buttons to the remote, the page, the engine and
 * the seeking object. The remote decides whether the bar is shown; the bar itself stays mounted
 * and is made inert while hidden. Key presses and touches inside it are reported back to the
 * remote as activity. Panels are opened through the remote as well, whereas playback and episode
 * changes go directly to the engine and the page's parts.
 */
import { useEffect, useLayoutEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';
import { tierScaledDuration } from '#kit/motion/device_tier.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { speedLabel } from '../../tracks/track_choices.ts';
import { useSleepLabel } from '../sleep_choices.ts';
import { TvRoundButton } from '../tv_round_button.tsx';
import styles from './tv_vod_overlay.module.css';
import { TvVodProgressBar } from './tv_vod_progress_bar.tsx';
import type { TvVodPanel, VodRemote } from './vod_remote.ts';

/** The height of the options row and the progress bar. */
const BOTTOM_HEIGHT = 170;
/**
 * The waiting ring is sized from this as well: 96 + 20 = 116 before scaling.
 */
const PLAY_DIAMETER = 96;

/**
 * The control bar of a film: title, transport row, options and progress. Each showing starts on play/pause.
 */
export function TvVodOverlay({ remote, isWaiting }: { remote: VodRemote; isWaiting: boolean }) {
  const { t } = useTranslation();
  const { page } = remote;
  const title = useNotifier(page, ({ view }) => view.title);
  const subtitle = useNotifier(page, ({ view }) => view.subtitle);
  const isShown = useNotifier(remote, ({ view }) => view.isShown);
  const scale = useTvScaleFactor();
  // Tells the page how much of the picture's lower edge is covered, 170 px at scale 1, and takes
  // it back to 0 when the bar hides.
  useEffect(() => {
    page.show({ coveredBelow: isShown ? BOTTOM_HEIGHT * scale : 0 });
  }, [page, isShown, scale]);
  // Called in the capture phase, so a child that stops the event cannot hide the activity from the
  // remote. Only arrows, Enter, Select and Space count among the keys; others, such as Back, do
  // not prolong the showing.
  const stay = () => remote.stay();
  // Being inert keeps focus and pointer out of the hidden bar, though its elements remain in the
  // document.
  return (
    <div
      className={styles.bar}
      data-testid="controls"
      inert={!isShown}
      style={{ '--fade': `${tierScaledDuration(page.services.device.performanceTier, 300)}ms` }}
      onKeyDownCapture={({ key }) => /^Arrow|^Enter$|^Select$|^ $/.test(key) && stay()}
      onPointerDownCapture={stay}
    >
      <header>
        <TvRoundButton glyph="back" label={t('playerControls.back')} onSelect={() => page.exitPlayer()} />
        <div>
          <h1 dir="auto">{title}</h1>
          {subtitle && <p dir="auto">{subtitle}</p>}
        </div>
      </header>
      <TvVodTransportRow remote={remote} isShown={isShown} isWaiting={isWaiting} />
      <footer>
        <TvVodOptionsRow remote={remote} />
        <TvVodProgressBar remote={remote} isShown={isShown} />
      </footer>
    </div>
  );
}

interface TransportRowProps {
  remote: VodRemote;
  /**
   * Each change to true moves the focus back to the play button.
   */
  isShown: boolean;
  /** Draws a ring around the play button. */
  isWaiting: boolean;
}

function TvVodTransportRow({ remote, isShown, isWaiting }: TransportRowProps) {
  const { t } = useTranslation();
  const { page, seeking } = remote;
  const { episodes } = page.parts;
  const isPlaying = useNotifier(page.engine, ({ state }) => state.isPlaying);
  const cursor = useNotifier(page, ({ view }) => view.episodeCursor);
  const play = useFocusNode();
  const scale = useTvScaleFactor();
  // The row is not mounted anew for each showing, so the focus has to be requested every time. A
  // layout effect runs once the same commit has lifted inert from the bar, and before the browser
  // paints.
  useLayoutEffect(() => {
    if (isShown) play.requestFocus();
  }, [play, isShown]);
  // The sign selects the wording and the label gets the bare number: -30 becomes "rewind" with a
  // count of 30. The signed value goes to seekRelative.
  const jump = (seconds: number, glyph: Glyph) => (
    <TvRoundButton
      glyph={glyph}
      diameter={64}
      label={t(seconds < 0 ? 'playerControls.rewindSeconds' : 'playerControls.forwardSeconds', {
        count: Math.abs(seconds),
      })}
      onSelect={() => seeking.seekRelative(seconds)}
      isRepeatable
    />
  );
  // The outer spans are drawn even without a neighbouring episode, so the row keeps its seven
  // children when the buttons come and go. The fixed direction leaves rewind on the left in
  // right-to-left languages too.
  return (
    <div className={styles.transport} dir="ltr">
      <span>
        {cursor?.previousEpisode && (
          <TvRoundButton
            glyph="previous"
            label={t('playerControls.previousEpisode')}
            onSelect={() => void episodes.playPrevious()}
          />
        )}
      </span>
      {jump(-30, 'back30')}
      {jump(-10, 'back10')}
      <div className={styles.play}>
        <TvRoundButton
          glyph={isPlaying ? 'pause' : 'play'}
          label={t(isPlaying ? 'playerControls.pause' : 'playerControls.play')}
          diameter={PLAY_DIAMETER}
          focusNode={play}
          autofocus
          onSelect={() => page.engine.togglePlay()}
        />
        {isWaiting && (
          <span className={styles.ring}>
            <Spinner size={(PLAY_DIAMETER + 20) * scale} stroke={4} label={t('common.loading')} />
          </span>
        )}
      </div>
      {jump(10, 'forward10')}
      {jump(30, 'forward30')}
      <span>
        {cursor?.nextEpisode && (
          <TvRoundButton
            glyph="next"
            label={t('playerControls.nextEpisode')}
            onSelect={() => void episodes.playNext()}
          />
        )}
      </span>
    </div>
  );
}

/**
 * The quality, episode and cast buttons appear only when there is something behind them.
 */
function TvVodOptionsRow({ remote }: { remote: VodRemote }) {
  const { t } = useTranslation();
  const { page } = remote;
  const speed = useNotifier(page.engine, ({ state }) => state.speed);
  // Backups do not count: one regular version with two backups offers no choice. Selecting the
  // boolean keeps the row from depending on the array itself.
  const hasVersions = useNotifier(
    page,
    ({ view }) => view.versions.filter(({ isBackup }) => !isBackup).length >= 2,
  );
  // A missing cursor counts as no episodes, and a single episode needs no list.
  const hasEpisodes = useNotifier(page, ({ view }) => (view.episodeCursor?.episodes.length ?? 0) >= 2);
  const hasCast = useNotifier(page, ({ view }) => Boolean(view.xrayData?.cast.length));
  // Returns the handler, so calling open('tracks') while rendering opens nothing yet.
  const open = (panel: TvVodPanel) => () => remote.openPanel(panel);
  return (
    <div className={styles.options}>
      <Option glyph="audioAndSubtitles" label={t('playerControls.audioSub')} onSelect={open('tracks')} />
      <Option glyph="speed" label={speedLabel(speed)} onSelect={() => remote.cycleSpeed()} />
      <Option
        glyph="aspectRatio"
        label={t('playerControls.aspectRatio')}
        onSelect={() => remote.toggleAspect()}
      />
      <Option glyph="sleepTimer" label={useSleepLabel(page)} onSelect={open('sleep')} />
      {hasVersions && (
        <Option glyph="quality" label={t('playerControls.quality')} onSelect={open('quality')} />
      )}
      {hasEpisodes && (
        <Option glyph="episodes" label={t('playerControls.episodes')} onSelect={open('episodes')} />
      )}
      {hasCast && <Option glyph="xRay" label={t('playerControls.xray')} onSelect={open('xray')} />}
    </div>
  );
}

/**
 * Undefined instead of false removes data-focused altogether; React would otherwise write the text
 * "false", which an attribute selector still matches.
 */
const Option = ({ glyph, label, onSelect }: { glyph: Glyph; label: string; onSelect: () => void }) => (
  <TvFocusCard shape="button" cornerRadius={999} onSelect={onSelect}>
    {(focused) => (
      <span className={styles.option} data-focused={focused || undefined}>
        <AppIcon glyph={glyph} size="1.3em" />
        {label}
      </span>
    )}
  </TvFocusCard>
);

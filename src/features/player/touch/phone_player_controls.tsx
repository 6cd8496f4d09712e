/*
 * Stacks the layers of the touch player: gestures, shade, X-Ray, controls, signs, errors, zap
 * panel and unlock button. One TouchControls object is created per mounted player and handed to
 * the layers, which read its view through notifiers. The normal controls are mounted only while
 * the screen is unlocked and there is no error; otherwise a loading logo may take their place.
 * Inside them, live and film playback share one frame but have their own top bar, bottom overlay
 * and quality menu.
 */
import { type CSSProperties, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { QualityTag } from '#kit/controls/quality_tag.tsx';
import { useWindowSize } from '#kit/layout/window_size.ts';
import { tierScaledDuration } from '#kit/motion/device_tier.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { channelQualityLabel } from '#text/version_menu.ts';
import { offeredQualities } from '../live/offered_qualities.ts';
import { GoLiveChip } from '../page/covers.tsx';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { useIsBusy } from '../page/use_is_busy.ts';
import { XRayPauseScreen } from '../xray/xray_pause_screen.tsx';
import { ErrorPanel, GestureSigns, LoadingLogo, UnlockButton } from './covers.tsx';
import { PhoneVodOverlay } from './film_overlay.tsx';
import { PhoneGestureLayer } from './gesture_layer.tsx';
import { PhoneLiveOverlay } from './live/live_overlay.tsx';
import { ChannelZapPanel } from './live/zap_panel.tsx';
import styles from './phone_player_controls.module.css';
import { usePlayerSheets } from './player_sheets.tsx';
import { QualityMenu } from './quality_menu.tsx';
import { FilmTopBar, LiveTopBar } from './top_bar.tsx';
import { TouchControls } from './touch_controls.ts';
import { PhoneTransportRow } from './transport_row.tsx';
import { useDesktopInput } from './use_desktop_input.ts';

/** Screens whose shorter side is below this are phones. */
const TABLET_SIDE = 600;

/** The touch layout's controls and gestures. */
export function PhonePlayerControls({ page }: { page: PlayerScreenState }) {
  // The initializer function keeps one instance across renders. Calling `new TouchControls(page)`
  // directly would build another one on every render.
  const [controls] = useState(() => new TouchControls(page));
  // What `attach` returns becomes the cleanup of the effect, so it must stay a function or
  // undefined.
  useEffect(() => controls.attach(), [controls]);
  useDesktopInput(controls);
  const isLocked = useNotifier(controls, ({ view }) => view.isLocked);
  const isBare = useNotifier(controls, ({ view }) => !view.isShown && !view.zap?.isShown);
  const zapped = useNotifier(controls, ({ view }) => view.zap?.channel);
  const { t } = useTranslation();
  const hasStalled = useNotifier(page, ({ view }) => view.hasStalled);
  // The page's own message wins over the stall text. The result is null only when there is
  // neither, and the layers below test for exactly that.
  const errorMessage =
    useNotifier(page, ({ view }) => view.errorMessage) ??
    (hasStalled ? t('playerStall.cause.deadStream') : null);
  const isLoading = useNotifier(page, ({ view }) => view.isLoading);
  // Gives the credits only while X-Ray is open, and otherwise a falsy value that draws nothing.
  const xrayCredits = useNotifier(page, ({ view }) => view.isXRayOpen && view.xrayData);
  // Locking the screen or an error unmounts the controls, so state kept inside them starts afresh
  // afterwards. The zap panel stands outside that choice and can appear together with an error.
  // The unlock button is raised when the error panel is there too.
  return (
    <div className={styles.layers} data-bare={(isBare && errorMessage === null) || undefined}>
      <PhoneGestureLayer controls={controls} />
      {zapped && isLoading && <div className={styles.shade} />}
      {xrayCredits && <XRayPauseScreen controls={controls} credits={xrayCredits} />}
      {!isLocked && errorMessage === null ? (
        <Controls controls={controls} />
      ) : (
        <Waiting controls={controls} />
      )}
      <GestureSigns controls={controls} />
      {errorMessage !== null && <ErrorPanel controls={controls} message={errorMessage} />}
      {zapped && <ChannelZapPanel controls={controls} channel={zapped} />}
      {isLocked && <UnlockButton controls={controls} isRaised={errorMessage !== null} />}
    </div>
  );
}

/**
 * Lays out the top bar, the transport row and the bottom overlay, and decides which of them give
 * way to X-Ray, an open panel or the zap panel.
 */
function Controls({ controls }: { controls: TouchControls }) {
  const { page } = controls;
  const { isLive } = page;
  const { width, height } = useWindowSize();
  // The shorter side makes this independent of rotation: 844 × 390 is compact, 1024 × 768 is not.
  // Films are never compact.
  const isCompact = isLive && Math.min(width, height) < TABLET_SIDE;
  const sheets = usePlayerSheets(controls);
  const isShown = useNotifier(controls, ({ view }) => view.isShown);
  const isZapShown = useNotifier(controls, ({ view }) => !!view.zap?.isShown);
  // An open panel or the zap panel needs the middle of the screen, so the transport row moves away
  // for either.
  const isRowFree = useNotifier(controls, ({ view }) => !view.isPanelOpen) && !isZapShown;
  const isReplay = useNotifier(page, ({ view }) => view.replay !== null);
  const isXRayOpen = useNotifier(page, ({ view }) => view.isXRayOpen);
  const isXRayDetailOpen = useNotifier(controls.xray, (xray) => xray.isDetailOpen);
  const isBusy = useIsBusy(page);
  const bottom = useSubtitlesAbove(page, isShown);
  // Both top bars take the same props; only the quality control differs between live and film.
  const bar = {
    controls,
    quality: isLive ? <ChannelQuality controls={controls} /> : <VersionMenu controls={controls} />,
    onAspectRatio: sheets.openAspect,
  };
  const fadeMs = tierScaledDuration(page.services.device.performanceTier, 250);
  // The handlers below listen in the capture phase, so they run even if a child stops the event.
  // Focus is handled separately: it brings hidden controls back, so that keyboard focus does not
  // land on something invisible.
  const stay = () => controls.nudge();
  // Opening X-Ray hides the top and the middle, while the bottom goes only when a detail is open.
  // A compact live screen gets no pause unless a replay is playing. The loading logo covers the
  // cases where the row cannot show the wait: hidden controls, a row moved away, or the compact
  // layout.
  return (
    // Any touch, scroll or key in here restarts the hide timer.
    <div
      className={styles.controls}
      data-hidden={!isShown || undefined}
      data-player-controls={isShown || undefined}
      data-testid="controls"
      style={{ '--fade': `${fadeMs}ms` } as CSSProperties}
      onPointerDownCapture={stay}
      onPointerUpCapture={stay}
      onScrollCapture={stay}
      onKeyDownCapture={stay}
      onFocusCapture={() => !controls.view.isShown && controls.showControls()}
    >
      <div className={styles.top} hidden={isXRayOpen}>
        {isLive ? <LiveTopBar {...bar} /> : <FilmTopBar {...bar} />}
        {isReplay && <GoLiveChip onPress={() => page.goLive()} />}
      </div>
      <div
        className={styles.middle}
        hidden={isXRayOpen}
        data-picture
        data-compact={isCompact || undefined}
        data-away={!isRowFree || undefined}
      >
        <PhoneTransportRow controls={controls} canPause={!isCompact || isReplay} isBusy={isBusy} />
      </div>
      <div ref={bottom} className={styles.bottom} hidden={isXRayDetailOpen}>
        {isLive ? (
          <PhoneLiveOverlay controls={controls} sheets={sheets} isCompact={isCompact} />
        ) : (
          <PhoneVodOverlay controls={controls} sheets={sheets} />
        )}
      </div>
      {/* It would lie between the channels of the zap panel. */}
      {isBusy && !isZapShown && (!isShown || !isRowFree || isCompact) && <LoadingLogo />}
    </div>
  );
}

/** Returns a ref. While `isShown`, subtitles stay above the element that has it. */
function useSubtitlesAbove(page: PlayerScreenState, isShown: boolean) {
  const element = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!isShown) return;
    // The observer also reports once when observing starts, so the first height needs no call of
    // its own. An overlay 140 pixels high gives `coveredBelow: 140`, and later changes in height
    // follow.
    const sizes = new ResizeObserver(() => page.show({ coveredBelow: element.current?.offsetHeight ?? 0 }));
    // Effects run after the element is in the document, so the ref is filled as long as the caller
    // renders that element whenever `isShown` is true.
    sizes.observe(element.current!);
    return () => {
      sizes.disconnect();
      // Without this reset the subtitles would stay raised after the controls hide.
      page.show({ coveredBelow: 0 });
    };
  }, [page, isShown]);
  return element;
}

/**
 * A component of its own, so that the busy hook runs only while the controls are replaced.
 */
const Waiting = ({ controls: { page } }: { controls: TouchControls }) => useIsBusy(page) && <LoadingLogo />;

/**
 * The quality menu of a film or an episode. It passes no `isAutomatic`, so the menu has no
 * automatic entry.
 */
function VersionMenu({ controls }: { controls: TouchControls }) {
  const { t } = useTranslation();
  const { page } = controls;
  const { versions, versionStreamId, versionLabel, isLoading, episode } = useNotifier(
    page,
    ({ view }) => view,
  );
  // Drops backups and copies `id` to `streamId` in one pass, because the menu tells its options
  // apart by `streamId`.
  const options = versions.flatMap((version) =>
    version.isBackup ? [] : { ...version, streamId: version.id },
  );
  // One version leaves nothing to choose, and the menu expects at least two.
  if (options.length < 2) return null;
  // The playing version is found by its stream id, or else by the first option whose quality
  // equals the version label. If neither fits, null leaves every row unmarked.
  return (
    <QualityMenu
      controls={controls}
      title={t(episode ? 'playerControls.qualityMenu.titleEpisode' : 'playerControls.quality')}
      options={options}
      currentStreamId={
        versionStreamId ?? options.find(({ quality }) => quality === versionLabel)?.streamId ?? null
      }
      isBusy={isLoading}
      resumes
      onChoose={(option) => {
        // The menu hands back a plain option, so the full version is looked up again for the
        // switch. A null option matches nothing and is ignored.
        const version = options.find(({ streamId }) => streamId === option?.streamId);
        if (version) void page.parts.versions.switchStreamVersion(version);
      }}
    />
  );
}

/**
 * The quality control of a live channel. Unlike the film menu it has an automatic entry, which
 * reaches `chooseQuality` as null.
 */
function ChannelQuality({ controls }: { controls: TouchControls }) {
  const { t } = useTranslation();
  const { page } = controls;
  const { channels } = page.parts;
  const channel = useNotifier(page, ({ view }) => view.channel);
  const streamId = useNotifier(page, ({ view }) => view.liveStreamId);
  const isLoading = useNotifier(page, ({ view }) => view.isLoading);
  const isAutomatic = useNotifier(page, () => channels.isQualityAutomatic);
  const options = channel ? offeredQualities(channel) : [];
  // With fewer than two qualities a plain tag replaces the menu. Without a channel or a label
  // nothing is drawn.
  if (options.length < 2) {
    const label = channel && channelQualityLabel(channel);
    return label && <QualityTag label={label} />;
  }
  return (
    <QualityMenu
      controls={controls}
      title={t('playerControls.qualityMenu.titleChannel')}
      options={options}
      currentStreamId={streamId}
      isAutomatic={isAutomatic}
      isBusy={isLoading}
      onChoose={(option) => void channels.chooseQuality(option)}
    />
  );
}

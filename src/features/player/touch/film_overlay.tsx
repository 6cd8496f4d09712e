/*
 * Draws the lower controls of a film or episode and switches between four panels under the seek
 * bar. The open panel is local state, while playback, episode and cast data are read from the page
 * and its engine. Taps either change the panel, open a sheet owned by the caller, or call the
 * page's parts and the controls. The times row follows the playhead separately and swaps the end
 * time for an undo button after a jump that can be undone.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { CreditPerson } from '#provider/catalogue/series_detail.ts';
import { formatPlaybackTime, formatShortTime } from '../page/play_times.ts';
import { speedLabel } from '../tracks/track_choices.ts';
import { hasXRayData } from '../xray/xray_sections.ts';
import { VodActionItem } from './action_tile.tsx';
import { EpisodesRow } from './episodes_row.tsx';
import styles from './film_overlay.module.css';
import type { PlayerSheets } from './player_sheets.tsx';
import { PhoneSeekBar, usePlayhead } from './seek_bar.tsx';
import type { TouchControls } from './touch_controls.ts';

/**
 * The action buttons are the resting panel. The cast opens from them directly, the episodes
 * through "more", and the back button returns from any of the three to the actions in one step.
 */
type VodOverlayPanel = 'actions' | 'more' | 'casting' | 'episodes';

/** The bottom controls of a film or episode: the seek bar, the times, and one panel below them. */
export function PhoneVodOverlay({ controls, sheets }: { controls: TouchControls; sheets: PlayerSheets }) {
  const { t } = useTranslation();
  const { page } = controls;
  const speed = useNotifier(page.engine, ({ state }) => state.speed);
  // Decides between an episode and a film: with a cursor the first button is Next, disabled on the
  // last episode, and "more" offers the episode list. Without one the first button is Restart,
  // which seeks to 0.
  const cursor = useNotifier(page, ({ view }) => view.episodeCursor);
  const cast = useNotifier(page, ({ view }) => view.cast);
  // X-Ray takes the place of the Cast button when it has data. The cast is offered only without
  // it, and only if at least one person is known.
  const hasXRay = useNotifier(page, ({ view }) => hasXRayData(view.xrayData));
  const isXRayOpen = useNotifier(page, ({ view }) => view.isXRayOpen);
  const [panel, setPanel] = useState<VodOverlayPanel>('actions');
  const isShown = useNotifier(controls, ({ view }) => view.isShown);
  // Back closes an open panel first. This applies only while the controls are shown, because the
  // panel state outlives their hiding as long as this component stays mounted, and a hidden panel
  // should not use up a press.
  useBackInterceptor(
    () => {
      setPanel('actions');
      return true;
    },
    isShown && panel !== 'actions',
  );
  // Returns a handler instead of acting at once, so that show('more') can be passed straight to a
  // button. The panel's container is keyed by the panel name, so each switch mounts it afresh.
  const show = (wanted: VodOverlayPanel) => () => {
    selectionHaptic();
    setPanel(wanted);
  };
  return (
    <div className={styles.overlay}>
      <PhoneSeekBar controls={controls} />
      <Times controls={controls} />
      <div key={panel} className={styles.panel}>
        {panel !== 'actions' && (
          <IconButton glyph="back" label={t('playerControls.back')} onPress={show('actions')} />
        )}
        {panel === 'actions' && (
          <div className={styles.actions}>
            {cursor ? (
              <VodActionItem
                glyph="next"
                label={t('playerControls.next')}
                isDisabled={!cursor.nextEpisode}
                onTap={() => void page.parts.episodes.playNext()}
              />
            ) : (
              <VodActionItem
                glyph="restart"
                label={t('playerControls.restart')}
                onTap={() => controls.jumps.to(0)}
              />
            )}
            <VodActionItem
              glyph="audioAndSubtitles"
              label={t('playerControls.audioSub')}
              onTap={sheets.openTracks}
            />
            {hasXRay ? (
              <VodActionItem
                glyph="xRay"
                label={t('playerControls.xray')}
                isActive={isXRayOpen}
                onTap={() => controls.xray.toggleXRay()}
              />
            ) : (
              cast.length > 0 && (
                <VodActionItem glyph="people" label={t('playerControls.casting')} onTap={show('casting')} />
              )
            )}
            <VodActionItem glyph="moreMenu" label={t('playerControls.more')} onTap={show('more')} />
          </div>
        )}
        {panel === 'more' && (
          <div className={styles.actions}>
            {cursor && (
              <VodActionItem glyph="episodes" label={t('playerControls.episodes')} onTap={show('episodes')} />
            )}
            <VodActionItem
              glyph="speed"
              label={speed === 1 ? t('playerControls.speed') : speedLabel(speed)}
              onTap={sheets.openSpeed}
            />
            <VodActionItem glyph="aspectRatio" label={t('playerControls.ratio')} onTap={sheets.openAspect} />
          </div>
        )}
        {panel === 'casting' && <CastRow cast={cast} />}
        {panel === 'episodes' && <EpisodesRow page={page} />}
      </div>
    </div>
  );
}

/** Laid out left to right in all languages, like the seek bar. */
function Times({ controls }: { controls: TouchControls }) {
  const { t } = useTranslation();
  // Whole seconds are enough for the clock text, and rounding down keeps it from showing a second
  // that has not been reached.
  const position = Math.floor(usePlayhead(controls));
  const duration = useNotifier(controls.page.engine, ({ state }) => Math.floor(state.durationSeconds));
  const { seek } = controls.page.parts;
  // Null means that there is no jump to undo. A value is the time named on the button, and 0 is
  // valid, so the checks below compare with null.
  const undoSeconds = useNotifier(seek, ({ view }) => view.undoSeconds);
  // Wall-clock time at which the film would end if it played on from here. With a duration of 5400
  // and a position of 1800, 3600 seconds remain, so at 20:00 it gives 21:00. It is worked out at
  // each render and shown only once the duration is above 0.
  const endsAt = new Date(Date.now() + (duration - position) * 1000);
  return (
    <div className={styles.times} dir="ltr">
      <span>{formatPlaybackTime(position)}</span>
      {undoSeconds !== null && (
        <button type="button" onClick={() => seek.undo()}>
          <AppIcon glyph="undo" size={16} />
          <bdi>{t('playerControls.undoJump', { time: formatShortTime(undoSeconds) })}</bdi>
        </button>
      )}
      <span>
        {formatPlaybackTime(duration)}
        {/* A phone has no room for it beside the button. */}
        {duration > 0 && undoSeconds === null && (
          <>
            {'  ·  '}
            <bdi>{t('playerControls.endsAt', { time: formatClock(endsAt) })}</bdi>
          </>
        )}
      </span>
    </div>
  );
}

/**
 * Upper limit for the row: of 25 people the first 20 are drawn, in the order given.
 */
const MOST_PEOPLE = 20;

/**
 * The entries are keyed by position, so a person listed twice for two parts causes no clash. A
 * missing portrait falls back to an icon, and a missing character leaves just the name.
 */
function CastRow({ cast }: { cast: readonly CreditPerson[] }) {
  return (
    <ul className={styles.cast}>
      {cast.slice(0, MOST_PEOPLE).map(({ name, character, profileUrl }, i) => (
        <li key={i}>
          <NetworkImage
            address={profileUrl}
            width={44}
            height={44}
            className={styles.face}
            fallback={<AppIcon glyph="person" size={22} />}
          />
          <span>
            {name}
            {character && <small>{character}</small>}
          </span>
        </li>
      ))}
    </ul>
  );
}

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { CreditPerson } from '#sources/catalogue/series_detail.ts';
import { formatPlaybackTime, formatShortTime } from '../page/play_times.ts';
import { speedLabel } from '../tracks/track_choices.ts';
import { VodActionItem } from './action_tile.tsx';
import type { ControlsSheets } from './controls_sheets.tsx';
import styles from './film_overlay.module.css';
import { PhoneSeekBar, usePlayhead } from './seek_bar.tsx';
import type { TouchControls } from './touch_controls.ts';

/** The bottom controls of a film or episode: the seek bar, the times and the actions. */
export function PhoneVodOverlay({ controls, sheets }: { controls: TouchControls; sheets: ControlsSheets }) {
  const { t } = useTranslation();
  const speed = useNotifier(controls.page.engine, ({ state }) => state.speed);
  const [isCastShown, setIsCastShown] = useState(false);
  const toggleCast = () => {
    selectionHaptic();
    setIsCastShown(!isCastShown);
  };
  return (
    <div className={styles.overlay}>
      <PhoneSeekBar controls={controls} />
      <Times controls={controls} />
      {isCastShown ? (
        <CastRow cast={controls.page.view.cast} onBack={toggleCast} />
      ) : (
        <div className={styles.actions}>
          <VodActionItem
            glyph="restart"
            label={t('playerControls.restart')}
            onTap={() => controls.jumps.to(0)}
          />
          <VodActionItem
            glyph="audioAndSubtitles"
            label={t('playerControls.audioSub')}
            onTap={sheets.openTracks}
          />
          <VodActionItem
            glyph="speed"
            label={speed === 1 ? t('playerControls.speed') : speedLabel(speed)}
            onTap={sheets.openSpeed}
          />
          <VodActionItem glyph="people" label={t('playerControls.casting')} onTap={toggleCast} />
        </div>
      )}
    </div>
  );
}

/** Laid out left to right in all languages, like the seek bar. */
function Times({ controls }: { controls: TouchControls }) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const position = Math.floor(usePlayhead(controls));
  const duration = useNotifier(controls.page.engine, ({ state }) => Math.floor(state.durationSeconds));
  const undoSeconds = useNotifier(controls.jumps, ({ view }) => view.undoSeconds);
  const endsAt = new Date(Date.now() + (duration - position) * 1000);
  return (
    <div className={styles.times} dir="ltr">
      <span>{formatPlaybackTime(position)}</span>
      {undoSeconds !== null && (
        <button type="button" onClick={() => controls.jumps.undo()}>
          <AppIcon glyph="undo" size={16} />
          <bdi>{t('playerControls.undoJump', { time: formatShortTime(undoSeconds) })}</bdi>
        </button>
      )}
      <span>
        {formatPlaybackTime(duration)}
        {duration > 0 && (
          <>
            {'  ·  '}
            <bdi>{t('playerControls.endsAt', { time: formatDateLocalized('jm', endsAt) })}</bdi>
          </>
        )}
      </span>
    </div>
  );
}

const MOST_PEOPLE = 20;

function CastRow({ cast, onBack }: { cast: readonly CreditPerson[]; onBack: () => void }) {
  const { t } = useTranslation();
  return (
    <div className={styles.cast}>
      <IconButton glyph="back" label={t('playerControls.back')} onPress={onBack} />
      {cast.length === 0 ? (
        <p>{t('playerControls.noCastAvailable')}</p>
      ) : (
        <ul>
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
      )}
    </div>
  );
}

import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import styles from './plain_controls.module.css';
import type { PlayerScreenState } from './player_screen_state.ts';
import { SmallWindowButton } from './small_window_button.tsx';

/** Play, pause and close, for layouts that have no controls of their own yet. */
export function PlainControls({ page }: { page: PlayerScreenState }) {
  const { t } = useTranslation();
  const isPlaying = useNotifier(page.engine, ({ state }) => state.isPlaying);
  const isBuffering = useNotifier(page.engine, ({ state }) => state.isBuffering);
  const { title, errorMessage } = useNotifier(page, ({ view }) => view);
  return (
    <div className={styles.controls}>
      <header>
        <IconButton
          glyph="close"
          label={t('playerControls.close')}
          filled
          onPress={() => page.exitPlayer()}
        />
        <h1>{title}</h1>
        <SmallWindowButton page={page} />
      </header>
      {errorMessage ? (
        <p role="alert">{errorMessage}</p>
      ) : isBuffering ? (
        <Spinner size={48} stroke={3} />
      ) : (
        <IconButton
          glyph={isPlaying ? 'pause' : 'play'}
          label={t(isPlaying ? 'playerControls.pause' : 'playerControls.play')}
          filled
          autofocus
          onPress={() => page.engine.togglePlay()}
        />
      )}
    </div>
  );
}

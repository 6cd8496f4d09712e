import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useLive } from '../live_services.ts';
import styles from './opening_cover.module.css';

/**
 * Covers the list while a channel opens, until Back. It appears after a delay, so
 * fast openings never show it.
 */
export function OpeningCover() {
  const { t } = useTranslation();
  const { liveTuner, nativePlayer } = useLive();
  const isOpening = useNotifier(liveTuner, (tuner) => tuner.opening !== null && !tuner.isChoosing);
  useBackInterceptor(() => {
    nativePlayer.cancelOpening();
    return true;
  }, isOpening);
  if (!isOpening) return null;
  return (
    <div className={styles.opening} role="status">
      <Spinner size={40} />
      {t('playerControls.loadingStream')}
    </div>
  );
}

import { Spinner } from '../motion/spinner.tsx';
import { useBackInterceptor } from '../navigation/route_context.ts';
import { isGone, type ScreenContext } from '../screen_context.ts';
import type { Glyph } from '../theme/app_icon.tsx';
import styles from './dialog_cards.module.css';
import { blockingCardRoute } from './dialog_frame.tsx';
import { IconBadge } from './icon_badge.tsx';

export interface Progress {
  colour: string;
  icon: Glyph;
  text: string;
}

/**
 * Shown while something runs that must not be interrupted; `closeProgressDialog` ends it, the viewer cannot.
 */
export function showBlockingProgress(screen: ScreenContext, progress: Progress) {
  if (!isGone(screen)) void screen.navigator.push(<BlockingStatusDialog {...progress} />, blockingCardRoute);
}

/** Works even if another dialog is above it, and leaves that one open. */
export function closeProgressDialog({ navigator }: ScreenContext) {
  const progress = navigator.routes.findLast(({ style }) => style === blockingCardRoute);
  if (progress) navigator.close(progress);
}

export function BlockingStatusDialog(progress: Progress) {
  useBackInterceptor(() => true);
  return (
    <div className={styles.centre}>
      <ProgressDialogCard {...progress} />
    </div>
  );
}

export const ProgressDialogCard = ({ colour, icon, text }: Progress) => (
  <section className={styles.card} style={{ '--dialog-colour': colour }} role="status">
    <IconBadge glyph={icon} />
    <Spinner size={40} stroke={3} colour={colour} />
    <p className={styles.progressText}>{text}</p>
  </section>
);

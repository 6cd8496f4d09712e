/*
 * Draws the current toast and snack bar above everything else. The two stores decide what is shown
 * and for how long; this layer subscribes to them and animates the changes, using the message id
 * as the key so that a new message gets a new card. Buttons and swipes go back to the stores, and
 * the card leaves once the store has dropped its message.
 */
import { AnimatePresence, motion } from 'motion/react';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { useKit } from '../kit_services.ts';
import { useLayoutMetrics } from '../layout/layout_metrics.ts';
import { AppIcon, type Glyph } from '../theme/app_icon.tsx';
import { AppTheme } from '../theme/app_theme.ts';
import { useNotifier } from '../use_notifier.ts';
import { MessageButtons } from './message_buttons.tsx';
import type { SnackBar } from './snack_bars.ts';
import styles from './toast_host.module.css';
import type { Toast, ToastKind } from './toasts.ts';

/**
 * Typed as a full record, so a new toast kind does not compile until it has a look here.
 */
const LOOKS: Record<ToastKind, [glyph: Glyph, colour: string]> = {
  success: ['checkCircle', AppTheme.goodColour],
  error: ['error', AppTheme.errorColour],
  warning: ['warning', AppTheme.warningColour],
  info: ['information', AppTheme.lightAccentColour],
};
/**
 * Pixels of sideways drag, in either direction, beyond which a snack bar is dismissed: -91 hides
 * it, while 90 lets it snap back.
 */
const FAR_ENOUGH = 90;
const spring = { type: 'spring', duration: 0.4, bounce: 0.15 } as const;

/** The layer above all pages and dialogs. `children` render in it too. */
export function ToastHost({ children }: { children?: ReactNode }) {
  const { toasts, snackBars } = useKit();
  const toast = useNotifier(toasts, (t) => t.shown);
  // `mode="wait"` below lets the old bar fade out before the next enters. The store has already
  // started the next bar's time by then, so the 0.15-second fade comes out of it. Toasts have no
  // such mode, so an old and a new one overlap briefly.
  const snackBar = useNotifier(snackBars, (s) => s.shown);
  return (
    <div className={styles.host}>
      <AnimatePresence>{toast && <ToastCard key={toast.id} toast={toast} />}</AnimatePresence>
      <AnimatePresence mode="wait">
        {snackBar && <SnackBarCard key={snackBar.id} snackBar={snackBar} />}
      </AnimatePresence>
      {children}
    </div>
  );
}

/**
 * An error has the role `alert`, which screen readers announce at once; the other kinds are
 * `status` and wait for a pause.
 */
function ToastCard({ toast }: { toast: Toast }) {
  const { toasts } = useKit();
  const { text, kind, action } = toast;
  const [glyph, colour] = LOOKS[kind];
  return (
    <motion.div
      className={`${styles.card} ${styles.toast}`}
      role={kind === 'error' ? 'alert' : 'status'}
      initial={{ opacity: 0, y: -24, scale: 0.96 }}
      animate={{ opacity: 1, y: 0, scale: 1, transition: spring }}
      exit={{ opacity: 0, y: -16, transition: { duration: 0.18 } }}
    >
      <AppIcon glyph={glyph} size={22} colour={colour} />
      <p>{text}</p>
      {action && (
        <MessageButtons
          label={action.label}
          onPress={() => {
            // Closed first, so the toast is gone even if the action throws.
            toasts.close(toast);
            action.onPress();
          }}
          onClose={() => toasts.close(toast)}
        />
      )}
    </motion.div>
  );
}

function SnackBarCard({ snackBar }: { snackBar: SnackBar }) {
  const { snackBars } = useKit();
  const { t } = useTranslation();
  const { bottomBarClearance } = useLayoutMetrics();
  const { text, icon, action, background } = snackBar;
  // A card stays mounted while it fades out, when the store may already show the next message.
  // Without the check, a swipe that ends just after this bar's time ran out would remove that next
  // message unseen. Comparing objects works because the queue hands out the same one until it is
  // removed.
  const hide = () => {
    if (snackBars.shown === snackBar) snackBars.hideCurrent();
  };
  return (
    <motion.div
      className={`${styles.card} ${styles.snackBar}`}
      style={{ bottom: bottomBarClearance, background }}
      role="status"
      initial={{ opacity: 0, y: 24 }}
      animate={{ opacity: 1, y: 0, transition: spring }}
      exit={{ opacity: 0, transition: { duration: 0.15 } }}
      drag="x"
      dragSnapToOrigin
      onDragEnd={(_, { offset }) => Math.abs(offset.x) > FAR_ENOUGH && hide()}
    >
      {icon && <AppIcon glyph={icon} size={20} colour="var(--veil-70)" />}
      <p>{text}</p>
      {action && (
        <MessageButtons
          label={action.label || t('playerControls.cancel')}
          onPress={() => {
            // Hidden before the action runs, so a message shown by the action joins a queue that
            // no longer holds this one.
            hide();
            action.onPress();
          }}
          onClose={hide}
          hasCloseButton
        />
      )}
    </motion.div>
  );
}

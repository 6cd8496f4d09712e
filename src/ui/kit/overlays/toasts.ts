/*
 * Keeps the single toast on display and the timer that ends it, and tells listeners about each
 * change. Pages go through the helper functions at the end, which drop the message if their screen
 * is gone; the toast layer reads `shown` and closes a toast when its button is used. Nothing
 * queues: a new toast discards the old one together with its timer.
 */
import { ChangeNotifier } from '#core/change_notifier.ts';
import { heavyHaptic, lightHaptic, mediumHaptic } from '../motion/haptics.ts';
import { isGone, type ScreenContext } from '../screen_context.ts';

export type ToastKind = 'success' | 'error' | 'warning' | 'info';
export interface MessageAction {
  label: string;
  onPress: () => void;
}
export interface Toast {
  readonly id: number;
  readonly text: string;
  readonly kind: ToastKind;
  readonly action: MessageAction | undefined;
}
export interface ToastOptions {
  kind?: ToastKind;
  durationMs?: number;
  /** A button that closes the toast. */
  action?: MessageAction;
}

/**
 * The strength of the vibration grows with the severity of the message.
 */
const HAPTICS = { success: lightHaptic, info: lightHaptic, warning: mediumHaptic, error: heavyHaptic };

/** The short message that lies over every page. A new one takes the place of the old one. */
export class Toasts extends ChangeNotifier {
  #shown: Toast | null = null;
  /**
   * Counts up and is not reset, so an id is never reused within one store and can serve as a key.
   */
  #nextId = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  get shown() {
    return this.#shown;
  }

  show(text: string, { kind = 'info', durationMs = 3000, action }: ToastOptions = {}) {
    const toast = { id: this.#nextId++, text, kind, action };
    this.#change(toast);
    // Has to follow `#change`, which clears whatever timer is set and would cancel this one too.
    this.#timer = setTimeout(() => this.close(toast), durationMs);
    HAPTICS[kind]();
  }

  close(toast: Pick<Toast, 'id'>) {
    // A late call for a toast that has been replaced does nothing: closing id 4 while id 5 is
    // shown leaves 5 alone.
    if (this.#shown?.id === toast.id) this.#change(null);
  }

  override dispose() {
    // Otherwise the timeout could still notify after disposal.
    clearTimeout(this.#timer);
    super.dispose();
  }

  #change(toast: Toast | null) {
    clearTimeout(this.#timer);
    this.#shown = toast;
    this.notifyListeners();
  }
}

export function showToast(screen: ScreenContext, text: string, options?: ToastOptions) {
  if (!isGone(screen)) screen.toasts.show(text, options);
}

export const showSuccessToast = (screen: ScreenContext, text: string) =>
  showToast(screen, text, { kind: 'success' });
export const showInfoToast = (screen: ScreenContext, text: string) => showToast(screen, text);
export const showWarningToast = (screen: ScreenContext, text: string) =>
  showToast(screen, text, { kind: 'warning' });
/**
 * Errors stay a second longer than the default 3000 ms.
 */
export const showErrorToast = (screen: ScreenContext, text: string) =>
  showToast(screen, text, { kind: 'error', durationMs: 4000 });

import { ChangeNotifier } from '#core/change_notifier.ts';
import { lightHaptic } from '../motion/haptics.ts';
import { isGone, type ScreenContext } from '../screen_context.ts';
import type { Glyph } from '../theme/app_icon.tsx';
import type { MessageAction } from './toasts.ts';

export interface SnackBarOptions {
  durationMs: number;
  background?: string;
  icon?: Glyph;
  action?: MessageAction;
}
export interface SnackBar extends SnackBarOptions {
  readonly id: number;
  readonly text: string;
}

/** Messages at the lower edge, one after the other. One with a button makes room for the next at once. */
export class SnackBars extends ChangeNotifier {
  #queue: readonly SnackBar[] = [];
  #nextId = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  get shown() {
    return this.#queue[0] ?? null;
  }

  show(text: string, options: SnackBarOptions) {
    if (this.shown?.action) this.hideCurrent();
    this.#queue = [...this.#queue, { ...options, text, id: this.#nextId++ }];
    if (this.#queue.length === 1) this.#begin();
  }

  hideCurrent() {
    clearTimeout(this.#timer);
    this.#queue = this.#queue.slice(1);
    this.#begin();
  }

  /** Called at sign-out: what a message offers to undo belongs to the former user. */
  clear() {
    this.#queue = [];
    this.hideCurrent();
  }

  override dispose() {
    clearTimeout(this.#timer);
    super.dispose();
  }

  #begin() {
    const { shown } = this;
    if (shown) this.#timer = setTimeout(() => this.hideCurrent(), shown.durationMs);
    this.notifyListeners();
  }
}

export function showSnackBar(screen: ScreenContext, text: string, options: SnackBarOptions) {
  if (!isGone(screen)) screen.snackBars.show(text, options);
}

/** Offers to undo a removal. The default button label is "Cancel". */
export function showUndoSnackBar(
  screen: ScreenContext,
  text: string,
  { label = '', onPress }: { label?: string; onPress: () => void },
) {
  if (isGone(screen)) return;
  screen.snackBars.hideCurrent();
  const undo = () => {
    lightHaptic();
    onPress();
  };
  screen.snackBars.show(text, { durationMs: 5000, icon: 'delete', action: { label, onPress: undo } });
}

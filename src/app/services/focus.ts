import { TvBackHandlers } from '../../ui/kit/focus/back_handlers.ts';
import type { FocusServices } from '../../ui/kit/focus/focus_services.ts';
import { PressGuard } from '../../ui/kit/focus/press_guard.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends FocusServices {}
}

export default {
  backHandlers: () => new TvBackHandlers(),
  pressGuard: () => new PressGuard(),
} satisfies Builders<FocusServices>;

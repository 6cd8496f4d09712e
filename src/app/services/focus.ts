import { TvBackHandlers } from '#kit/focus/back_handlers.ts';
import type { FocusServices } from '#kit/focus/focus_services.ts';
import { PressGuard } from '#kit/focus/press_guard.ts';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends FocusServices {}
}

export default {
  backHandlers: () => new TvBackHandlers(),
  pressGuard: () => new PressGuard(),
} satisfies Builders<FocusServices>;

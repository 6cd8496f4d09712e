import { servicesHook } from '../services_context.ts';
import type { TvBackHandlers } from './back_handlers.ts';
import type { PressGuard } from './press_guard.ts';

/** What the remote shares on all pages. */
export interface FocusServices {
  readonly backHandlers: TvBackHandlers;
  readonly pressGuard: PressGuard;
}
export const useFocusServices = servicesHook<FocusServices>();

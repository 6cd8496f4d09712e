/*
 * Types the Back handlers and press guard that pages share, and creates the hook through which
 * components get them.
 */
import { servicesHook } from '../services_context.ts';
import type { TvBackHandlers } from './back_handlers.ts';
import type { PressGuard } from './press_guard.ts';

/** Remote-control state shared by all pages. */
export interface FocusServices {
  readonly backHandlers: TvBackHandlers;
  readonly pressGuard: PressGuard;
}
export const useFocusServices = servicesHook<FocusServices>();

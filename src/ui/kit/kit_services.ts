/*
 * Declares which services the kit's components may use and creates `useKit`, the typed hook
 * through which they read them, as in `useKit().device`.
 */
import type { DeviceRecord } from '#core/device_facts.ts';
import type { Offers } from '#core/services/offers.ts';
import type { Platform } from '#platform/platform.ts';
import type { AppNavigator } from './navigation/navigator.ts';
import type { SnackBars } from './overlays/snack_bars.ts';
import type { Toasts } from './overlays/toasts.ts';
import { servicesHook } from './services_context.ts';

/** The services that the kit's components need. */
export interface KitServices {
  readonly device: DeviceRecord;
  readonly platform: Platform;
  /**
   * Either entry can be null, so check it before use.
   */
  readonly environment: Readonly<Record<'communityUrl' | 'storeUrl', string | null>>;
  readonly offers: Offers;
  readonly navigator: AppNavigator;
  readonly toasts: Toasts;
  readonly snackBars: SnackBars;
}
export const useKit = servicesHook<KitServices>();

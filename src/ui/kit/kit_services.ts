import type { DeviceRecord } from '../../core/device_facts.ts';
import type { Platform } from '../../platform/platform.ts';
import type { AppNavigator } from './navigation/navigator.ts';
import { servicesHook } from './services_context.ts';

/** What the components of the kit read of the application. */
export interface KitServices {
  readonly device: DeviceRecord;
  readonly platform: Platform;
  readonly navigator: AppNavigator;
}
export const useKit = servicesHook<KitServices>();

import type { PlayerServices } from '#features/player';
import { servicesHook } from '#kit/services_context.ts';
import type { DeviceEpg } from './device_guide/device_epg.ts';
import type { LiveView } from './stores/live_view.ts';

export interface LiveServices {
  readonly liveView: LiveView;
  readonly deviceEpg: DeviceEpg;
}
export const useLive = servicesHook<LiveServices & PlayerServices>();

import { servicesHook } from '../../ui/kit/services_context.ts';
import type { PlayerServices } from '../player/index.ts';
import type { LiveView } from './providers/live_view.ts';

export interface LiveServices {
  readonly liveView: LiveView;
}
export const useLive = servicesHook<LiveServices & PlayerServices>();

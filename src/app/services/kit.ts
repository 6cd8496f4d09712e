import type { KitServices } from '#kit/kit_services.ts';
import { AppNavigator } from '#kit/navigation/navigator.ts';
import { SnackBars } from '#kit/overlays/snack_bars.ts';
import { Toasts } from '#kit/overlays/toasts.ts';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

type BuiltForKit = Omit<KitServices, 'device' | 'platform' | 'environment' | 'offers'>;
declare module '../services.ts' {
  interface Services extends BuiltForKit {}
}

export default {
  navigator: () => new AppNavigator(),
  toasts: () => new Toasts(),
  snackBars: () => new SnackBars(),
} satisfies Builders<BuiltForKit>;

export const lifeCycle: LifeCycle = {
  resetForAccount: ({ snackBars }) => snackBars.clear(),
};

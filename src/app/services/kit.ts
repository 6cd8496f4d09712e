import type { KitServices } from '../../ui/kit/kit_services.ts';
import { AppNavigator } from '../../ui/kit/navigation/navigator.ts';
import type { Builders } from '../services.ts';

type BuiltForKit = Omit<KitServices, 'device' | 'platform'>;
declare module '../services.ts' {
  interface Services extends BuiltForKit {}
}

export default {
  navigator: () => new AppNavigator(),
} satisfies Builders<BuiltForKit>;

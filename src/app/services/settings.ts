import type { SettingsServices } from '#features/settings';
import type { Builders } from '../services.ts';

declare module '../services.ts' {
  interface Services extends SettingsServices {}
}

export default {
  tvSettingsMemory: () => ({ categoryKind: 'live' }),
} satisfies Builders<SettingsServices>;

import type { Builders } from '../services.ts';
import { AppUpdateChecker } from '../update/app_update_checker.ts';

interface UpdateServices {
  readonly appUpdates: AppUpdateChecker;
}
declare module '../services.ts' {
  interface Services extends UpdateServices {}
}

export default {
  appUpdates: ({ http, platform, device }) => new AppUpdateChecker({ http, platform, device }),
} satisfies Builders<UpdateServices>;

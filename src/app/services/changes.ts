import { RealtimeTables } from '#core/net/realtime_tables.ts';
import { Changes } from '../changes.ts';
import type { LifeCycle } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

interface ChangeServices {
  readonly realtime: RealtimeTables;
  readonly changes: Changes;
}
declare module '../services.ts' {
  interface Services extends ChangeServices {}
}

export default {
  realtime: ({ platform, session, environment }) =>
    new RealtimeTables({ http: platform.http, session, environment }),
  changes: (services) => new Changes(services),
} satisfies Builders<ChangeServices>;

export const lifeCycle: LifeCycle = {
  loadAtStart: [{ step: 'finalize', load: ({ changes }) => changes.subscribe() }],
  refreshOnReturn: ({ changes }) => changes.subscribe(),
  resetForAccount: ({ changes }) => changes.stop(),
};

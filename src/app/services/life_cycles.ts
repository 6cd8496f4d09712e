import { type LifeCycle, LifeCycles } from '../life_cycle.ts';
import type { Builders } from '../services.ts';

interface LifeCycleServices {
  readonly lifeCycles: LifeCycles;
}
declare module '../services.ts' {
  interface Services extends LifeCycleServices {}
}

const files = import.meta.glob<{ lifeCycle?: LifeCycle }>('./*.ts', { eager: true });

export default {
  lifeCycles: (services) =>
    new LifeCycles(
      services,
      Object.values(files).flatMap(({ lifeCycle }) => lifeCycle ?? []),
    ),
} satisfies Builders<LifeCycleServices>;

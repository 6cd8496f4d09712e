import type { i18n } from 'i18next';
import { type DeviceRecord, readDeviceRecord } from '#core/device_facts.ts';
import type { ListUnderWay } from '#core/storage/stored_items.ts';
import { servicesHook } from '#kit/services_context.ts';
import type { Platform } from '#platform/platform.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { createEnvConfig, type EnvConfig } from './env_config.ts';
import { mergeUnique } from './merge_unique.ts';
import { createTexts } from './texts.ts';

/** Everything that is built once for an application. The files in `services/` add theirs: see README.md. */
export interface Services {
  readonly platform: Platform;
  readonly environment: EnvConfig;
  readonly device: DeviceRecord;
  readonly texts: i18n;
  /** The channel list that `main.ts` began to read before the application was loaded. */
  readonly earlyChannels: ListUnderWay<LiveChannel> | null;
}

/** Returns all services, for the shells and the root. Feature screens use their feature's own hook. */
export const useServices = servicesHook<Services>();

// Every `servicesHook<…>()` is checked against this at compile time.
declare module '#kit/services_context.ts' {
  interface BuiltServices extends Services {}
}

/** One builder per service of `Part`. The services that a builder reads are built first. */
export type Builders<Part> = {
  readonly [Name in keyof Part]: (services: Services) => Part[Name];
};

const files = import.meta.glob<Builders<Record<string, unknown>>>('./services/*.ts', {
  eager: true,
  import: 'default',
});

export async function createServices(platform: Platform, earlyChannels: Services['earlyChannels'] = null) {
  const [launch, device, texts] = await Promise.all([
    platform.device.launch(),
    readDeviceRecord(platform, { width: innerWidth, height: innerHeight }),
    createTexts(),
  ]);
  return buildOnDemand<Services>(
    { platform, environment: createEnvConfig(launch), device, texts, earlyChannels },
    mergeUnique('the service', files),
  );
}

/** Builds each service when it is first read. `dispose` disposes of them in reverse order. */
export function buildOnDemand<All extends object>(
  given: Partial<All>,
  builders: Record<string, (services: All) => unknown>,
) {
  const services = { ...given } as All;
  const built = new Map<string, unknown>();
  const inWork = new Set<string>();
  for (const [name, build] of Object.entries(builders))
    Object.defineProperty(services, name, {
      get() {
        if (built.has(name)) return built.get(name);
        if (inWork.has(name)) throw new Error(`These need each other: ${[...inWork, name].join(' → ')}`);
        inWork.add(name);
        try {
          const service = build(services);
          built.set(name, service);
          return service;
        } finally {
          inWork.delete(name);
        }
      },
    });
  return {
    services,
    dispose() {
      for (const service of [...built.values()].reverse())
        if (service && typeof service === 'object' && 'dispose' in service) (service.dispose as () => void)();
    },
  };
}

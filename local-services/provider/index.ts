import { Hono } from 'hono';
import { MINUTE_MS } from '../durations.ts';
import { listen } from '../listen.ts';
import { isLocalHost } from '../local_host.ts';
import { Weather } from '../weather.ts';
import { Catalogue } from './catalogue/catalogue.ts';
import type { ListedNames } from './catalogue/listed_names.ts';
import { ProviderClock } from './clock.ts';
import { m3uRoutes } from './m3u_routes.ts';
import { Studio } from './media/studio.ts';
import { Media, mediaRoutes } from './media_routes.ts';
import { Portal } from './portal_routes.ts';
import { NO_TROUBLES, type ProviderParts, type Troubles } from './provider_parts.ts';
import { VIEWERS, Viewers } from './viewers.ts';
import { xmltvRoutes } from './xmltv_routes.ts';
import { xtreamRoutes } from './xtream_routes.ts';

export interface ProviderOptions {
  port?: number | undefined;
  weather?: Weather;
  /** Returns the origin of the picture service. It is a function because that service may start later. */
  pictures?: () => string;
  /**
   * The approximate number of streams, up to 450,000. By default it has many
   * channels and few films and series.
   */
  entries?: number | undefined;
  /** Lists these films and channels instead of invented ones. */
  names?: ListedNames;
  /** Its channels come first: "en". French by default. */
  language?: string | undefined;
  zone?: string;
  /** Speeds channels up by this factor. */
  pace?: number;
  troubles?: Partial<Troubles>;
}

const GROWS_AFTER_MS = 10 * MINUTE_MS;

/** An IPTV provider as untidy as real ones, with one catalogue behind all its interfaces. */
export async function startProvider(options: ProviderOptions = {}) {
  const troubles: Troubles = { ...NO_TROUBLES, ...options.troubles };
  const { names } = options;
  const parts: ProviderParts = {
    catalogue: new Catalogue(
      options.entries ?? 6000,
      troubles.hasNoTitles ? 0 : (options.entries ?? 1500),
      troubles.hasNoTitles && names ? { ...names, films: [] } : names,
      options.language,
    ),
    viewers: new Viewers(troubles),
    clock: new ProviderClock(options.zone ?? 'Europe/Paris'),
    studio: new Studio(),
    pictures: options.pictures ?? (() => ''),
    troubles,
  };
  const mediaOptions = { ...parts, pace: options.pace ?? 1 };
  const media = new Media(mediaOptions);
  const portal = new Portal(parts, media);
  const weather = options.weather ?? new Weather();
  const app = new Hono()
    .use(isLocalHost)
    .use(weather.over)
    .use(async (context, next) => {
      const agent = context.req.header('User-Agent') ?? '';
      if (troubles.refusedAgents.some((part) => agent.includes(part))) return context.text('Forbidden', 403);
      await next();
    })
    .route('/', xtreamRoutes(parts))
    .route('/', m3uRoutes(parts))
    .route('/', xmltvRoutes(parts))
    .route('/', portal.routes())
    .route('/', mediaRoutes(mediaOptions, media));
  const server = await listen(app, options.port);
  const growth = setTimeout(() => parts.catalogue.addCategory(), GROWS_AFTER_MS).unref();
  const demo = VIEWERS[0]!;
  return {
    address: server.address,
    port: server.port,
    settings: {
      KORVELLO_DEMO_ADDRESS: server.address,
      KORVELLO_DEMO_USER: demo.username,
      KORVELLO_DEMO_PASSWORD: demo.password,
    },
    /** For viewers without a provider of their own. */
    demoChannels: () =>
      demoChannels(parts.catalogue, `${server.address}/live/${demo.username}/${demo.password}`),
    weather,
    troubles,
    viewers: parts.viewers,
    catalogue: parts.catalogue,
    portal,
    clock: parts.clock,
    close() {
      clearTimeout(growth);
      return server.close();
    },
  };
}

function demoChannels(catalogue: Catalogue, folder: string) {
  const found: { id: string; name: string; category: string; url: string }[] = [];
  for (const stream of catalogue.live()) {
    const { channel, quality } = stream;
    const isNewTheme = found.every(({ category }) => category !== channel?.theme);
    if (!channel || quality !== 'HD' || !isNewTheme) continue;
    const id = catalogue.liveId(stream);
    found.push({ id: String(id), name: channel.name, category: channel.theme, url: `${folder}/${id}.ts` });
  }
  return found;
}

export type Provider = Awaited<ReturnType<typeof startProvider>>;

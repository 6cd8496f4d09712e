import { Hono } from 'hono';
import { cors } from 'hono/cors';
import { ProviderLines } from '#host/requests/provider_line.ts';
import { SharedLists } from '#host/requests/shared_lists.ts';
import { Accounts, type AccountsOptions } from './accounts/accounts.ts';
import { accountRoutes, mailRoutes } from './accounts/routes.ts';
import { randomWord } from './accounts/tokens.ts';
import { type HasFilmData, Matchings } from './backend/explorer/matching.ts';
import { FilmDatabase, type TmdbAddress } from './backend/film_data/film_database.ts';
import { FilmKey } from './backend/film_data/film_key.ts';
import type { ClosingStore } from './backend/guide/guide_store.ts';
import { ListGuides } from './backend/guide/list_guides.ts';
import { backendRoutes } from './backend/index.ts';
import { keepReadingIn } from './backend/list_readings.ts';
import { PlaylistChecks } from './backend/monitoring/playlist_checks.ts';
import { sendMatchAlerts } from './backend/notifications/match_alerts.ts';
import { Notifier } from './backend/notifications/notifier.ts';
import { PUSH_PATH, PushRelay } from './backend/notifications/push_relay.ts';
import { TelevisionCodes } from './backend/television.ts';
import { listen } from './listen.ts';
import { isLocalHost } from './local_host.ts';
import { type ProviderOptions, startProvider } from './provider/index.ts';
import { Realtime } from './realtime/realtime.ts';
import { Records } from './records.ts';
import { reportBug } from './report_bug.ts';
import type { Store } from './store.ts';
import { testControls } from './test_controls.ts';
import { pictureRoutes } from './titles/pictures.ts';
import { titleRoutes } from './titles/routes.ts';
import { trailerRoutes } from './titles/trailer_page.ts';
import { Weather } from './weather.ts';

export interface ServicesOptions {
  store: Store;
  /** For programmes, which can be fetched again. Without it they are kept in memory. */
  openGuideStore?: () => Promise<ClosingStore>;
  /** Who reads from which provider, so that probes take no connection from a player or a download. */
  lines?: ProviderLines;
  /** Where the page gets its M3U lists, too. */
  lists?: SharedLists;
  accounts?: Partial<AccountsOptions>;
  /** Hands a link like "com.korvello.app://…" to the running application. */
  openLink?: (link: string) => void;
  /** Exposes the test controls at "/weather". For browser tests only. */
  opensWeather?: boolean;
  /**
   * How often each playlist is checked while the application is used. Without it they
   * are checked only on request.
   */
  playlistCheckIntervalMs?: number | undefined;
  /** How often the alerts of followed matches are sent. Without it only `checkMatches` sends them. */
  matchAlertIntervalMs?: number | undefined;
  /** Keeps drawn pictures for later starts, so that a run of browser tests draws each only once. */
  pictureFolder?: string | undefined;
  /** Where the backend gets film data. By default it uses the invented titles. */
  tmdb?: TmdbAddress | undefined;
  /** Set by tests whose own provider lists invented titles, which otherwise only the demo does. */
  hasFilmData?: HasFilmData;
  provider?: Omit<ProviderOptions, 'port' | 'weather' | 'pictures'>;
}

/** Starts all embedded services, so that the application works without internet access. */
export async function startServices(options: ServicesOptions) {
  const records = new Records(options.store);
  const weather = new Weather();
  const accounts = await Accounts.open(records, options.accounts);
  const key = await records.putOnce<string>('public-key', `sb_publishable_${randomWord()}`);
  const mailSecret = await accounts.mails.secret();
  const realtime = new Realtime(accounts);
  const pushRelay = new PushRelay();
  const notifier = new Notifier(realtime, pushRelay);
  const televisions = new TelevisionCodes({ accounts });
  const { lists = new SharedLists() } = options;
  const playlistChecks = new PlaylistChecks(records, lists);
  const listGuides = new ListGuides(options.openGuideStore, lists);
  if (options.playlistCheckIntervalMs) playlistChecks.start(options.playlistCheckIntervalMs);
  let address = '';
  const provider = await startProvider({
    ...options.provider,
    port: records.get<number>('port/provider'),
    weather,
    pictures: () => address,
  });

  const checkMatches = (now?: number) =>
    sendMatchAlerts(
      { records, notifier, demoAddress: provider.address, demoStreamId: provider.catalogue.channelId },
      now,
    );
  const matchTimer = options.matchAlertIntervalMs
    ? setInterval(() => checkMatches().catch(reportBug), options.matchAlertIntervalMs).unref()
    : undefined;

  const filmDatabase = new FilmDatabase(() => options.tmdb ?? { url: address, imagesUrl: address, key });
  const filmKey = new FilmKey(options.tmdb && filmDatabase);
  const describes: HasFilmData =
    options.hasFilmData ??
    ((playlist) => (playlist?.url.startsWith(provider.address) ?? false) === !options.tmdb);
  const hasFilmData: HasFilmData = (playlist) => !filmKey.isRefused && describes(playlist);
  const backend = backendRoutes({
    notifier,
    records,
    playlistChecks,
    listGuides,
    lines: options.lines ?? new ProviderLines(),
    lists,
    accounts,
    realtime,
    televisions,
    filmDatabase,
    filmKey,
    matchings: new Matchings(lists, keepReadingIn(records)),
    hasFilmData,
    demoAddress: provider.address,
    demoChannels: provider.demoChannels,
    demoStreamId: provider.catalogue.channelId,
  });
  const app = new Hono()
    .use(isLocalHost)
    .use(weather.over)
    .route('/auth/v1', accountRoutes({ records, accounts, key, openLink: options.openLink }))
    .use('/rest/*', cors())
    // Devices report unreachable services here. The embedded services discard the reports.
    .post('/rest/v1/client_reachability_events', (context) => context.body(null, 201))
    .route('/mails', mailRoutes(accounts, mailSecret))
    .route('/api', backend)
    .route('/type', televisions.pages())
    .route(
      '/3',
      titleRoutes(key, () => `${address}/embed/demo_000001`),
    )
    .route('/embed', trailerRoutes(`${provider.address}/clips/hd.mp4`))
    .route('/', pictureRoutes(options.pictureFolder))
    // Players time this request to estimate the network's speed.
    .get('/generate_204', (context) => context.body(null, 204));
  if (options.opensWeather) app.route('/weather', testControls({ weather, accounts, provider }));

  const server = await listen(app, records.get<number>('port/backend'));
  address = server.address;
  realtime.attach(server.server, key, weather, new Map([[PUSH_PATH, pushRelay.accept.bind(pushRelay)]]));
  // The first ports stay for good, even if one is taken for a while, because stored playlists contain them.
  await records.putOnce('port/backend', server.port);
  await records.putOnce('port/provider', provider.port);
  const mailsAddress = `${address}/mails/${mailSecret}`;
  return {
    settings: {
      KORVELLO_API_URL: address,
      KORVELLO_ACCOUNTS_URL: address,
      KORVELLO_ACCOUNTS_KEY: key,
      KORVELLO_ACCOUNTS_MAILS_URL: mailsAddress,
      KORVELLO_TMDB_URL: address,
      KORVELLO_TMDB_IMAGES_URL: address,
      KORVELLO_TMDB_KEY: key,
      KORVELLO_SPORTS_IMAGES_URL: address,
      KORVELLO_REFERENCE_HOST: 'localhost',
      KORVELLO_TRAILER_EMBED_URL: `${address}/embed`,
      KORVELLO_PROBE_URL: `${address}/generate_204`,
      ...provider.settings,
    },
    /** Page with the mails that the accounts send. */
    mailsAddress,
    weather,
    backend,
    accounts,
    realtime,
    provider,
    playlistChecks,
    filmKey,
    checkMatches,
    async close() {
      clearInterval(matchTimer);
      pushRelay.close();
      playlistChecks.close();
      realtime.close();
      await Promise.all([listGuides.close(), server.close(), provider.close()]);
      await records.close();
    },
  };
}

export type Services = Awaited<ReturnType<typeof startServices>>;

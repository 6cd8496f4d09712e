import { Hono } from 'hono';
import { Accounts } from './accounts/accounts.ts';
import { accountRoutes, mailRoutes } from './accounts/routes.ts';
import { randomWord } from './accounts/tokens.ts';
import { backendRoutes } from './backend/index.ts';
import { listen } from './listen.ts';
import { isLocalHost } from './local_host.ts';
import { Realtime } from './realtime/realtime.ts';
import { Records } from './records.ts';
import type { Store } from './store.ts';
import { Weather } from './weather.ts';

export interface ServicesOptions {
  store: Store;
  /** New accounts wait for the answer to a mail. */
  confirmsAddresses?: boolean;
  /** Hands a link like "com.korvello.app://…" to the running application. */
  openLink?: (link: string) => void;
  /** Lets others make bad weather at "/weather". For browser tests only. */
  opensWeather?: boolean;
}

/** Everything that a machine without internet needs to be a whole television service. */
export async function startServices(options: ServicesOptions) {
  const records = new Records(options.store);
  const weather = new Weather();
  const accounts = await Accounts.open(records, { confirmsAddresses: options.confirmsAddresses ?? false });
  const key = records.get<string>('public-key') ?? `sb_publishable_${randomWord()}`;
  const realtime = new Realtime(accounts);
  const mailSecret = await accounts.mails.secret();

  const app = new Hono().use(isLocalHost).use(weather.over);
  app.route('/auth/v1', accountRoutes({ records, accounts, key, openLink: options.openLink }));
  app.route('/mails', mailRoutes(accounts, mailSecret));
  app.route('/api', backendRoutes({ records, accounts, realtime }));
  if (options.opensWeather) app.route('/weather', weather.controls());

  const server = await listen(app, records.get<number>('port/backend'));
  realtime.attach(server.server, key, weather);
  await Promise.all([keepPort(records, 'backend', server.port), records.put('public-key', key)]);
  return {
    settings: {
      KORVELLO_API_URL: server.address,
      KORVELLO_ACCOUNTS_URL: server.address,
      KORVELLO_ACCOUNTS_KEY: key,
      KORVELLO_TMDB_URL: server.address,
      KORVELLO_TMDB_IMAGES_URL: server.address,
      KORVELLO_TMDB_KEY: key,
      KORVELLO_REFERENCE_HOST: 'localhost',
    },
    /** Page with the mails that the accounts send. */
    mailsAddress: `${server.address}/mails/${mailSecret}`,
    weather,
    accounts,
    realtime,
    close() {
      realtime.close();
      return server.close();
    },
  };
}

/** Stored playlists name our ports: the first stays the wanted one, also when it is taken for a while. */
async function keepPort(records: Records, name: string, port: number) {
  if (!records.get(`port/${name}`)) await records.put(`port/${name}`, port);
}

export type Services = Awaited<ReturnType<typeof startServices>>;

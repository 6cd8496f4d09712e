import { type Environment, environmentOf, type LaunchFacts } from '#platform/contract.ts';

/** Where a development backend listens unless the settings name another address. */
const DEVELOPMENT_URL = 'http://localhost:3000';

const SWITCHES = {
  production: { analytics: true, crashlytics: true },
  preprod: { analytics: false, crashlytics: true },
  development: { analytics: false, crashlytics: false },
} satisfies Record<Environment, object>;

/** The environment of this run and the addresses of its servers. */
export type EnvConfig = ReturnType<typeof createEnvConfig>;

export function createEnvConfig({
  environment: name,
  settings,
  hasLostAccounts = false,
}: Omit<LaunchFacts, 'isTelevision'>) {
  const environment = environmentOf(name);
  const supabaseUrl = settings.KORVELLO_ACCOUNTS_URL ?? '';
  const supabaseAnonKey = settings.KORVELLO_ACCOUNTS_KEY ?? '';
  const apiBaseUrl = (settings.KORVELLO_API_URL || DEVELOPMENT_URL).replace(/\/+$/, '');
  const backendApiBase = `${apiBaseUrl}/api`;
  return {
    environment,
    supabaseUrl,
    supabaseAnonKey,
    /** Where the mails of the accounts can be read if they never leave this machine. */
    mailsUrl: settings.KORVELLO_ACCOUNTS_MAILS_URL || null,
    /** Origin of the backend. */
    apiBaseUrl,
    tmdbUrl: (settings.KORVELLO_TMDB_URL ?? '').replace(/(\/3)?\/*$/, ''),
    tmdbImagesUrl: (settings.KORVELLO_TMDB_IMAGES_URL ?? settings.KORVELLO_TMDB_URL ?? '').replace(
      /(\/t\/p)?\/*$/,
      '',
    ),
    tmdbKey: settings.KORVELLO_TMDB_KEY ?? '',
    /** Origin of the pictures of well-known teams and competitions. Without one they show their initials. */
    sportsImagesUrl: settings.KORVELLO_SPORTS_IMAGES_URL?.replace(/\/+$/, '') || null,
    hostingEdgeUrl: settings.KORVELLO_EDGE_URL || null,
    webSiteUrl: settings.KORVELLO_SITE_URL || null,
    communityUrl: settings.KORVELLO_COMMUNITY_URL || null,
    storeUrl: settings.KORVELLO_STORE_URL || null,
    supportEmail: settings.KORVELLO_SUPPORT_EMAIL || null,
    /** Host names that are known to exist. When none of them is found, there is no network. */
    referenceHosts: (settings.KORVELLO_REFERENCE_HOST ?? '').split(/[\s,]+/).filter(Boolean),
    /** An address that responds at once, used to time a mobile connection. */
    probeUrl: settings.KORVELLO_PROBE_URL || null,
    /** A television provider to try the application with. */
    demoProvider: settings.KORVELLO_DEMO_ADDRESS
      ? {
          address: settings.KORVELLO_DEMO_ADDRESS,
          username: settings.KORVELLO_DEMO_USER ?? '',
          password: settings.KORVELLO_DEMO_PASSWORD ?? '',
        }
      : null,
    hasLostAccounts,
    ...SWITCHES[environment],
    backendApiBase,
    /** False when the settings are empty or still hold placeholder text; nobody can sign in then. */
    hostedAuthConfigured:
      supabaseUrl !== '' &&
      supabaseAnonKey !== '' &&
      !/your-project|YOUR-PREPROD/.test(supabaseUrl) &&
      !/your-anon-key|YOUR_PREPROD/.test(supabaseAnonKey),
  } as const;
}

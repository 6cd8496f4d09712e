import type { Maybe } from './contract.ts';

export interface PushPreferences {
  notificationsEnabled: boolean;
  pushPlaylistAlerts: boolean;
  pushContentAlerts: boolean;
  pushMatchAlerts: boolean;
}

export interface Country {
  /** Two letters. */
  code: string;
  name: string;
  flagUrl: string;
}
export interface TvCountry {
  success?: Maybe<boolean>;
  tvCountryCode: string;
}

export interface SettingCalls {
  /** ENABLE_PLAYER is known. */
  'GET /feature-flags': { data: { flags: Record<string, boolean> } };
  /** Needs no token. */
  'GET /preferences/countries': { response: Country[] };
  'GET /preferences/tv-country': { response: TvCountry };
  'PUT /preferences/tv-country': { body: { countryCode: string } };
  'GET /push/preferences': { data: PushPreferences };
  /** Only what changes is sent. The language is that of the pushed texts. */
  'PUT /push/preferences': {
    body: Partial<Omit<PushPreferences, 'notificationsEnabled'>> & { language?: string };
    data: PushPreferences;
  };
}

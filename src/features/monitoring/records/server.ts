/*
 * Reads server, network and device details from rows whose field names and formats vary. Each
 * exported reader checks that the row is an object, takes the first present of several alternative
 * names and returns the value under one fixed name. That name is also among the accepted inputs,
 * which lets stored details pass through the same readers again.
 */
import type * as Api from '#api/index.ts';
import {
  anyAsText,
  backendRecord,
  date,
  each,
  flag,
  integer,
  lenientCount,
  lenientDate,
  object,
  oneOf,
  optional,
  real,
  text,
} from './readers.ts';

/**
 * Cities are written as the last part of a time zone name in lower case, underscores included,
 * because the lookup changes nothing but the case.
 */
const COUNTRIES_OF_CITIES = Object.entries({
  'Spain 🇪🇸': ['madrid', 'barcelona'],
  'France 🇫🇷': ['paris', 'lyon'],
  'United Kingdom 🇬🇧': ['london'],
  'Germany 🇩🇪': ['berlin'],
  'Italy 🇮🇹': ['rome', 'milan'],
  'Netherlands 🇳🇱': ['amsterdam'],
  'Belgium 🇧🇪': ['brussels'],
  'Switzerland 🇨🇭': ['zurich', 'geneva'],
  'Portugal 🇵🇹': ['lisbon'],
  'Poland 🇵🇱': ['warsaw'],
  'United States 🇺🇸': ['new_york', 'los_angeles', 'chicago'],
  'Canada 🇨🇦': ['toronto', 'montreal'],
  'Mexico 🇲🇽': ['mexico_city'],
  'Brazil 🇧🇷': ['sao_paulo'],
  'Argentina 🇦🇷': ['buenos_aires'],
  'Morocco 🇲🇦': ['casablanca'],
  'Algeria 🇩🇿': ['algiers'],
  'Tunisia 🇹🇳': ['tunis'],
  'Egypt 🇪🇬': ['cairo'],
  'UAE 🇦🇪': ['dubai'],
  'Saudi Arabia 🇸🇦': ['riyadh'],
  'Japan 🇯🇵': ['tokyo'],
  'China 🇨🇳': ['shanghai', 'beijing'],
  'Singapore 🇸🇬': ['singapore'],
  'India 🇮🇳': ['mumbai', 'kolkata'],
  'Australia 🇦🇺': ['sydney'],
});
/**
 * Compared with a lower-cased location, so entries must be in lower case to match.
 */
const NO_LOCATION = ['', 'non spécifié', 'not specified', 'unknown', 'inconnu'];

/** Falls back to the server's time zone. The label is empty when neither is known. */
function serverLocationLabel(location: string, timezone: string) {
  if (!NO_LOCATION.includes(location.toLowerCase())) return location;
  // Uses the first and last parts. 'Europe/Paris' finds France, while 'America/Argentina/Cordoba'
  // has no listed city and gives 'America/Cordoba'. A zone without a slash, such as 'UTC', is
  // returned as it is.
  const [region, ...rest] = timezone.split('/');
  const city = rest.at(-1);
  if (city === undefined) return timezone;
  const country = COUNTRIES_OF_CITIES.find(([, cities]) => cities.includes(city.toLowerCase()));
  return country?.[0] ?? `${region}/${city}`;
}

function readStreamType(value: unknown) {
  const word = text(value).trim().toLowerCase();
  // Aliases are replaced before `oneOf` runs, which would otherwise turn 'm3u8' into 'unknown'.
  const known = word === 'xtream_codes' ? 'xtream' : word === 'm3u8' ? 'm3u' : word;
  return oneOf('unknown', 'xtream', 'm3u', 'hls')(known);
}

const readServerFields = backendRecord<Api.ServerInfo>()({
  ...each(text, 'playlistId', 'playlistName', 'protocol', 'hostname', 'authStatus', 'expiration'),
  ...each(flag, 'hasCredentials', 'isExpired'),
  ...each(lenientDate, 'expirationDate', 'lastCheckedAt'),
  port: lenientCount,
  urlPreview: optional(text),
});

/**
 * Location and type stay out of `readServerFields` because each is derived from two raw fields.
 */
export function readServerInfo(value: unknown) {
  const row: Api.Unread<Api.ServerInfo> = object(value);
  return {
    ...readServerFields(row),
    location: serverLocationLabel(anyAsText(row.location), anyAsText(row.timezone)),
    playlistType: readStreamType(row.playlistType ?? row.streamType),
  };
}
export type ServerInfo = ReturnType<typeof readServerInfo>;

/** Reads the number in a display text such as "45 ms". */
function looseNumber(value: unknown, pattern: RegExp) {
  // Takes the first match, so '45 ms' gives 45. A text without digits gives null, not 0.
  const digits = typeof value === 'string' || typeof value === 'number' ? pattern.exec(`${value}`) : null;
  return digits ? Number(digits[0]) : null;
}

export function readNetworkMetrics(value: unknown) {
  const row: Api.Unread<Api.NetworkMetrics> = object(value);
  // For ping, tries `pingMs`, then `pingValue`, then the display text `ping`. The first two must
  // be integers or the read throws, while the pattern cuts a text such as '12.7 ms' to 12.
  const milliseconds = (name: 'ping' | 'dnsLookup' | 'jitter') =>
    optional(integer)(row[`${name}Ms`] ?? row[`${name}Value`] ?? looseNumber(row[name], /\d+/));
  return {
    pingMs: milliseconds('ping'),
    bandwidthMbps: optional(real)(
      row.bandwidthMbps ?? row.bandwidthValue ?? looseNumber(row.bandwidth, /\d+\.?\d*/),
    ),
    dnsLookupMs: milliseconds('dnsLookup'),
    jitterMs: milliseconds('jitter'),
    measuredAt: optional(date)(row.measuredAt ?? row.lastCheckAt),
  };
}
export type NetworkMetrics = ReturnType<typeof readNetworkMetrics>;

export function readActiveDevice(value: unknown) {
  const row: Api.Unread<Api.AccountDevice> = object(value);
  // Lower-cased so that 'TV' matches below. A missing or unknown type ends up as 'mobile', the
  // first word.
  const type = anyAsText(row.deviceType ?? row.device_type).toLowerCase();
  return {
    deviceName: text(row.deviceName ?? row.device_name),
    deviceType: oneOf('mobile', 'tv', 'computer', 'tablet')(type),
    ipAddress: text(row.ipAddress ?? row.ip_address),
    location: text(row.location ?? row.platform),
    lastActiveAt: lenientDate(row.lastActiveAt),
  };
}
export type ActiveDevice = ReturnType<typeof readActiveDevice>;

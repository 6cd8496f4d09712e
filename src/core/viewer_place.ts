/**
 * Derives a country code from a locale and a time zone from a country code, by way of two fixed
 * tables. A region written in the locale wins over its language, and both lookups end in a French
 * default, so neither returns undefined.
 */
const COUNTRY_OF_LANGUAGE: Record<string, string> = {
  fr: 'FR',
  en: 'GB',
  es: 'ES',
  de: 'DE',
  it: 'IT',
  pt: 'PT',
  nl: 'NL',
  pl: 'PL',
  tr: 'TR',
  ar: 'SA',
  ja: 'JP',
  ko: 'KR',
  zh: 'CN',
  ru: 'RU',
  sv: 'SE',
  da: 'DK',
  no: 'NO',
  fi: 'FI',
  el: 'GR',
  cs: 'CZ',
  ro: 'RO',
  hu: 'HU',
  hr: 'HR',
  bg: 'BG',
  sr: 'RS',
  uk: 'UA',
  sk: 'SK',
};

/**
 * One zone stands for a whole country, even a wide one: "US" gives New York for a viewer in
 * California too.
 */
const ZONE_OF_COUNTRY: Record<string, string> = {
  FR: 'Europe/Paris',
  BE: 'Europe/Brussels',
  CH: 'Europe/Zurich',
  LU: 'Europe/Luxembourg',
  PT: 'Europe/Lisbon',
  ES: 'Europe/Madrid',
  IT: 'Europe/Rome',
  DE: 'Europe/Berlin',
  NL: 'Europe/Amsterdam',
  GB: 'Europe/London',
  IE: 'Europe/Dublin',
  BR: 'America/Sao_Paulo',
  US: 'America/New_York',
  CA: 'America/Toronto',
  MX: 'America/Mexico_City',
  AR: 'America/Argentina/Buenos_Aires',
  MA: 'Africa/Casablanca',
  DZ: 'Africa/Algiers',
  TN: 'Africa/Tunis',
  SN: 'Africa/Dakar',
  CI: 'Africa/Abidjan',
  AO: 'Africa/Luanda',
  CV: 'Atlantic/Cape_Verde',
  TR: 'Europe/Istanbul',
  SA: 'Asia/Riyadh',
  AE: 'Asia/Dubai',
  EG: 'Africa/Cairo',
  IN: 'Asia/Kolkata',
  PK: 'Asia/Karachi',
  AU: 'Australia/Sydney',
};

/** The viewer's country for a locale such as "pt-BR". `Intl` replaces withdrawn region codes. */
export function deviceCountryCode(locale: string) {
  // A tag that is not well formed makes the constructor throw a RangeError, which reaches the
  // caller.
  const { region = '', language } = new Intl.Locale(locale);
  // A region may also be three digits: "es-419" fails the pattern, so "es" gives "ES".
  return /^[A-Z]{2}$/.test(region) ? region : (COUNTRY_OF_LANGUAGE[language] ?? 'FR');
}

/** The zone that requests name. It follows the country, not the device's clock. */
export const deviceTimeZone = (country: string) => ZONE_OF_COUNTRY[country] ?? 'Europe/Paris';

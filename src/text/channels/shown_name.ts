import { tidyName } from '../tidy_name.ts';

export interface NamedChannel {
  name: string;
  /** The name that the user gave it. */
  displayName?: string | null;
}

/** Without "&amp;". */
export const channelFullName = ({ name, displayName }: NamedChannel) =>
  displayName || name.replace(/&#0?39;/g, "'").replaceAll('&amp;', '&');

/** A list of its own, because "NFL | 1" and "DAZN: 2" are names. */
const CODES =
  '[A-Z]{2}|USA|ESP|GER|ITA|POR|ARAB|LAT|LATAM|EX-?YU|ALB|SRB|CRO|BIH|UKR|POL|TUR|ROM|GRE|SCAN|AFR|ARG|COL|MEX|CHL|PER|' +
  'SWE|NOR|DEN|FIN|BEL|AUT|SUI|HUN|CZE|FRANCE|GERMANY|SPAIN|ITALY|PORTUGAL|BRAZIL|TURKEY|POLAND|GREECE|ARABIC|' +
  'IN-[A-Z]{4,9}';
/** "|FR| ", "[UK] ", "FR: ", "IN-HINDI: ", "US | " or "ES - ". */
const COUNTRY = new RegExp(
  `^\\s*(?:(?:\\|[^|]{1,8}\\||\\[[^\\]]{1,8}\\]|\\([A-Z]{2,3}\\)|(?:${CODES})(?: ?[:|]| -(?= )))\\s*(?=[^\\s|])){1,2}`,
);

/** "TF1 (FR)", "TF1 [FR]" or "TF1 |FR|". */
const COUNTRY_BEHIND = /(?<=\S) ?(?:\((?!TV)[A-Z]{2}\)|\[[A-Z]{2}\]|\|[A-Z]{2}\|)$/;
/** "|FRANCE TV| TF1" */
const SECTION = /^\|([^|]+)\| */;

/** The name that every screen shows. The country is that of the category or the list. */
export function channelDisplayName(channel: NamedChannel) {
  const name = channelFullName(channel);
  return tidyName(name.replace(COUNTRY, '').replace(COUNTRY_BEHIND, '').replace(SECTION, '$1 | ')) ?? name;
}

export interface NamedChannel {
  name: string;
  /** The name that the user gave it. */
  displayName?: string | null;
}

/** The whole name as a viewer should read it: without "&amp;", nor the brackets that a quality left behind. */
export const channelFullName = ({ name, displayName }: NamedChannel) =>
  displayName ??
  (name
    .replace(/&#0?39;/g, "'")
    .replaceAll('&amp;', '&')
    .replace(/(?<!\s)\s*(\[\s*\]|\(\s*\))/g, '')
    .trim() ||
    name);

/** "|FR| ", "[UK] ", "FR: ", "US | " or "ES - ". */
const COUNTRY =
  /^\s*(?:(?:\|[^|]{1,8}\||\[[^\]]{1,8}\]|\([A-Z]{2,3}\)|(?:[A-Z]{2}|USA|ESP|GER|ITA|POR|ARAB|LAT|EX-?YU)(?: ?[:|]| -(?= )))\s*(?=[^\s|])){1,2}/;

/** The name shown in rows and panels, which have no room for the country. */
export const channelDisplayName = (channel: NamedChannel) => channelFullName(channel).replace(COUNTRY, '');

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
    .replace(/\s*(\[\s*\]|\(\s*\))/g, '')
    .trim() ||
    name);

/** The name shown in rows and panels: without the leading "|FR|" or "[UK]". */
export function channelDisplayName(channel: NamedChannel) {
  const full = channelFullName(channel);
  return full.replace(/^\s*(\|[^|]{1,8}\||\[[^\]]{1,8}\])\s*/, '').trim() || full;
}

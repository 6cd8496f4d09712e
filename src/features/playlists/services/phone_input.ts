import { normalizeUrl, parseAddress } from '#provider/normalize_url.ts';
import { readPastedText, typeOfAddress } from './pasted_text.ts';
import { EMPTY_DRAFT, type PlaylistDraft } from './playlist_draft.ts';
import { extractFirstLink, parseXtreamLink } from './playlist_links.ts';

/** What a phone has typed for a television. Blank fields are undefined. */
export interface TvInputPayload {
  readonly text?: string | undefined;
  readonly host?: string | undefined;
  readonly username?: string | undefined;
  readonly password?: string | undefined;
}

/** Returns the form's fields without a name, or null when the input holds no address. */
export function readPhoneInput({ text, host, username, password }: TvInputPayload): PlaylistDraft | null {
  const pasted = readPastedText(text ?? '');
  const link = pasted?.link ?? joinedLink(text ?? '');
  if (pasted?.macAddress)
    return {
      ...EMPTY_DRAFT,
      type: 'macPortal',
      link: normalizeUrl(pasted.link),
      macAddress: pasted.macAddress,
    };
  const login =
    parseXtreamLink(host ?? '') ??
    pasted?.login ??
    parseXtreamLink(link ?? '') ??
    (host && username && password
      ? { baseUrl: normalizeUrl(host), username: username.trim(), password }
      : null);
  if (login) {
    const { baseUrl, ...account } = login;
    return { ...EMPTY_DRAFT, type: 'xtream', link: baseUrl, ...account };
  }
  const address = link ?? host;
  if (!address) return null;
  return { ...EMPTY_DRAFT, type: typeOfAddress(address), link: normalizeUrl(address) };
}

/** Phone keyboards put spaces after dots. Words without any dot are no address. */
function joinedLink(text: string) {
  const link = extractFirstLink(normalizeUrl(text.replace(/\s+/g, '')));
  return link && parseAddress(link)?.hostname.includes('.') ? link : null;
}

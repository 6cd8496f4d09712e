import type { ParseKeysWithoutVariables } from 'i18next';
import { normalizeUrl, parseAddress } from '#provider/normalize_url.ts';
import { isFile } from './diagnosis/precheck_link.ts';
import type { PlaylistType } from './playlist.ts';
import { LOGIN_FIELDS, type LoginField, PLAYLIST_KINDS } from './playlist_kinds.ts';
import { parseXtreamLink } from './playlist_links.ts';

/** The fields as typed. Those that the playlist type does not need may be empty. */
export interface PlaylistDraft {
  type: PlaylistType;
  link: string;
  username: string;
  password: string;
  macAddress: string;
  name: string;
}
export const EMPTY_DRAFT: Omit<PlaylistDraft, 'type'> = {
  link: '',
  username: '',
  password: '',
  macAddress: '',
  name: '',
};

/** Keeps the address and name, and clears the login fields that the new type does not use. */
export const changesForType = (type: PlaylistType): Partial<PlaylistDraft> => ({
  type,
  ...Object.fromEntries(
    LOGIN_FIELDS.filter((name) => !PLAYLIST_KINDS[type].login.includes(name)).map((name) => [name, '']),
  ),
});

/** Fills in the login fields from a link that contains a login. */
export function withLoginOfLink(draft: PlaylistDraft): PlaylistDraft {
  const login = draft.type === 'xtream' ? parseXtreamLink(draft.link) : null;
  if (!login) return draft;
  const { baseUrl: link, username, password } = login;
  return { ...draft, link, username, password };
}

/** Why a field cannot be used as it is. */
export type DraftFaults = { readonly [Field in keyof PlaylistDraft]?: ParseKeysWithoutVariables | undefined };

/** Six pairs, joined by colons, dashes or, because a remote types these slowly, nothing. */
export const isMacAddress = (text: string) => /^[\da-f]{2}([:-]?[\da-f]{2}){5}$/i.test(text.trim());

/** Whether all fields that the type needs are filled in, valid or not. */
export function isDraftComplete({ type, link, ...login }: PlaylistDraft) {
  if (!link.trim()) return false;
  const isFilledIn = PLAYLIST_KINDS[type].login.every((name) => login[name].trim() !== '');
  return isFilledIn || (type === 'xtream' && parseXtreamLink(link) !== null);
}

const LOGIN_FAULTS: Record<LoginField, (text: string) => ParseKeysWithoutVariables | undefined> = {
  username: (text) => (text.trim() ? undefined : 'validation.usernameRequiredXtream'),
  password: (text) => (text.trim() ? undefined : 'validation.passwordRequiredXtream'),
  macAddress: (text) => {
    if (!text.trim()) return 'validation.macAddressRequired';
    return isMacAddress(text) ? undefined : 'addPlaylist.macAddressInvalid';
  },
};

export function draftFaults({ type, link, ...login }: PlaylistDraft): DraftFaults {
  const address = normalizeUrl(link);
  return {
    link: !address
      ? 'validation.urlRequired'
      : isFile(link)
        ? 'addPlaylist.diagnosis.notALink'
        : parseAddress(address)
          ? undefined
          : 'validation.invalidUrlFormat',
    ...Object.fromEntries(PLAYLIST_KINDS[type].login.map((name) => [name, LOGIN_FAULTS[name](login[name])])),
  };
}

export const hasFaults = (faults: DraftFaults) => Object.values(faults).some(Boolean);

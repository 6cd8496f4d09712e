import { rememberWords } from './remembered_words.ts';

/**
 * Readers for provider rows, where ids come as 42, "42", "42abc" or ["42"], and
 * missing values as 0, false or "".
 */

export type Row = Readonly<Record<string, unknown>>;

export const isObject = (value: unknown): value is Row =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Returns the objects in a value that should be an array of them. */
export const objectsOf = (value: unknown): Row[] => (Array.isArray(value) ? value.filter(isObject) : []);

/** An object yields no text, and an array yields the text of its items. */
function textOf(value: unknown) {
  if (value === null || value === undefined) return null;
  return typeof value === 'object' && !Array.isArray(value) ? null : String(value);
}

// A larger id would silently be rounded to a different one.
const exactInt = (number: number) => (Number.isSafeInteger(number) ? number + 0 : null);

export const nonEmptyText = (value: unknown) => textOf(value) || null;

/** Providers write "N/A" or "0" for a plot, a genre or a person that they do not know. */
export const saysNothing = (text: string) => /^\s*(?:n\/a|0)?\s*$/i.test(text);

export function parseLeadingInt(text: string) {
  const digits = /^-?\d+/.exec(text.trim())?.[0];
  return digits === undefined ? null : exactInt(Number(digits));
}

export const readIntLoose = (value: unknown) =>
  typeof value === 'number' ? exactInt(Math.trunc(value)) : parseLeadingInt(textOf(value) ?? '');

/** Providers use either field, and may fill the other one with 0, "0", false or "". */
export const readTmdbId = ({ tmdb_id, tmdb }: Row) => tmdbIdFrom(tmdb_id) ?? tmdbIdFrom(tmdb);

function tmdbIdFrom(value: unknown) {
  const id = exactInt(Number.parseInt(textOf(value) ?? '', 10));
  return id !== null && id > 0 ? id : null;
}

/** `portalRefusal` returns this when the portal wants a user name and a password. It may serve the box all the same. */
export const WANTS_LOGIN = 'login wanted';

/**
 * Why a portal does not want a set-top box, in its own words: "Device not found", "Old firmware". It gives
 * every box a token, and says so in the box's profile, which then has no id or the status 1. Some portals
 * that work send no id either.
 */
export function portalRefusal({ id = null, status, msg, block_msg }: Row) {
  if (Number(status) === 2) return WANTS_LOGIN;
  if (id !== null && Number(status) !== 1) return null;
  const text = nonEmptyText(msg) ?? nonEmptyText(block_msg);
  return (
    text &&
    (text
      .replace(/<[^<>]*>/g, ' ')
      .replace(/\s+/g, ' ')
      .trim() ||
      null)
  );
}

/** Shared, because nearly all rows of a long list are in one of a few hundred categories. */
const listOfOne = rememberWords((id: string): readonly string[] => [id]);

/**
 * The ids of all categories in which a provider lists an entry, the main one first. Some name several in
 * `category_ids`, others write "3,9" into `category_id`.
 */
export function categoryIdsOfRow({ category_id, category_ids }: Row): readonly string[] {
  const main = nonEmptyText(category_id);
  const others = Array.isArray(category_ids) ? category_ids : [];
  const isAlone = others.length === 0 || (others.length === 1 && String(others[0]) === main);
  if (main !== null && isAlone && !main.includes(',')) return listOfOne(main);
  const ids = `${main ?? ''},${others.join(',')}`.split(',').map((id) => id.trim());
  return [...new Set(ids.filter((id) => id !== ''))];
}

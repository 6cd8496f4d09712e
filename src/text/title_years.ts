import { splitLeadingTags, withoutVersionTags } from './title_keys.ts';

const firstYear = (text: string, ...patterns: readonly RegExp[]) => {
  for (const pattern of patterns) {
    const match = pattern.exec(text);
    if (match) return Number(match[1]);
  }
  return null;
};

/** The year that a name states apart from its title: none in "Blade Runner 2049", 2021 in "Dune (2021)". */
export function parseTitleYear(text: string | null | undefined) {
  if (!text) return null;
  const name = splitLeadingTags(text).rest.replace(
    /^\s*(?:vf|vff|vfq|fr|en|eng|us|uk|es|it|de|pt|br|multi|vostfr|vost|vo|4k|uhd|fhd|hd|sd)\s*[|\-:]\s+/i,
    '',
  );
  return (
    firstYear(name, /[([]\s*((?:19|20)[0-9]{2})\s*[)\]]/, /\S\s*\|\s*((?:19|20)[0-9]{2})(?![0-9])/) ??
    firstYear(withoutVersionTags(name), /\s[-–]\s*((?:19|20)[0-9]{2})\s*$/)
  );
}

/** Any year in a text, one in brackets or behind a bar first. */
export const parseYearLoose = (text: string | null | undefined) =>
  firstYear(
    text ?? '',
    /(?:\(|\|\s*)((?:19|20)[0-9]{2})(?![0-9])/,
    /(?:^|[^0-9])((?:19|20)[0-9]{2})(?![0-9])/,
  );

/** The year by which films and series of one name are told apart: one in brackets, else the last one. */
export function yearTextOf(name: string | null | undefined) {
  const text = name ?? '';
  return /[([]\s*((?:19|20)\d{2})\s*[)\]]/.exec(text)?.[1] ?? text.match(/\b(19|20)\d{2}\b/g)?.at(-1) ?? null;
}

import { readTitleName } from './title_names.ts';

const firstYear = (text: string, ...patterns: readonly RegExp[]) => {
  for (const pattern of patterns) {
    const match = pattern.exec(text);
    if (match) return Number(match[1]);
  }
  return null;
};

/** The year that a provider's name states apart from its title: none in "Blade Runner 2049", 2021 in "Dune 2021". */
export const parseTitleYear = (text: string | null | undefined) => (text ? readTitleName(text).year : null);

/** Any year in a text, one in brackets or behind a bar first. */
export const parseYearLoose = (text: string | null | undefined) =>
  firstYear(
    text ?? '',
    /(?:\(|\|\s*)((?:19|20)[0-9]{2})(?![0-9])/,
    /(?:^|[^0-9])((?:19|20)[0-9]{2})(?![0-9])/,
  );

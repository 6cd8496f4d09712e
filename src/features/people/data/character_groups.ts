import type { FilmographyCredit } from '#features/metadata';

/** The films of one saga, or those in which a person plays the same character, earliest first. */
export interface CharacterGroup {
  readonly characterName: string;
  readonly title: string;
  readonly credits: readonly FilmographyCredit[];
  /** In minutes. Known only for collections. */
  readonly totalRuntime: number | null;
  readonly isCollection: boolean;
}

export const keyOfGroup = ({ title, characterName }: CharacterGroup) => `${title} ${characterName}`;

const MOST_MARATHONS = 4;
const GROUP_ACCENT_PALETTE = ['#E0782A', '#19A85A', '#3B6FD6', '#8B4FE0', '#D6425F'];
const NOT_A_CHARACTER =
  /^(self|himself|herself|themselves|narrator|host|presenter|guest|various|various characters|additional voices|interviewee|cameo)$/;
const ARTICLE = /^(the|a|an|le|la|les|un|une|des|o|os|as)$/i;
const COLLECTION_WORD =
  /^(collection|coleção|colecao|colección|coleccion|collezione|sammlung|verzameling|saga|series|serie|filmes|movies|anthology|trilogy|trilogia|quadrilogia|duology|franchise)$/i;
/** A hyphen counts only beside a space, so that "Spider-Man" stays one word. */
const TITLE_SEPARATOR = /[:–—]|(?<=\s)-|-(?=\s)/;

/** The colour of the group at this position of its list. */
export const groupAccent = (index: number) => GROUP_ACCENT_PALETTE[index % GROUP_ACCENT_PALETTE.length]!;

/**
 * Films of one collection belong together, since the database writes a character's name differently from film to
 * film. The others are grouped by it. `filmography` begins with the newest.
 */
export function buildCharacterGroups(filmography: readonly FilmographyCredit[], actorName: string) {
  const played = filmography
    .filter(({ kind }) => kind === 'movie')
    .map((credit) => ({ credit, character: characterOf(credit) }))
    .filter(({ character }) => isCharacter(character, actorName));
  const isOfSaga = ({ collectionId }: FilmographyCredit) =>
    collectionId !== null && played.filter(({ credit }) => credit.collectionId === collectionId).length >= 2;
  const groups = new Map<number | string, FilmographyCredit[]>();
  for (const { credit, character } of played) {
    const key = isOfSaga(credit) ? credit.collectionId! : character.length >= 3 && character.toLowerCase();
    if (key) groups.set(key, [credit, ...(groups.get(key) ?? [])]);
  }
  const characterGroups = [...groups]
    .filter(([, credits]) => credits.length >= 2)
    .map(([key, credits]) => groupOf(credits.sort(earliestFirst), typeof key === 'number'))
    .sort((a, b) => b.credits.length - a.credits.length);
  return { characterGroups, marathons: characterGroups.filter(isMarathonCandidate).slice(0, MOST_MARATHONS) };
}

const characterOf = ({ character }: FilmographyCredit) =>
  (character ?? '').replace(/\s*\([^)]*\)/g, '').trim();

function isCharacter(name: string, actorName: string) {
  const key = name.toLowerCase();
  return name !== '' && !NOT_A_CHARACTER.test(key) && key !== actorName.trim().toLowerCase();
}

function groupOf(credits: readonly FilmographyCredit[], isCollection: boolean): CharacterGroup {
  const name = isCollection && credits.find((credit) => credit.collectionName)?.collectionName;
  const characterName = characterOf(credits[0]!);
  return {
    characterName,
    title: (name && cleanCollectionName(name)) || commonTitlePrefix(credits) || characterName,
    credits,
    totalRuntime: (isCollection && credits.reduce((sum, { runtime }) => sum + (runtime ?? 0), 0)) || null,
    isCollection,
  };
}

export const earliestFirst = (a: FilmographyCredit, b: FilmographyCredit) => (a.year ?? 0) - (b.year ?? 0);

const isMarathonCandidate = ({ isCollection, credits, title }: CharacterGroup) =>
  isCollection || credits.length > 2 || title.includes(' ');

const wordsOf = (text: string) => text.split(/\s+/).filter(Boolean);

function commonTitlePrefix(credits: readonly FilmographyCredit[]) {
  const [first = [], ...others] = credits.map(({ title }) => wordsOf(title.split(TITLE_SEPARATOR)[0]!));
  const end = first.findIndex((word, at) =>
    others.some((words) => words[at]?.toLowerCase() !== word.toLowerCase()),
  );
  const words = end < 0 ? first : first.slice(0, end);
  while (ARTICLE.test(words[0] ?? '')) words.shift();
  const prefix = words.join(' ');
  return prefix.length >= 3 ? prefix : null;
}

/** "The Matrix Trilogy" becomes "Matrix". */
export function cleanCollectionName(name: string) {
  let words = wordsOf(name.replace(/\([^)]*\)\s*$/, ''));
  for (
    let round = 0;
    round < 2 && COLLECTION_WORD.test(words.at(-1)?.replace(/\P{L}/gu, '') ?? '');
    round++
  ) {
    const end = words.slice(0, -1).findLastIndex((word) => !/^[-–—:]+$/.test(word)) + 1;
    if (end > 0) words = words.slice(0, end);
  }
  return words.slice(words.length >= 2 && ARTICLE.test(words[0]!) ? 1 : 0).join(' ');
}

/** The subtitle of a film of a saga, or else its whole title. */
export function shortTitle(title: string) {
  const at = title.search(TITLE_SEPARATOR);
  return at > 1 && at < title.length - 2 ? title.slice(at + 1).trim() : title;
}

/*
 * Turns media credits into the texts X-Ray shows. `buildXRaySections` lists facts, then trivia,
 * crew and themes, and drops entries without text at the end. The other functions decide whether
 * X-Ray has anything to show, build the line under the title and shorten cast names. All of them
 * work from their arguments alone, with wording from the `t` passed in.
 */
import type { TFunction } from 'i18next';
import type { Glyph } from '#kit/theme/app_icon.tsx';
import { formatLine, formatList } from '#kit/theme/formats.ts';
import type { MediaCredits, XrayCastEntry } from '#provider/catalogue/media_credits.ts';

/** One "Did you know?" entry. */
export interface XRaySection {
  readonly title: string;
  readonly text: string;
  readonly glyph: Glyph;
  readonly isQuote?: boolean;
  /**
   * The full keyword list, while `text` holds just the first few for the one-line teaser.
   */
  readonly chips?: readonly string[];
  readonly detail?: string;
}

/**
 * Maps a type to its translation key and icon. A Map finds only these entries, whereas a plain
 * object would also answer to inherited names such as "constructor".
 */
const FACTS = new Map(
  Object.entries({
    award: ['typeAward', 'competition'],
    nomination: ['typeNomination', 'star'],
    basedOn: ['typeBasedOn', 'synopsis'],
    filmingLocation: ['typeFilmingLocation', 'video'],
    setIn: ['typeSetIn', 'venue'],
    follows: ['typeFollows', 'previous'],
    followedBy: ['typeFollowedBy', 'next'],
  } as const),
);
const TRIVIA = new Map(
  Object.entries({
    tagline: ['typeTagline', 'chat'],
    budget: ['typeBudget', 'facts'],
    revenue: ['typeRevenue', 'trending'],
    productionCompany: ['typeStudio', 'film'],
    languages: ['typeLanguages', 'language'],
  } as const),
);
const MUSIC_JOBS = ['Original Music Composer', 'Music', 'Composer'];
const SUMMARY_LENGTH = 5;

/** Facts alone are not enough to open X-Ray. */
export const hasXRayData = (credits: MediaCredits | null): credits is MediaCredits =>
  !!credits && [credits.cast, credits.crew, credits.keywords, credits.trivia].some((list) => list.length > 0);

/**
 * Matching is exact, and an unknown job is returned as it came, untranslated.
 */
export function crewJobLabel(t: TFunction, job: string) {
  if (job === 'Director') return t('departments.directing');
  if (MUSIC_JOBS.includes(job)) return t('playerControls.xrayPause.jobMusic');
  if (job === 'Screenplay' || job === 'Writer') return t('departments.writing');
  return job === 'Director of Photography' ? t('departments.camera') : job;
}

export function buildXRaySections(t: TFunction, { facts, trivia, crew, keywords }: MediaCredits) {
  const sections: XRaySection[] = [];
  // Facts of an unknown type are skipped, because no heading would explain them.
  for (const { type, text, detail, year } of facts) {
    const [name, glyph] = FACTS.get(type) ?? [];
    if (!name || !glyph) continue;
    const title = t(`playerControls.xrayPause.${name}`);
    sections.push({ title, glyph, text: text.trim(), detail: formatLine([detail, year]) });
  }
  // Trivia of an unknown type is kept, with a general heading and the information icon.
  for (const { type, text } of trivia) {
    const [name, glyph = 'information'] = TRIVIA.get(type) ?? [];
    const title = t(name ? `playerControls.xrayPause.${name}` : 'playerControls.trivia');
    sections.push({ title, glyph, text: text.trim(), isQuote: type === 'tagline' });
  }
  const people = crew
    .filter(({ name }) => name.trim())
    .map(({ name, job }) => `${name} (${crewJobLabel(t, job)})`);
  const chips = keywords.filter((keyword) => keyword.trim());
  const summaryOf = (texts: string[]) => formatList(t, texts.slice(0, SUMMARY_LENGTH));
  sections.push(
    { title: t('playerControls.xrayPause.typeCrew'), glyph: 'director', text: summaryOf(people) },
    { title: t('playerControls.xrayPause.typeThemes'), glyph: 'categories', text: summaryOf(chips), chips },
  );
  // Trimmed blanks and empty summaries are both empty strings here, so the steps above can add
  // sections without checking.
  return sections.filter(({ text }) => text);
}

/** "2019 · Drama · Directed by … · Music by …" */
export function xrayMetaLine(t: TFunction, { crew }: MediaCredits, year: number | null, genre?: string) {
  // Takes the first named director in crew order. An entry with an empty name is passed over in
  // favour of the next.
  const director = crew.find(({ job, name }) => name && job === 'Director')?.name;
  const composer = crew.find(({ job, name }) => name && MUSIC_JOBS.includes(job))?.name;
  return formatLine([
    year,
    genre,
    director && t('playerControls.xrayPause.byDirector', { name: director }),
    composer && t('playerControls.xrayPause.music', { name: composer }),
  ]);
}

/** The character's first name, else the actor's. Titles such as "Dr." and notes in brackets are skipped. */
export const shortCastName = ({ character, name }: Pick<XrayCastEntry, 'character' | 'name'>) =>
  firstNameWord(character) ?? firstNameWord(name) ?? name;

/**
 * "Dr. Ada Marsh (voice)" loses its bracketed note, "Dr." is skipped for its full stop, and "Ada"
 * is returned. Null or a text with no usable word gives undefined, so `shortCastName` moves on to
 * its next choice.
 */
const firstNameWord = (text: string | null) =>
  text
    ?.replace(/\(.*?\)/g, ' ')
    .split(/[\s/]+/)
    .find((word) => word && !word.endsWith('.'));

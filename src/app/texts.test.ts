/*
 * Checks the translated texts at three levels. The real locale files of all languages are compared
 * with English and searched for in the source under `src`; then small invented texts show which
 * fault `textFaults` reports for which change; last, the loader is checked to fetch just the
 * language that is switched to. The invented cases start from texts without faults, so an expected
 * message can come only from the change under test.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { LANGUAGES, type Language } from '#core/services/app_language.ts';
import { textFaults } from './testing/text_faults.ts';
import { createTexts, loadTexts, type Texts } from './texts.ts';

it('has the same keys, plural forms and arguments in all languages, and shows every text', async () => {
  const texts = await Promise.all(LANGUAGES.map(async (language) => [language, await loadTexts(language)]));
  expect(textFaults(Object.fromEntries(texts), sourceCode())).toEqual([]);
});

/**
 * Test files are left out because a key quoted in a test would otherwise count as shown on a
 * screen. The path is relative to the working directory, so the tests must run from the folder
 * that contains `src`.
 */
const sourceCode = () =>
  readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((path) => /\.tsx?$/.test(path) && !path.includes('.test.'))
    .map((path) => readFileSync(`src/${path}`, 'utf8'))
    .join('\n');

/**
 * The singular leaves out the count on purpose: `count` is ignored in plural texts, so both forms
 * have the single argument `name`.
 */
const films = { films_one: 'One film by {{name}}', films_other: '{{count}} films by {{name}}' };
/**
 * Arabic needs all six forms, where English needs two.
 */
const arabic = Object.fromEntries(
  ['zero', 'one', 'two', 'few', 'many', 'other'].map((form) => [`films_${form}`, '{{count}} {{name}}']),
);
it.each<[string, Partial<Record<Language, Texts>>, string[]]>([
  ['nothing', {}, []],
  ['a missing key', { fr: { list: films } }, ['fr: list.title is missing']],
  ['an empty text', { fr: { list: { ...films, title: ' ' } } }, ['fr: list.title is missing']],
  [
    'a missing form',
    { ar: { list: { ...films, title: 'أفلام' } } },
    ['ar: list.films_zero, list.films_two, list.films_few, list.films_many is missing'],
  ],
  [
    'a key too many',
    { es: { list: { ...films, title: 'Cine', old: 'Viejo' } } },
    ['es: list.old is unknown in English'],
  ],
  [
    'another argument',
    { fr: { list: { ...films, title: 'Films de {{nom}}' } } },
    ['fr: list.title has the arguments (nom), English has ()'],
  ],
])('finds %s', (_, changed, faults) => {
  // The literal in the code below covers `list.films`, and its template covers `list.title`, so
  // neither is reported as unused.
  const list = { ...films, title: 'Films' };
  const same = Object.fromEntries(LANGUAGES.map((language) => [language, { list }]));
  // `changed` comes last and replaces a language's whole entry, which is why each case repeats the
  // texts that should stay correct.
  const texts = { ...same, ar: { list: { ...arabic, title: 'أفلام' } }, ...changed };
  expect(textFaults(texts as Record<Language, Texts>, `t('list.films') t(\`list.\${name}\`)`)).toEqual(
    faults,
  );
});

it('finds a text that is shown nowhere', () => {
  const step = { one: '1', two: '2' };
  const texts = Object.fromEntries<Texts>(LANGUAGES.map((language) => [language, { step }])) as Record<
    Language,
    Texts
  >;
  const code = "t('step.one')";
  expect(textFaults(texts, code)).toEqual(['step.two is shown nowhere']);
  // The template turns into a pattern that accepts anything after `step.`, so `step.two` now
  // counts as shown.
  expect(textFaults(texts, `${code} t(\`step.\${name}\`)`)).toEqual([]);
});

it('loads a language when it is shown, and no other', async () => {
  const texts = await createTexts();
  await texts.changeLanguage('fr');
  expect(texts.t('errors.tryAgain')).toBe('Réessayer');
  // @ts-expect-error the compiler knows every key
  expect(texts.t('errors.notThere')).toBe('errors.notThere');
  expect(LANGUAGES.filter((language) => texts.hasResourceBundle(language, 'translation'))).toEqual(['fr']);
});

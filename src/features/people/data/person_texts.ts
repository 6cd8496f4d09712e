/*
 * Builds the short texts about a person or title, leaving out whatever is unknown so that no empty
 * item or stray separator appears.
 */
import type { TFunction } from 'i18next';
import type { FilmographyCredit, PersonProfile } from '#features/metadata';

const DEPARTMENTS = [
  'acting',
  'directing',
  'writing',
  'production',
  'camera',
  'editing',
  'sound',
  'art',
  'costume',
] as const;

/** A department that has no translation is shown as it came. */
export function departmentLabel(t: TFunction, department: string | null) {
  // The longer name "Costume & Make-Up" is brought down to the key "costume" before the lookup.
  const name = department?.toLowerCase().replace('costume & make-up', 'costume');
  const known = DEPARTMENTS.find((key) => key === name);
  // `||` rather than `??` sends an empty string to the default label as well.
  return known ? t(`departments.${known}`) : department || t('departments.default');
}

export const characterEyebrow = (t: TFunction, name: string) =>
  t('actorFilmography.characterEyebrow', { name: name.toUpperCase() });

/** Department, years of life and place of birth, as far as they are known. */
export function personMetaItems(t: TFunction, person: PersonProfile | null) {
  if (!person) return [];
  const { knownForDepartment, birthday, deathday, placeOfBirth } = person;
  // Each date gives its part before the first hyphen, so a birthday of 1930-05-01 alone gives
  // "1930", and with a death in 2001 "1930 – 2001". Without a birthday the year of death is not
  // shown either.
  const years = birthday && [birthday, deathday].flatMap((day) => (day ? day.split('-')[0] : [])).join(' – ');
  return [knownForDepartment && departmentLabel(t, knownForDepartment), years, placeOfBirth].flatMap(
    (item) => item || [],
  );
}

export const titleWithYear = ({ title, year }: FilmographyCredit, separator = ', ') =>
  year ? `${title}${separator}${year}` : title;

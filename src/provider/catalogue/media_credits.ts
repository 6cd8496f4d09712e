/*
 * Reads a title's credits from JSON whose fields may be missing or of the wrong type. Texts that
 * the result requires fall back to "" and optional ones to null, so one bad field does not cost
 * the whole person. Keywords that are not strings are dropped, and facts must also pass a check of
 * type and text.
 */
import type * as Api from '#api/index.ts';
import { objectsOf, textOf, wholeNumberOf } from '#core/read_values.ts';

/** A title's cast, crew and trivia. */
export interface MediaCredits {
  readonly cast: readonly XrayCastEntry[];
  readonly crew: readonly XrayCrewEntry[];
  readonly keywords: readonly string[];
  readonly trivia: readonly XrayTriviaEntry[];
  readonly facts: readonly XrayFact[];
}
export interface XrayCastEntry {
  /**
   * 0 where the id could not be read, so several people may share it.
   */
  readonly id: number;
  readonly name: string;
  readonly character: string | null;
  readonly profileUrl: string | null;
  readonly gender: XrayGender | null;
}
export interface XrayCrewEntry {
  readonly name: string;
  readonly job: string;
  readonly profileUrl: string | null;
}
export interface XrayTriviaEntry {
  readonly type: string;
  readonly text: string;
}
export interface XrayFact extends XrayTriviaEntry {
  readonly detail: string | null;
  readonly year: number | null;
}

/**
 * `XrayGender` is derived from this list, so a new entry extends both the type and the check.
 */
const GENDERS = ['female', 'male', 'nonbinary'] as const;
export type XrayGender = (typeof GENDERS)[number];
/**
 * The comparison is exact: "Female" gives null.
 */
export const xrayGenderOf = (value: unknown) => GENDERS.find((gender) => gender === value) ?? null;

/**
 * Facts of another type are dropped, while trivia keeps whatever type it has.
 */
const FACT_TYPES = ['award', 'nomination', 'basedOn', 'filmingLocation', 'setIn', 'follows', 'followedBy'];

/**
 * `triviaFromJson` is a constant declared below, which works because it is read only when this
 * function runs, not while the module loads.
 */
export const mediaCreditsFromJson = (object: Api.Unread<Api.XRay>): MediaCredits => ({
  cast: objectsOf(object.cast).map((person: Api.Unread<Api.Credit>) => ({
    id: wholeNumberOf(person.id) ?? 0,
    name: textOf(person.name) ?? '',
    character: textOf(person.character),
    profileUrl: textOf(person.profileUrl),
    gender: xrayGenderOf(person.gender),
  })),
  crew: objectsOf(object.crew).map((person: Api.Unread<Api.CrewMember>) => ({
    name: textOf(person.name) ?? '',
    job: textOf(person.job) ?? '',
    profileUrl: textOf(person.profileUrl),
  })),
  keywords: Array.isArray(object.keywords) ? object.keywords.filter((word) => typeof word === 'string') : [],
  trivia: objectsOf(object.trivia).map(triviaFromJson),
  facts: objectsOf(object.facts)
    .map((fact: Api.Unread<Api.Fact>) => ({
      ...triviaFromJson(fact),
      detail: textOf(fact.detail)?.trim() || null,
      year: wholeNumberOf(fact.year),
    }))
    .filter(({ type, text }) => FACT_TYPES.includes(type) && text.trim()),
});

const triviaFromJson = (object: Api.Unread<Api.Trivia>): XrayTriviaEntry => ({
  type: textOf(object.type) ?? '',
  text: textOf(object.text) ?? '',
});

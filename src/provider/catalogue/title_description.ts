/**
 * What a provider tells of a film or a series. The client of each kind of provider fills in every field, so that a
 * new one is forgotten nowhere.
 */
export interface TitleDescription {
  readonly plot: string | null;
  readonly cast: string | null;
  readonly director: string | null;
  readonly genre: string | null;
  /** In the provider's own format. */
  readonly releaseDate: string | null;
  /** Of a series, the usual length of an episode. */
  readonly durationSecs: number | null;
}

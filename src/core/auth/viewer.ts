/** Whose data a feature shows. Without a profile the backend answers for the main one. */
export interface Viewer {
  readonly userId: string;
  readonly profileId: string | null;
}

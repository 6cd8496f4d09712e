/** Whose data a feature shows. Without a profile the backend answers for the main one. */
export interface Viewer {
  readonly userId: string;
  readonly profileId: string | null;
}

/** The returned function says whether the viewer is still the one of now. */
export function rememberViewer(viewer: () => Viewer | null) {
  const then = JSON.stringify(viewer());
  return () => JSON.stringify(viewer()) === then;
}

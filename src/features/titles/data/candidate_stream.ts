export interface CandidateStream {
  readonly streamId: string | number | null | undefined;
  readonly playlistId: string | null | undefined;
}

/** Prefers a stream that is known to be in the active playlist to one that names no playlist. */
export function chooseCandidateStream(
  candidates: readonly CandidateStream[],
  activePlaylistId: string,
  hasOnePlaylist: boolean,
) {
  const usable = candidates.filter(
    ({ streamId, playlistId }) =>
      /^[1-9]\d*$/.test(String(streamId)) && (!playlistId || playlistId === activePlaylistId),
  );
  const chosen = usable.find(({ playlistId }) => playlistId || hasOnePlaylist) ?? usable[0];
  return chosen ? Number(chosen.streamId) : null;
}

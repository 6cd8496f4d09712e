/**
 * Whether a file that begins like this is the playlist of a single HLS stream, and not a list of channels and films.
 * Both look much alike, and viewers paste either.
 */
export function isSingleStream(start: string) {
  const [head = ''] = start.split('#EXTINF', 1);
  return /^\s*#EXT-X-(?:STREAM-INF|TARGETDURATION):/m.test(head);
}

import { buildChannelNameIndex, findChannelMatches } from './channel_index.ts';

/**
 * Finds a match's broadcasters among a playlist's channels. `displayNames` runs parallel to `channelNames`. Returns,
 * for each broadcaster, the position of its channel or null. Each gets a channel of its own while there are any.
 */
export function matchEventChannels(
  broadcasters: readonly string[],
  channelNames: readonly string[],
  displayNames: readonly (string | null)[] = [],
) {
  const inputs = channelNames.flatMap((channelName, streamId) =>
    [channelName, displayNames[streamId]].flatMap((name) =>
      name ? { streamId, name, group: null, epgId: null, alternativeNames: [] } : [],
    ),
  );
  const index = buildChannelNameIndex(inputs);
  const used = new Set<number>();
  return broadcasters.map((name) => {
    const positions = findChannelMatches(name, index).flatMap(({ entry }) => entry.streamIds);
    const position = positions.find((each) => !used.has(each)) ?? positions[0] ?? null;
    if (position !== null) used.add(position);
    return position;
  });
}

/*
 * Finds playlist channels for an event whose broadcasters are known only by name. Each candidate
 * name is looked up in the channel index, the hits are scored by confidence, country and closeness
 * of the name, and the best few go into a copy of the event. Without a hit, the copy names one
 * broadcaster as missing.
 */
import { type ChannelNameIndex, findChannelMatches } from '#text/channels/channel_index.ts';
import { countryCodeOf } from '#text/channels/country.ts';
import type { Broadcast, BroadcastCandidate, EventChannel, SportsEvent } from '../records.ts';

const MOST_CHANNELS = 4;

/** True when the backend named broadcasters but found no channel itself. */
export const needsChannelMatching = ({ broadcast, channels }: SportsEvent) =>
  broadcast !== null &&
  broadcast.candidates.length > 0 &&
  !broadcast.matchedOnDevice &&
  broadcast.channels.length === 0 &&
  channels.length === 0;

/** Gives the event the playlist's channels of its broadcasters, or marks it as not being in the playlist. */
export function withMatchedChannels(
  event: SportsEvent,
  index: ChannelNameIndex,
  country: string,
): SportsEvent {
  const { broadcast } = event;
  // An empty index proves nothing about the playlist, so the event stays unmarked and can be
  // matched later.
  if (!broadcast || !needsChannelMatching(event) || index.byCountryKey.size === 0) return event;
  // The mark makes `needsChannelMatching` false, so a processed event passes through unchanged
  // next time.
  const changed = (change: Partial<Broadcast>) => ({
    ...event,
    broadcast: { ...broadcast, ...change, matchedOnDevice: true },
  });
  const channels = scoreBroadcasterHints(broadcast.candidates, index, country);
  if (channels.length > 0) return changed({ status: 'likely', channels });
  // The backend has already named what is missing, so its list is kept.
  if (broadcast.status === 'unavailable' && broadcast.missing.length > 0) return event;
  return changed({
    status: 'unavailable',
    missing: [fallbackBroadcasterName(broadcast.candidates, country)],
  });
}

function scoreBroadcasterHints(
  hints: readonly BroadcastCandidate[],
  index: ChannelNameIndex,
  viewerCountry: string,
): EventChannel[] {
  const best = new Map<string, { name: string; streamId: number; score: number; position: number }>();
  for (const [position, hint] of hints.entries()) {
    // Without a confidence, earlier hints count more: 0.9, 0.82, 0.74 and so on, down to 0.3.
    const base = Math.min(0.95, Math.max(0.3, hint.confidence ?? 0.9 - 0.08 * position));
    for (const { entry, isLoose, isCountryConfirmed } of findChannelMatches(hint.name, index, hint.country)) {
      const foreignFactor = !entry.country ? 0.85 : isCountryConfirmed ? 0.9 : 0.7;
      // With default confidences, a confirmed foreign channel of the first hint scores 0.9 * 0.9 =
      // 0.81, just below a viewer's-country channel of the second hint at 0.82.
      const factor = (entry.country === viewerCountry ? 1 : foreignFactor) * (isLoose ? 0.6 : 1);
      const score = Number((base * factor).toFixed(4));
      // Keeps one entry per `countryKey`. On equal scores the earlier hint stays.
      if (score > (best.get(entry.countryKey)?.score ?? 0))
        best.set(entry.countryKey, {
          name: entry.displayName,
          streamId: entry.streamIds[0]!,
          score,
          position,
        });
    }
  }
  return [...best.values()]
    .sort((a, b) => b.score - a.score || a.position - b.position)
    .slice(0, MOST_CHANNELS)
    .map(({ name, streamId }) => ({ name, streamId, quality: null, probable: true, replay: false }));
}

/**
 * Prefers a broadcaster of the viewer's country, then one without a country, then the first. The
 * list must not be empty, which `needsChannelMatching` ensures.
 */
const fallbackBroadcasterName = (hints: readonly BroadcastCandidate[], viewerCountry: string) =>
  (
    hints.find(({ country }) => country && countryCodeOf(country) === viewerCountry) ??
    hints.find(({ country }) => !country) ??
    hints[0]!
  ).name;

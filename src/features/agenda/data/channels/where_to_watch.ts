import { MINUTE_MS } from '#core/days.ts';
import { type ChannelNameIndex, findChannelMatches } from '#text/channels/channel_index.ts';
import { countryCodeOf } from '#text/channels/country.ts';
import { firstOfEach } from '../event_presentation.ts';
import type { AgendaEntry, BroadcastCandidate, EventChannel, SportsEvent } from '../records.ts';

/** The answer to "where can I watch this?". The views put it into words. */
export type WhereToWatch = {
  /** The playlist's channels that show the event, or may show it. */
  readonly channels: readonly EventChannel[];
  /** Worked out on this device from the names of broadcasters. */
  readonly isGuess: boolean;
} & (
  | { readonly kind: 'inPlaylist'; readonly channel: EventChannel }
  /** `name` is that of a channel or of a broadcaster. */
  | { readonly kind: 'probable'; readonly name: string }
  /** The playlist lacks the broadcaster, whose name may not be known. */
  | { readonly kind: 'missing'; readonly name: string | null }
  | { readonly kind: 'unannounced' }
);

/** An event whose broadcasters have been looked up in the playlist. What the backend sent stays as it was. */
export interface MatchedEvent extends SportsEvent {
  readonly watch: WhereToWatch;
}
export interface MatchedEntry extends AgendaEntry {
  readonly event: MatchedEvent;
}

const MOST_CHANNELS = 4;

/** Channels that the backend names come before any guess. Without an index, nothing is guessed. */
export function whereToWatch(
  { broadcast, channels: listed }: SportsEvent,
  index: ChannelNameIndex | null,
  country: string,
): WhereToWatch {
  const { status = 'unknown', missing = [], candidates = [] } = broadcast ?? {};
  const channels = firstOfEach([...(broadcast?.channels ?? []), ...listed], ({ streamId }) => streamId);
  const channel = recommendedChannel(channels);
  if (channel && status !== 'unavailable') {
    const isCertain = status === 'confirmed' || status === 'likely' || listed.length > 0;
    return isCertain && status !== 'toConfirm'
      ? { kind: 'inPlaylist', channels, channel, isGuess: false }
      : { kind: 'probable', channels, name: channel.name, isGuess: false };
  }
  if (!channel && candidates.length > 0 && index && index.byCountryKey.size > 0) {
    const found = findBroadcasters(candidates, index, country);
    if (found[0]) return { kind: 'inPlaylist', channels: found, channel: found[0], isGuess: true };
    if (status !== 'unavailable' || missing.length === 0)
      return {
        kind: 'missing',
        channels: [],
        name: fallbackBroadcasterName(candidates, country),
        isGuess: true,
      };
  }
  if (status === 'unavailable')
    return { kind: 'missing', channels: [], name: missing[0] ?? null, isGuess: false };
  return candidates[0]
    ? { kind: 'probable', channels: [], name: candidates[0].name, isGuess: false }
    : { kind: 'unannounced', channels: [], isGuess: false };
}

export const withWatch = (
  event: SportsEvent,
  index: ChannelNameIndex | null,
  country: string,
): MatchedEvent => ({
  ...event,
  watch: whereToWatch(event, index, country),
});

export const primaryChannel = ({ watch }: MatchedEvent) =>
  watch.kind === 'inPlaylist' ? watch.channel : null;

/** Channels begin their coverage about this long before the match. Until then they show something else. */
const COVERAGE_MS = 15 * MINUTE_MS;

export const canWatchNow = ({ status, startsAt, watch }: MatchedEvent, now = Date.now()) =>
  watch.channels.length > 0 &&
  (status === 'live' || (status !== 'finished' && (startsAt === null || startsAt - now <= COVERAGE_MS)));

/** The first channel that shows the event live, or else the first one. */
const recommendedChannel = (channels: readonly EventChannel[]) =>
  channels.find(({ replay }) => !replay) ?? channels[0] ?? null;

function findBroadcasters(
  hints: readonly BroadcastCandidate[],
  index: ChannelNameIndex,
  viewerCountry: string,
): EventChannel[] {
  const best = new Map<string, { name: string; streamId: number; score: number; position: number }>();
  /** However many others there are. */
  const certain = new Set<string>();
  for (const [position, hint] of hints.entries()) {
    const base = Math.min(0.95, Math.max(0.3, hint.confidence ?? 0.9 - 0.08 * position));
    for (const { entry, isLoose, isCountryConfirmed } of findChannelMatches(hint.name, index, hint.country)) {
      if (hint.isInPlaylist && !isLoose) certain.add(entry.countryKey);
      const foreignFactor = !entry.country ? 0.85 : isCountryConfirmed ? 0.9 : 0.7;
      const factor = (entry.country === viewerCountry ? 1 : foreignFactor) * (isLoose ? 0.6 : 1);
      const score = Number((base * factor).toFixed(4));
      if (score > (best.get(entry.countryKey)?.score ?? 0))
        best.set(entry.countryKey, {
          name: entry.displayName,
          streamId: entry.streamIds[0]!,
          score,
          position,
        });
    }
  }
  return [...best]
    .sort(([, a], [, b]) => b.score - a.score || a.position - b.position)
    .filter(([key], at) => at < MOST_CHANNELS || certain.has(key))
    .map(([, { name, streamId }]) => ({ name, streamId, quality: null, probable: true, replay: false }));
}

const fallbackBroadcasterName = (hints: readonly BroadcastCandidate[], viewerCountry: string) =>
  (
    hints.find(({ country }) => country && countryCodeOf(country) === viewerCountry) ??
    hints.find(({ country }) => !country) ??
    hints[0]!
  ).name;

import { useEffect, useMemo, useState } from 'react';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { useCatalogue } from '#features/catalogue';
import { useNotifier } from '#kit/use_notifier.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { useAgenda } from '../../../agenda_services.ts';
import type { CalendarEvent } from '../../../data/calendar/calendar_event.ts';

export interface BroadcastChannelMatch {
  /** As the event lists it. */
  readonly name: string;
  readonly channel: LiveChannel | null;
}

/** Pairs an event's broadcasters with the playlist's channels, in a worker, and requests their programmes. */
export function useBroadcastChannels({ iptvChannels, streamId }: CalendarEvent) {
  const { providerWork } = useAgenda();
  const { liveTv } = useCatalogue();
  const channels = useNotifier(liveTv, (live) => live.channels);
  const isLoading = useNotifier(liveTv, (live) => live.isLoading);
  // Each reload of the calendar brings a new list, mostly of the same names.
  const text = JSON.stringify([...new Set(iptvChannels)]);
  const names = useMemo<readonly string[]>(() => JSON.parse(text), [text]);
  const [result, setResult] = useState<{ names: typeof names; channels: readonly (LiveChannel | null)[] }>();
  const found = result?.names === names ? result.channels : null;

  useEffect(() => {
    if (names.length > 0 && liveTv.channels.length === 0 && !liveTv.isLoading)
      void liveTv.loadChannels({ mode: 'swr' }).catch(ignoreExpectedFailure);
  }, [liveTv, names]);

  useEffect(() => {
    if (names.length === 0 || channels.length === 0) return;
    let isCurrent = true;
    const allowed = channels.filter(({ isAdult }) => !isAdult);
    const job = {
      broadcasters: names,
      channelNames: allowed.map(({ name }) => name),
      displayNames: allowed.map(({ displayName }) => displayName),
    };
    void providerWork
      .run('findEventChannels', job)
      .catch(ignoreExpectedFailure)
      .then((positions) => {
        if (!isCurrent) return;
        const matched = names.map((_, index) => allowed[positions?.[index] ?? -1] ?? null);
        // The stream that the backend found itself stands in for the first broadcaster without a channel.
        const preferred = streamId === null ? null : liveTv.channelByStreamId(streamId);
        const gap = matched.indexOf(null);
        if (preferred && !preferred.isAdult && gap >= 0 && !matched.includes(preferred))
          matched[gap] = preferred;
        setResult({ names, channels: matched });
        void liveTv.requestEpg(matched.flatMap((channel) => channel?.streamId ?? []));
      });
    return () => {
      isCurrent = false;
    };
  }, [liveTv, providerWork, names, channels, streamId]);

  const hasChannels = channels.length > 0;
  return {
    matches: names.map(
      (name, index): BroadcastChannelMatch => ({ name, channel: (hasChannels && found?.[index]) || null }),
    ),
    isSearching: hasChannels ? found === null : isLoading,
  };
}

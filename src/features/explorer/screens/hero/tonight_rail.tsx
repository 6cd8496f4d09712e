import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  isLiveOrNear,
  parseTonight,
  type SportsEvent,
  type TonightEpisode,
  useLiveTick,
  useMinuteClock,
  useSports,
} from '#features/agenda';
import { findEpisode, useCatalogue } from '#features/catalogue';
import { linkToTitle, useLauncher } from '#features/launcher';
import { type ExplorerFeed, useMetadata } from '#features/metadata';
import { usePlaylists } from '#features/playlists';
import { useDiscoveryLayout } from '#features/posters';
import { useScreen } from '#kit/screen_context.ts';
import { useExplorer } from '../../explorer_services.ts';
import { Shelf } from '../rails/shelf.tsx';
import {
  TonightAgendaCard,
  TonightEpisodeCard,
  TonightEventCard,
  TonightQuietCard,
} from './tonight_cards.tsx';
import { useCardPlays } from './use_card_plays.ts';

type Episode = Extract<TonightEpisode, { kind: 'episode' }>;

const SIZES = {
  phone: { width: 216, height: 160, gap: 10 },
  desktop: { width: 260, height: 176, gap: 14 },
  tv: { width: 300, height: 226, gap: 24 },
};

/** A match that the backend no longer lists as live has ended with its latest score. */
const asOver = (event: SportsEvent): SportsEvent =>
  event.status === 'live' ? { ...event, status: 'finished', scores: event.liveScore } : event;

/** Brings the scores up to date while the home stays open. The feed itself is not loaded again. */
function useCurrentScores(items: readonly TonightEpisode[], isActive: boolean) {
  const { discovery } = useSports();
  const { playlists } = usePlaylists();
  const [latest, setLatest] = useState<{ of: typeof items; events: readonly SportsEvent[] }>();
  const hasScores = items.some((item) => item.kind !== 'episode' && isLiveOrNear(item.event));
  const load = async (signal: AbortSignal) => {
    const playlistId = playlists.activePlaylist?.id;
    const events = playlistId && (await discovery.fetchLiveEvents(playlistId, signal)).value;
    if (!events || signal.aborted) return;
    setLatest((previous) => {
      const before = previous?.of === items ? previous.events : [];
      const gone = before.filter(({ id }) => events.every((event) => event.id !== id));
      return { of: items, events: [...events, ...gone.map(asOver)] };
    });
  };
  useLiveTick(isActive && hasScores, (signal) => void load(signal));
  return useMemo(() => {
    if (latest?.of !== items) return items;
    return items.map((item) => {
      const event = item.kind !== 'episode' && latest.events.find(({ id }) => id === item.event.id);
      if (!event) return item;
      const { status, minute, liveScore, scores } = event;
      return { ...item, event: { ...item.event, status, minute, liveScore, scores } };
    });
  }, [items, latest]);
}

/** Tonight's matches and episodes, or the reason why there are none. */
export function TonightRail({
  feed: { tonight, tonightEmptyReason: reason },
  isActive,
}: {
  feed: Pick<ExplorerFeed, 'tonight' | 'tonightEmptyReason'>;
  isActive: boolean;
}) {
  const { t } = useTranslation();
  const size = SIZES[useDiscoveryLayout()];
  const { destinations, interactions } = useExplorer();
  const { trackCardPlay, playerFor } = useCardPlays();
  const { launching, playTonightEpisode } = useTonightEpisodes();
  const items = useCurrentScores(
    useMemo(() => parseTonight(tonight), [tonight]),
    isActive,
  );
  const now = useMinuteClock(isActive);
  if (items.length === 0 && (!reason || reason === 'no_playlist')) return null;

  const cards: (TonightEpisode | 'quiet' | 'agenda')[] = items.length > 0 ? [...items] : ['quiet'];
  if (items.every(({ kind }) => kind === 'episode')) cards.push('agenda');
  const openAgenda = () => {
    interactions.trackScreenView('tonight_agenda');
    destinations.open('nextUp');
  };
  return (
    <Shelf
      title={t('discovery.explorer.tonight')}
      subtitle={t('discovery.explorer.tonightSub')}
      items={cards}
      size={size}
    >
      {(item, position, focusNode) => {
        if (item === 'quiet') return <TonightQuietCard reason={reason} focusNode={focusNode} />;
        if (item === 'agenda') return <TonightAgendaCard onOpen={openAgenda} focusNode={focusNode} />;
        if (item.kind === 'episode')
          return (
            <TonightEpisodeCard
              item={item}
              isBusy={launching === item.id}
              onOpen={() => void playTonightEpisode(item, position)}
              focusNode={focusNode}
            />
          );
        return (
          <TonightEventCard
            item={item}
            now={now}
            onPlayChannel={playerFor('tonight', position, item.event)}
            onOpen={() => {
              trackCardPlay('tonight_agenda', position, item.event.id);
              destinations.open('nextUp');
            }}
            focusNode={focusNode}
          />
        );
      }}
    </Shelf>
  );
}

/** Plays an episode from its start, or opens its series when the playlist lacks it. */
function useTonightEpisodes() {
  const screen = useScreen();
  const { titleLinks } = useExplorer();
  const { artworkUrls } = useMetadata();
  const catalogue = useCatalogue();
  const { launcher } = useLauncher();
  const { trackCardPlay } = useCardPlays();
  const [launching, setLaunching] = useState<string | null>(null);

  async function playTonightEpisode(item: Episode, position: number) {
    const { tmdbId, seasonNumber: season, episodeNumber } = item;
    if (!tmdbId || launching !== null) return;
    trackCardPlay('tonight_episode', position, item.id);
    const rail = { name: 'tonight', position };
    const series = catalogue.series.findSeriesMatch({ tmdbId, title: item.seriesName })?.entry;
    if (!series || season === null || episodeNumber === null) {
      const posterUrl = artworkUrls.tmdb(item.posterPath, 'w500') ?? undefined;
      const title = item.seriesName ?? item.title ?? '';
      return titleLinks.open('title', { kind: 'series', tmdbId, title, posterUrl, rail });
    }
    setLaunching(item.id);
    const detail = await catalogue.series.loadSeriesInfo(series.seriesId).finally(() => setLaunching(null));
    if (!screen.isMounted()) return;
    const episode = detail && findEpisode(detail, { episodeId: -1, season, episodeNumber });
    if (!episode) return titleLinks.open('title', { ...linkToTitle(series), rail });
    await launcher.play(
      screen,
      { kind: 'episode', series, episode, detail, startPositionMs: 0 },
      { interaction: { rail: rail.name, position } },
    );
  }
  return { launching, playTonightEpisode };
}

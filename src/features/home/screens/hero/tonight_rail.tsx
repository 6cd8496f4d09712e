/*
 * Builds the home's shelf of matches and episodes for the current evening. It drops entries of
 * other evenings, brings the scores of the matches up to date and chooses a card for each entry. A
 * match plays a channel or opens its page, while an episode goes through the hook at the end,
 * which plays it or opens its series. That hook keeps the id of the episode being loaded, which
 * both shows the spinner on its card and holds back another start.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { MINUTE_MS } from '#core/days.ts';
import {
  entryOfEvent,
  isDaytime,
  isSameEvening,
  openMatchDetailPage,
  type SportsEvent,
  type TonightEpisode,
} from '#features/agenda';
import { entryOf, findEpisode, linkToTitle, useCatalogue } from '#features/catalogue';
import { useLauncher } from '#features/launcher';
import { useMetadata } from '#features/metadata';
import { useDiscoveryLayout } from '#features/posters';
import { useScreen } from '#kit/screen_context.ts';
import { useNow } from '#kit/use_now.ts';
import { useHome } from '../../home_services.ts';
import { Shelf } from '../rails/shelf.tsx';
import {
  TonightAgendaCard,
  TonightEpisodeCard,
  TonightEventCard,
  TonightQuietCard,
} from './tonight_cards.tsx';
import { useCardPlays } from './use_card_plays.ts';

type Episode = Extract<TonightEpisode, { kind: 'episode' }>;

/**
 * The television size names no gap, so Shelf receives none there.
 */
const SIZES = {
  phone: { width: 216, height: 160, gap: 10 },
  desktop: { width: 260, height: 176, gap: 14 },
  tv: { width: 300, height: 226 },
};

/** The next hours' matches and today's episodes, or the reason why there are none. */
export function TonightRail({
  tonight,
  reason,
  withScore,
}: {
  tonight: readonly TonightEpisode[];
  reason: string | null;
  withScore: (match: SportsEvent) => SportsEvent;
}) {
  const { t } = useTranslation();
  const screen = useScreen();
  const size = SIZES[useDiscoveryLayout()];
  const { destinations, interactions } = useHome();
  const { trackCardPlay, playerFor } = useCardPlays();
  const { launching, playTonightEpisode } = useTonightEpisodes();
  // One value serves the evening filter, the wording for day or evening and the countdowns on the
  // cards, so they agree within a render.
  const now = useNow(MINUTE_MS);
  const isDay = isDaytime(now);
  // The feed may be from yesterday.
  const items = tonight
    .filter(({ startsAt }) => startsAt === null || isSameEvening(startsAt, now))
    .map((item) => (item.kind === 'episode' ? item : { ...item, event: withScore(item.event) }));
  // An empty rail stays only if there is a reason to explain, and a lacking playlist does not
  // count as one. The return has to come after the hooks, which React needs to run in the same
  // order on each render.
  if (items.length === 0 && (!reason || reason === 'no_playlist')) return null;

  // The two words stand among the entries so that Shelf gets a single list. They also serve as
  // their own keys.
  const cards: (TonightEpisode | 'quiet' | 'agenda')[] = items.length > 0 ? [...items] : ['quiet'];
  // This also holds for an empty list, so the agenda card follows the quiet card as well as a list
  // of nothing but episodes. One match is enough to leave it out: an episode and a match give two
  // cards, two episodes give three.
  if (items.every(({ kind }) => kind === 'episode')) cards.push('agenda');
  const openAgenda = () => {
    interactions.trackScreenView('tonight_agenda');
    destinations.open('nextUp');
  };
  return (
    <Shelf
      title={t(isDay ? 'discovery.agenda.bucket.today' : 'discovery.explorer.tonight')}
      subtitle={t('discovery.explorer.tonightSub')}
      items={cards}
      keyOf={(card) => (typeof card === 'string' ? card : card.id)}
      size={size}
    >
      {(item, position, focusNode) => {
        // The words are handled first, which leaves only real entries when kind is read below.
        if (item === 'quiet') return <TonightQuietCard reason={reason} isDay={isDay} focusNode={focusNode} />;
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
              void openMatchDetailPage(screen, { entry: entryOfEvent(item.event) });
            }}
            focusNode={focusNode}
          />
        );
      }}
    </Shelf>
  );
}

/** Plays an episode from where the viewer left it, or opens its series when the playlist lacks it. */
function useTonightEpisodes() {
  const screen = useScreen();
  const { titleLinks } = useHome();
  const { artworkUrls } = useMetadata();
  const catalogue = useCatalogue();
  const { launcher } = useLauncher();
  const { trackCardPlay } = useCardPlays();
  const [launching, setLaunching] = useState<string | null>(null);

  async function playTonightEpisode(item: Episode, position: number) {
    const { tmdbId, seasonNumber: season, episodeNumber } = item;
    if (!tmdbId || launching !== null) return;
    // Comes after the check above, so that an ignored tap is not reported.
    trackCardPlay('tonight_episode', position, item.id);
    const rail = { name: 'tonight', position };
    const wanted = {
      kind: 'series',
      tmdbId,
      title: item.seriesName,
      isOwn: true,
      sameKindOnly: true,
    } as const;
    const series = entryOf(catalogue.catalogueMatcher.find(wanted));
    // Without a certain series in the catalogue, or without both numbers, no exact episode can be
    // looked up. The series page then opens from what the feed knows about it.
    if (series?.kind !== 'series' || season === null || episodeNumber === null) {
      const posterUrl = artworkUrls.tmdb(item.posterPath, 'w500') ?? undefined;
      const title = item.seriesName ?? item.title ?? '';
      return titleLinks.open('title', { kind: 'series', tmdbId, title, posterUrl, rail });
    }
    setLaunching(item.id);
    // Cleared on failure as well, since a leftover id would block every later start.
    const detail = await catalogue.series.load(series.id, { series }).finally(() => setLaunching(null));
    // The viewer may have left while the series was loading, and nothing should open then.
    if (!screen.isMounted()) return;
    const episode = detail && findEpisode(detail, { episodeId: -1, season, episodeNumber });
    // The series can be listed while this episode is not. Its page then opens through the
    // catalogue entry and not through the feed's data.
    if (!episode) return titleLinks.open('title', { ...linkToTitle(series), rail });
    await launcher.play(
      screen,
      { kind: 'episode', series, episode, detail },
      { interaction: { rail: rail.name, position } },
    );
  }
  return { launching, playTonightEpisode };
}

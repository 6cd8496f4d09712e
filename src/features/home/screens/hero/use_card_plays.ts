/*
 * Sends a report for a card and, for matches, wraps the playing of a channel so that the report
 * goes first. The source becomes part of the reported screen, so tonight is sent as tonight_play.
 */
import { type EventChannel, type SportsEvent, useEventPlayback } from '#features/agenda';
import { useHome } from '../../home_services.ts';

type CardSource = 'live_hero' | 'tonight' | 'tonight_agenda' | 'tonight_episode';

/** Reports what the viewer starts from the live hero and from tonight's cards. */
export function useCardPlays() {
  const { interactions } = useHome();
  const { playEventChannel } = useEventPlayback();
  const trackCardPlay = (source: CardSource, position: number, eventId: string) =>
    interactions.trackInteraction({
      tmdbId: 0,
      interactionType: 'SCREEN_VIEW',
      mediaType: 'MOVIE',
      metadata: { screen: `${source}_play`, position, eventId },
    });
  return {
    trackCardPlay,
    // Called in two steps, because the channel may only be known once the viewer has chosen one.
    playerFor: (source: CardSource, position: number, event: SportsEvent) => (channel: EventChannel) => {
      trackCardPlay(source, position, event.id);
      playEventChannel(channel);
    },
  };
}

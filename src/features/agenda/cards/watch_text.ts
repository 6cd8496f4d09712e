import type { TFunction } from 'i18next';
import { formatLine } from '#kit/theme/formats.ts';
import type { MatchedEvent, WhereToWatch } from '../data/channels/where_to_watch.ts';

/** Says in one line where an event can be watched. */
export function watchText(t: TFunction, watch: WhereToWatch) {
  switch (watch.kind) {
    case 'inPlaylist': {
      const text = t('discovery.live.inPlaylist', { channel: watch.channel.name });
      return formatLine([text, watch.isGuess && t('discovery.live.probableTag')]);
    }
    case 'probable':
      return t('discovery.agenda.probably', { channel: watch.name });
    case 'missing':
      if (watch.name === null) return t('discovery.agenda.notInPlaylist');
      return watch.isGuess
        ? t('discovery.live.probablyNotInPlaylist', { channel: watch.name })
        : t('discovery.agenda.notInPlaylistNamed', { channel: watch.name });
    case 'unannounced':
      return t('discovery.agenda.announcedLater');
  }
}

export const channelStatusText = (t: TFunction, { watch }: MatchedEvent) => watchText(t, watch);

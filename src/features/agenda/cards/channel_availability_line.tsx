import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import {
  type AgendaChannelLine,
  distinctCandidateNames,
  distinctChannelOptions,
  isGuessedBroadcast,
  recommendedChannel,
} from '../data/event_presentation.ts';
import type { SportsEvent } from '../data/records.ts';
import styles from './channel_availability_line.module.css';
import { ChannelLogoBox } from './crests.tsx';

interface ChannelAvailabilityLineProps {
  event: SportsEvent;
  action: AgendaChannelLine;
  fontSize: number;
  /** The line sits on a coloured card. */
  onDark?: boolean;
  maxLines?: 1 | 2;
}

/** Says where an event can be watched. Renders nothing when there is nothing to say. */
export function ChannelAvailabilityLine({
  event,
  action,
  fontSize,
  onDark = false,
  maxLines = 2,
}: ChannelAvailabilityLineProps) {
  const { t } = useTranslation();
  const line = (text: ReactNode, leading?: ReactNode) => (
    <span
      className={styles.line}
      data-action={action}
      data-on-dark={onDark || undefined}
      style={{ fontSize: tvScaled(fontSize) }}
    >
      {leading}
      <span className={styles.text} style={{ WebkitLineClamp: maxLines }}>
        {text}
      </span>
    </span>
  );
  if (action === 'none') return null;
  if (action === 'announcedLater')
    return line(t('discovery.agenda.announcedLater'), <AppIcon glyph="time" size="1.15em" />);
  if (action === 'missing') {
    const channel = event.broadcast?.missing[0];
    if (!channel) return line(t('discovery.agenda.notInPlaylist'));
    const key = isGuessedBroadcast(event)
      ? 'discovery.live.probablyNotInPlaylist'
      : 'discovery.agenda.notInPlaylistNamed';
    return line(t(key, { channel }));
  }

  const channel = recommendedChannel(distinctChannelOptions(event));
  const name = channel?.name ?? distinctCandidateNames(event)[0];
  if (!name) return null;
  const logo = channel && (
    <ChannelLogoBox streamId={channel.streamId} width={fontSize * 1.75} height={fontSize * 1.25} />
  );
  if (action === 'probable' || !channel) return line(t('discovery.agenda.probably', { channel: name }), logo);
  return line(
    <>
      <bdi className={styles.channel}>{name}</bdi>
      <span className={styles.good}> · {t('discovery.agenda.inPlaylistShort')}</span>
      {isGuessedBroadcast(event) && ` · ${t('discovery.live.probableTag')}`}
    </>,
    logo,
  );
}

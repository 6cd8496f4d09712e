/*
 * Renders one line telling where an event can be watched, with an icon or a channel logo in front.
 * The `kind` of `watch` selects the form: a clock while nothing is announced, the channel's name
 * with a mark when it is in the playlist, and the text from `watchText` otherwise. All of them
 * share one wrapper, which sets the font size and the line limit.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { WhereToWatch } from '../data/channels/where_to_watch.ts';
import styles from './channel_availability_line.module.css';
import { ChannelLogoBox } from './crests.tsx';
import { watchText } from './watch_text.ts';

interface ChannelAvailabilityLineProps {
  watch: WhereToWatch | undefined;
  fontSize: number;
  /** The line sits on a coloured card. */
  onDark?: boolean;
  maxLines?: 1 | 2;
}

/** Says where an event can be watched. Renders nothing when there is nothing to say. */
export function ChannelAvailabilityLine({
  watch,
  fontSize,
  onDark = false,
  maxLines = 2,
}: ChannelAvailabilityLineProps) {
  const { t } = useTranslation();
  const line = (text: ReactNode, leading?: ReactNode) => (
    <span
      className={styles.line}
      data-kind={watch?.kind}
      data-on-dark={onDark || undefined}
      style={{ fontSize: tvScaled(fontSize) }}
    >
      {leading}
      <span className={styles.text} style={{ WebkitLineClamp: maxLines }}>
        {text}
      </span>
    </span>
  );
  // Has to stay below the hook, which must run on each render even when nothing is shown.
  if (!watch) return null;
  if (watch.kind === 'unannounced') return line(watchText(t, watch), <AppIcon glyph="time" size="1.15em" />);
  // Takes the first channel in either case. An empty list leaves it undefined, and the line then
  // has no logo.
  const [channel] = watch.kind === 'inPlaylist' ? [watch.channel] : watch.channels;
  // The logo grows with the text: a font size of 16 gives a box of 28 by 20.
  const logo = channel && (
    <ChannelLogoBox streamId={channel.streamId} width={fontSize * 1.75} height={fontSize * 1.25} />
  );
  if (watch.kind !== 'inPlaylist') return line(watchText(t, watch), logo);
  return line(
    <>
      <bdi className={styles.channel}>{watch.channel.name}</bdi>
      <i className={styles.good} role="img" aria-label={t('discovery.agenda.inPlaylistShort')} />
      {watch.isGuess && ` · ${t('discovery.live.probableTag')}`}
    </>,
    logo,
  );
}

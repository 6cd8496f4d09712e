import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { LivePulseDot } from '#kit/painters/live_pulse_dot.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import { AgendaPoster } from '../../cards/agenda_vod_card.tsx';
import { calendarItemStatus, calendarItemTitle } from '../../cards/calendar_item_texts.ts';
import { CrestPair } from '../../cards/crests.tsx';
import { CalendarKindBadge, LiveProgressBar } from '../../cards/small_views.tsx';
import { watchText } from '../../cards/watch_text.ts';
import type { CalendarAgendaItem } from '../../data/calendar_agenda_item.ts';
import { type MatchedEntry, primaryChannel } from '../../data/channels/where_to_watch.ts';
import {
  competitionText,
  followedReason,
  hasAlert,
  kickoffText,
  liveMinute,
  liveProgress,
  matchTitle,
  scoreText,
} from '../../data/event_presentation.ts';
import type { AgendaContent } from '../agenda_model.ts';
import type { AgendaListItem } from '../agenda_sections.ts';
import styles from './agenda_row.module.css';

interface AgendaRowProps {
  item: AgendaListItem;
  content: AgendaContent;
  isSelected: boolean;
  onTap: () => void;
}

/** A row of the wide agenda. */
export const AgendaRow = ({ item: { entry, title }, content, isSelected, onTap }: AgendaRowProps) => (
  <button
    type="button"
    className={styles.row}
    data-status={entry?.event.status}
    aria-pressed={isSelected}
    onClick={onTap}
  >
    {!entry ? (
      <TitleCells item={title} />
    ) : entry.event.status === 'live' ? (
      <LiveCells entry={entry} content={content} />
    ) : (
      <MatchCells entry={entry} content={content} />
    )}
  </button>
);

type CellsProps = { entry: MatchedEntry; content: AgendaContent };

/** Competition, channel and the follow that brought the entry, on one line. */
function agendaMetaLine(t: TFunction, entry: MatchedEntry) {
  const { event } = entry;
  const { watch } = event;
  const name = followedReason(entry);
  const channel =
    watch.kind === 'inPlaylist'
      ? `${watch.channel.name}${watch.isGuess ? ` (${t('discovery.live.probableTag')})` : ''}`
      : event.status !== 'finished' && watch.kind !== 'unannounced' && watchText(t, watch);
  return formatLine([competitionText(t, event), channel, name && t('discovery.agenda.youFollow', { name })]);
}

function MatchCells({ entry, content }: CellsProps) {
  const { t } = useTranslation();
  const { event } = entry;
  const alertOn = hasAlert(entry, content.follows);
  return (
    <>
      <span className={styles.time}>{kickoffText(event)}</span>
      <CrestPair event={event} size={32} gap={-6} />
      <Texts title={matchTitle(event, scoreText(event))} subtitle={agendaMetaLine(t, entry)} />
      {event.status === 'finished' ? (
        <small>{t('discovery.agenda.finished')}</small>
      ) : (
        <AppIcon
          glyph={alertOn ? 'reminderOn' : 'reminderOff'}
          size={18}
          colour={alertOn ? 'var(--light-accent-colour)' : 'var(--muted-text-colour)'}
        />
      )}
    </>
  );
}

function LiveCells({ entry, content }: CellsProps) {
  const { t } = useTranslation();
  const { event } = entry;
  const minute = liveMinute(event);
  const channel = primaryChannel(event);
  const progress = liveProgress(event, content.now);
  return (
    <>
      <span className={styles.minute}>
        <LivePulseDot size={8} />
        <bdi>{minute === null ? t('discovery.live.badgeLive') : `${minute}'`}</bdi>
      </span>
      <CrestPair event={event} size={32} gap={-6} />
      <Texts
        title={matchTitle(event, scoreText(event, false))}
        subtitle={
          channel
            ? formatLine([channel.name, t('discovery.agenda.inPlaylistShort')])
            : agendaMetaLine(t, entry)
        }
      />
      <span className={styles.pill}>{t('discovery.live.badgeLive')}</span>
      {progress !== null && (
        <span className={styles.progress}>
          <LiveProgressBar progress={progress} height={3} />
        </span>
      )}
    </>
  );
}

function TitleCells({ item }: { item: CalendarAgendaItem }) {
  const { t } = useTranslation();
  const status = calendarItemStatus(t, item);
  return (
    <>
      <span className={styles.time}>
        <CalendarKindBadge kind={item.kind} />
      </span>
      <AgendaPoster address={item.posterUrl} width={34} height={50} radius={6} />
      <Texts
        title={calendarItemTitle(t, item)}
        subtitle={status.text}
        colour={item.kind === 'star' ? undefined : status.colour}
      />
      <AppIcon
        glyph={item.available ? 'checkCircle' : 'expected'}
        size={18}
        colour="var(--muted-text-colour)"
      />
    </>
  );
}

const Texts = ({
  title,
  subtitle,
  colour,
}: {
  title: string;
  subtitle: string;
  colour?: string | undefined;
}) => (
  <span className={styles.texts}>
    <b>
      <bdi>{title}</bdi>
    </b>
    <span style={colour ? { color: colour, fontWeight: 600 } : undefined}>{subtitle}</span>
  </span>
);

import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { startOfDay } from '#core/days.ts';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AgendaDayHeader } from '#kit/pressable/small_views.tsx';
import { AgendaSkeleton } from '#kit/skeletons/skeletons.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { AgendaLiveCard } from '../../cards/agenda_live_card.tsx';
import { AgendaMatchCard } from '../../cards/agenda_match_card.tsx';
import { AgendaVodCard } from '../../cards/agenda_vod_card.tsx';
import { AgendaTimeColumn, CalendarKindBadge } from '../../cards/small_views.tsx';
import type { WhereToWatch } from '../../data/channels/where_to_watch.ts';
import { type AgendaBucketKey, isMultiDaySection } from '../../data/days.ts';
import { hasAlert } from '../../data/event_presentation.ts';
import type { AgendaContent, AgendaLayoutProps } from '../agenda_model.ts';
import {
  type AgendaListItem,
  type AgendaSection,
  agendaFilterOptions,
  groupAgendaSections,
  isLiveEntry,
  watchLines,
} from '../agenda_sections.ts';
import { AgendaErrorView } from './agenda_parts.tsx';
import styles from './agenda_section_list.module.css';

/** The sections under the viewer's filter, which is dropped when its option disappears. */
export function useFilteredSections({ status, entries, titles, now }: AgendaContent) {
  const [filter, setFilter] = useState<string | null>(null);
  const options = useMemo(
    () => (status === 'ready' ? agendaFilterOptions(entries, titles) : []),
    [status, entries, titles],
  );
  if (filter !== null && !options.includes(filter)) setFilter(null);
  const sections = useMemo(
    () => (status === 'ready' ? groupAgendaSections(entries, now, titles, filter) : []),
    [status, entries, now, titles, filter],
  );
  return { sections, filterBar: { options, filter, onChange: setFilter } };
}

interface AgendaSectionListProps extends AgendaLayoutProps {
  sections: readonly AgendaSection[];
  tvLayout?: boolean;
}

export function AgendaSectionList({ content, actions, sections, tvLayout = false }: AgendaSectionListProps) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  if (content.status === 'loading') return <AgendaSkeleton tv={tvLayout} />;
  if (content.status === 'failed') return <AgendaErrorView onRetry={actions.reload} />;
  if (sections.length === 0)
    return <p className={styles.nothing}>{t('discovery.agenda.nothingForFilter')}</p>;

  const rows = sections.flatMap(({ items }) => items);
  const lines = watchLines(sections);
  const agendaSectionLabel = (key: AgendaBucketKey) => {
    const label = t(`discovery.agenda.bucket.${key}`);
    if (key !== 'today' && key !== 'tomorrow') return label;
    return `${label} · ${formatDateLocalized('EEEE d', new Date(startOfDay(content.now, key === 'today' ? 0 : 1)))}`;
  };
  return sections.map(({ key, items }) => (
    <section
      key={key}
      className={styles.section}
      data-section={key}
      data-tv={tvLayout || undefined}
      aria-label={t(`discovery.agenda.bucket.${key}`)}
    >
      <AgendaDayHeader
        title={agendaSectionLabel(key)}
        tvLayout={tvLayout}
        liveCount={items.filter(isLiveEntry).length}
      />
      {items.map((item) => (
        <PressableSurface
          key={item.key}
          shape="list"
          showRing
          cornerRadius={(isLiveEntry(item) ? 16 : 14) + (tvLayout ? 4 : 0)}
          autofocus={item === rows[0]}
          onTap={() =>
            item.entry ? actions.onAgendaEntryTap(item.entry) : actions.openCalendarAgendaItem(item.title)
          }
        >
          {() => (
            <RowFace
              item={item}
              watch={lines.get(item.key)}
              showDay={isMultiDaySection(key)}
              tvLayout={tvLayout}
              content={content}
            />
          )}
        </PressableSurface>
      ))}
    </section>
  ));
}

interface RowFaceProps {
  item: AgendaListItem;
  watch: WhereToWatch | undefined;
  showDay: boolean;
  tvLayout: boolean;
  content: AgendaContent;
}

function RowFace({ item, watch, showDay, tvLayout, content: { now, follows } }: RowFaceProps) {
  const { entry, title } = item;
  if (entry && isLiveEntry(item))
    return <AgendaLiveCard entry={entry} watch={watch} tvLayout={tvLayout} now={now} />;
  const layout = { showDay, tvLayout, showTimeColumn: !tvLayout };
  return (
    <div className={tvLayout ? styles.tvRow : styles.row}>
      {tvLayout && (
        <span className={styles.dateTile}>
          <AgendaTimeColumn
            date={item.date}
            showDay={showDay}
            replacement={title && <CalendarKindBadge kind={title.kind} large />}
            tvLayout
          />
        </span>
      )}
      {entry ? (
        <AgendaMatchCard entry={entry} watch={watch} alertOn={hasAlert(entry, follows)} {...layout} />
      ) : (
        <AgendaVodCard item={title} {...layout} />
      )}
    </div>
  );
}

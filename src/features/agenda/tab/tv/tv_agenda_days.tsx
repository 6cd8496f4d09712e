import type { TFunction } from 'i18next';
import { type RefObject, useLayoutEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { startOfDay } from '#core/days.ts';
import { scrollDown } from '#kit/focus/ensure_visible.ts';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import type { ListFocus } from '#kit/focus/list_focus.ts';
import { TvFocusList, TvFocusScope, useListFocus } from '#kit/focus/tv_focus_list.tsx';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { useKeyActions } from '../../cards/tv/tv_hints.tsx';
import shared from '../../cards/tv/tv_sports.module.css';
import { isMultiDaySection, isNightTime } from '../../data/days.ts';
import { type AgendaSection, isLiveEntry, watchLines } from '../agenda_sections.ts';
import styles from './tv_agenda.module.css';
import { AgendaMatchRow, AgendaNextUpRow } from './tv_agenda_rows.tsx';

interface TvAgendaDaysProps {
  sections: readonly AgendaSection[];
  filter: string | null;
  now: number;
  rows: ListFocus;
  scroller: RefObject<HTMLDivElement | null>;
  onFollowMore: () => void;
}

/** Rows further than this from the focused one load no pictures. */
const PICTURE_REACH = 8;
const SCROLL_MS = 150;
/** The part of the list's height that stays free for the key hints. */
const HINTS_SHARE = 0.12;

const agendaSectionTitle = (t: TFunction, { key, items }: AgendaSection) =>
  key === 'tonight' && items.every(({ date }) => isNightTime(date))
    ? t('discovery.agenda.night')
    : t(`discovery.agenda.bucket.${key}`);

/** The day rail and the list of rows beside it. */
export function TvAgendaDays({ sections, filter, now, rows, scroller, onFollowMore }: TvAgendaDaysProps) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const rail = useListFocus();
  const [currentKey, setCurrentKey] = useState<string | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another filter starts at the top
  useLayoutEffect(() => {
    setCurrentKey(null);
    scroller.current!.scrollTop = 0;
  }, [filter, scroller]);

  const items = sections.flatMap((section) => section.items);
  const indexOf = new Map(items.map(({ key }, index) => [key, index]));
  const currentRow = indexOf.get(currentKey ?? '') ?? 0;
  const dayOf = (index: number) => sections.findIndex((section) => section.items.includes(items[index]!));
  const firstRowOf = (day: number) => indexOf.get(sections[day]?.items[0]?.key ?? '') ?? 0;
  const lines = watchLines(sections);

  /** The first row of a day brings its heading to the top. Any other row is only brought into view. */
  function showRow(index: number) {
    // Left and Right lead from a row to its day, and from a day to its first row.
    rows.currentIndex = index;
    rail.currentIndex = dayOf(index);
    setCurrentKey(items[index]!.key);
    const view = scroller.current!;
    const row = rows.items[index]!;
    const frame = view.getBoundingClientRect();
    const { top, bottom } = row.getBoundingClientRect();
    // The very first row shows the list from its beginning, from where Back leaves the page.
    if (index === 0) return scrollDown(view, { top: view.scrollTop }, 0, SCROLL_MS);
    const distance = sections.some((_, day) => firstRowOf(day) === index)
      ? row.closest('section')!.getBoundingClientRect().top - frame.top
      : Math.min(top - frame.top, Math.max(0, bottom - frame.bottom + frame.height * HINTS_SHARE));
    scrollDown(view, { top: view.scrollTop }, view.scrollTop + distance, SCROLL_MS);
  }

  function headingOf(section: AgendaSection) {
    const days = ['today', 'tomorrow'].indexOf(section.key);
    const title = agendaSectionTitle(t, section);
    return days < 0 ? title : `${title} · ${formatDateLocalized('EEEE d', new Date(startOfDay(now, days)))}`;
  }
  return (
    <div className={styles.days}>
      <div data-focus-column>
        <TvFocusScope>
          <TvFocusList
            axis="vertical"
            focus={rail}
            onFocusChange={(day) => day < sections.length && showRow(firstRowOf(day))}
            className={styles.rail}
          >
            {sections.map((section, day) => (
              <DayEntry
                key={section.key}
                section={section}
                isSelected={day === dayOf(currentRow)}
                onActivate={() => rows.requestFocus()}
              />
            ))}
            <hr />
            <FollowEntry onActivate={onFollowMore} />
          </TvFocusList>
        </TvFocusScope>
      </div>
      <div className={styles.list} ref={scroller} data-scrolls-itself="" data-focus-column="">
        <TvFocusList axis="vertical" focus={rows} onFocusChange={showRow}>
          {sections.map((section) => (
            <section key={section.key} aria-label={agendaSectionTitle(t, section)}>
              <h2 className={shared.eyebrow}>{headingOf(section)}</h2>
              {section.items.map(({ key, entry, title }) => {
                const index = indexOf.get(key)!;
                const row = {
                  autofocus: index === 0,
                  showDay: isMultiDaySection(section.key),
                  showsPictures: Math.abs(index - currentRow) <= PICTURE_REACH,
                };
                return entry ? (
                  <AgendaMatchRow key={key} {...row} entry={entry} watch={lines.get(key)} now={now} />
                ) : (
                  <AgendaNextUpRow key={key} {...row} item={title} />
                );
              })}
            </section>
          ))}
        </TvFocusList>
      </div>
    </div>
  );
}

function DayEntry({
  section,
  isSelected,
  onActivate,
}: {
  section: AgendaSection;
  isSelected: boolean;
  onActivate: () => void;
}) {
  const { t } = useTranslation();
  const keys = useKeyActions(useFocusNode(), {
    ok: { text: t('tvV2.agenda.hintSeeDay'), run: onActivate },
    upDown: t('tvV2.agenda.hintDays'),
  });
  return (
    <TvFocusable variant="row" {...keys}>
      {(focused) => (
        <div className={styles.day} data-state={focused ? 'focused' : isSelected ? 'selected' : undefined}>
          <span>{agendaSectionTitle(t, section)}</span>
          {section.items.some(isLiveEntry) && <i />}
          <small>{section.items.length}</small>
        </div>
      )}
    </TvFocusable>
  );
}

function FollowEntry({ onActivate }: { onActivate: () => void }) {
  const { t } = useTranslation();
  const keys = useKeyActions(useFocusNode(), {
    ok: { text: t('tvV2.agenda.hintFollow'), run: onActivate },
  });
  return (
    <TvFocusable variant="row" {...keys}>
      {(focused) => (
        <div className={styles.day} data-state={focused ? 'focused' : 'action'}>
          <AppIcon glyph="add" size="1.2em" />
          <span>{t('discovery.agenda.followSomethingElse')}</span>
        </div>
      )}
    </TvFocusable>
  );
}

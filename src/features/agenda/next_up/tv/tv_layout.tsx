import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { startOfDay } from '#core/days.ts';
import { TvFocusList, TvFocusScope, useTvFocusSectionChain } from '#kit/focus/tv_focus_list.tsx';
import { CardForEvent } from '../cards/card_for_event.tsx';
import { CountryFlagButton } from '../country/country_flag_button.tsx';
import styles from '../next_up.module.css';
import { CALENDAR_FILTERS } from '../next_up_list.ts';
import { dayOpacity, NextUpFilterBar, NextUpLiveBadge, NextUpSectionHeader } from '../next_up_parts.tsx';
import { NextUpEmptyState } from '../next_up_states.tsx';
import { useEventLabels } from '../use_event_labels.ts';
import type { NextUp } from '../use_next_up.ts';
import { NextUpHeroCard } from './next_up_hero_card.tsx';

export function TvLayout({ nextUp }: { nextUp: NextUp }) {
  const chain = useTvFocusSectionChain();
  return (
    <TvFocusScope chain={chain}>
      <NextUpTvHeader nextUp={nextUp} />
      <div className={styles.content}>
        <div ref={nextUp.list} className={styles.list}>
          {nextUp.days.size > 0 ? <NextUpTvList nextUp={nextUp} /> : <NextUpEmptyState nextUp={nextUp} />}
        </div>
      </div>
    </TvFocusScope>
  );
}

function NextUpTvHeader({ nextUp }: { nextUp: NextUp }) {
  const { t } = useTranslation();
  return (
    <TvFocusList section={0} itemCount={CALENDAR_FILTERS.length + 1} className={styles.header}>
      {(nodeAt) => (
        <>
          <h1>{t('navigation.nextUp')}</h1>
          <NextUpLiveBadge count={nextUp.liveCount} />
          <NextUpFilterBar nextUp={nextUp} nodeAt={nodeAt} />
          <CountryFlagButton
            onCountryChanged={nextUp.scrollListToTop}
            focusNode={nodeAt(CALENDAR_FILTERS.length)}
          />
        </>
      )}
    </TvFocusList>
  );
}

/** Today's first event as a hero, if the list begins today, and then a row for each day. */
function NextUpTvList({ nextUp: { days, filter } }: { nextUp: NextUp }) {
  const labels = useEventLabels();
  const [first] = days;
  const hero = first?.[0] === startOfDay(labels.now) ? first[1][0] : undefined;
  const rows = [...days]
    .map(([day, events]) => ({ day, events: events.filter((event) => event !== hero) }))
    .filter(({ events }) => events.length > 0);
  // Cards that appear because a filter was chosen must not take the focus from its chip.
  const [firstFilter] = useState(filter);
  const autofocus = filter === firstFilter;
  return (
    <>
      {hero && (
        <TvFocusList section={1} itemCount={1}>
          {(nodeAt) => <NextUpHeroCard event={hero} focusNode={nodeAt(0)} autofocus={autofocus} />}
        </TvFocusList>
      )}
      {rows.map(({ day, events }, row) => (
        <section key={day} style={{ opacity: dayOpacity(row) }}>
          <NextUpSectionHeader text={`${labels.nextUpDayLabel(day)}  (${events.length})`} />
          <TvFocusList section={row + 2} itemCount={events.length} className={styles.tvRow}>
            {(nodeAt) =>
              events.map((event, index) => (
                <CardForEvent
                  key={event.id}
                  event={event}
                  density="compact"
                  focusNode={nodeAt(index)}
                  autofocus={autofocus && !hero && row === 0 && index === 0}
                />
              ))
            }
          </TvFocusList>
        </section>
      ))}
    </>
  );
}

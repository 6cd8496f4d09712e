import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { startOfDay } from '#core/days.ts';
import { TvFocusList, TvFocusScope } from '#kit/focus/tv_focus_list.tsx';
import { CardForEvent } from '../cards/card_for_event.tsx';
import { CountryFlagButton } from '../country/country_flag_button.tsx';
import styles from '../next_up.module.css';
import { dayOpacity, NextUpFilterBar, NextUpLiveBadge, NextUpSectionHeader } from '../next_up_parts.tsx';
import { NextUpEmptyState } from '../next_up_states.tsx';
import { useEventLabels } from '../use_event_labels.ts';
import type { NextUp } from '../use_next_up.ts';
import { NextUpHeroCard } from './next_up_hero_card.tsx';

export function TvLayout({ nextUp }: { nextUp: NextUp }) {
  return (
    <TvFocusScope>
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
    <TvFocusList className={styles.header}>
      <h1>{t('navigation.nextUp')}</h1>
      <NextUpLiveBadge count={nextUp.liveCount} />
      <NextUpFilterBar nextUp={nextUp} />
      <CountryFlagButton onCountryChanged={nextUp.scrollListToTop} />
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
        <TvFocusList>
          <NextUpHeroCard event={hero} autofocus={autofocus} />
        </TvFocusList>
      )}
      {rows.map(({ day, events }, row) => (
        <section key={day} style={{ opacity: dayOpacity(row) }}>
          <NextUpSectionHeader text={`${labels.nextUpDayLabel(day)}  (${events.length})`} />
          <TvFocusList className={styles.tvRow}>
            {events.map((event, index) => (
              <CardForEvent
                key={event.id}
                event={event}
                density="compact"
                autofocus={autofocus && !hero && row === 0 && index === 0}
              />
            ))}
          </TvFocusList>
        </section>
      ))}
    </>
  );
}

import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { formatClock } from '#core/days.ts';
import { useCrests } from '../../agenda_services.ts';
import { EventCrest, SportsImage } from '../../cards/crests.tsx';
import { TvCompetitionMark, TvStatusTag } from '../../cards/tv/tv_blocks.tsx';
import { countdownLabel, joinParts, matchHeaderColors } from '../../cards/tv/tv_presentation.ts';
import shared from '../../cards/tv/tv_sports.module.css';
import type { MatchDetail, SportsEvent } from '../../data/records.ts';
import { capitalizeFirst, shortTeamName } from '../../data/sports_names.ts';
import { FormResults } from '../form_results.tsx';
import { matchFacts } from '../match_presentation.ts';
import styles from './tv_match.module.css';

interface MatchProps {
  event: SportsEvent;
  detail: MatchDetail | null;
}

export function TvLiveTag() {
  const { t } = useTranslation();
  return (
    <TvStatusTag
      label={t('tvV2.agenda.live')}
      textColour="#fff"
      background="var(--live-colour)"
      height={26}
      sideInset={10}
      dot
    />
  );
}

export function TvMatchHeader({ event, detail }: MatchProps) {
  const { t, i18n } = useTranslation();
  const { competition, competitionLogo, score, minute, kickoff } = matchFacts(t, useCrests(), event, detail);
  const { home, away, status } = event;
  const side = (picture: ReactNode, name: string) => (
    <div className={styles.team}>
      {picture}
      <h2 dir="auto">{name}</h2>
    </div>
  );
  return (
    <header className={styles.header} style={{ '--colours': matchHeaderColors(event).join(', ') }}>
      <div className={styles.competition}>
        {competitionLogo && <SportsImage address={competitionLogo} width={24} />}
        {joinParts(competition, detail?.round, detail?.venue)}
      </div>
      <div className={styles.teams}>
        {home && away
          ? side(<EventCrest event={event} side="home" size={112} />, shortTeamName(home))
          : side(<TvCompetitionMark event={event} size={112} />, shortTeamName(event.title, 'competition'))}
        <div className={styles.centre}>
          <strong>{score ?? (kickoff === null ? '–' : formatClock(kickoff))}</strong>
          {status === 'live' ? (
            <p className={styles.live}>
              <TvLiveTag />
              {minute !== null && <bdi>{minute}'</bdi>}
            </p>
          ) : (
            <p className={shared.soft}>
              {status === 'finished'
                ? t('discovery.agenda.finished')
                : kickoff !== null && countdownLabel({ t, language: i18n.language }, kickoff, Date.now())}
            </p>
          )}
        </div>
        {home && away && side(<EventCrest event={event} side="away" size={112} />, shortTeamName(away))}
      </div>
    </header>
  );
}

/** The column beside the channels. Its children go below the facts. */
export function TvMatchFacts({
  event,
  detail,
  isLoaded,
  children,
}: MatchProps & { isLoaded: boolean; children: ReactNode }) {
  const { t } = useTranslation();
  const kickoff = detail?.kickoff ?? event.startsAt;
  const lastFive = (side: 'home' | 'away', team: string) => (
    <div className={styles.form}>
      <span className={shared.oneLine}>{t('tvV2.agenda.lastFive', { team: shortTeamName(team) })}</span>
      {isLoaded ? (
        <FormResults results={detail?.[`${side}Form`] ?? []} />
      ) : (
        <i className={styles.formPlaceholder} />
      )}
    </div>
  );
  return (
    <section className={styles.column}>
      <h3 className={shared.eyebrow}>{t('tvV2.agenda.beforeMatch')}</h3>
      <div className={`${styles.facts} ${shared.soft}`}>
        {event.home && event.away && (
          <>
            {lastFive('home', event.home)}
            {lastFive('away', event.away)}
            <hr />
          </>
        )}
        {joinParts(
          kickoff !== null && capitalizeFirst(t('discovery.match.kickoffAt', { time: formatClock(kickoff) })),
          detail?.referee && t('discovery.match.refereeNamed', { name: detail.referee }),
        )}
      </div>
      {children}
    </section>
  );
}

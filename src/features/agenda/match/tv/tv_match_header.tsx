/*
 * Draws the top of a match page on television and the column of facts beside the channels. Both
 * parts get the match and its facts from the caller, so nothing is fetched here. The middle of the
 * header follows the status: a live match gets the tag with its minute or period, a finished one a
 * label, and other states a countdown. In the column, recent form waits for the details to load,
 * while the kick-off time does not depend on them.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { formatLine } from '#kit/theme/formats.ts';
import { EventCrest, SportsImage } from '../../cards/crests.tsx';
import { TvCompetitionMark, TvStatusTag } from '../../cards/tv/tv_blocks.tsx';
import { countdownLabel, matchHeaderColors } from '../../cards/tv/tv_presentation.ts';
import shared from '../../cards/tv/tv_sports.module.css';
import { capitalizeFirst, shortTeamName } from '../../data/sports_names.ts';
import { FormResults } from '../form_results.tsx';
import type { MatchFacts } from '../match_presentation.ts';
import type { OpenMatch } from '../use_match.ts';
import styles from './tv_match.module.css';

interface MatchProps {
  /**
   * A narrow pick of what useMatch returns, so a caller needs no watch options or calendar event
   * to render these parts.
   */
  match: Pick<OpenMatch, 'event' | 'detail' | 'hasDetails' | 'isLoaded'>;
  facts: MatchFacts;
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

/**
 * Unless both teams are named, one side stands alone with the competition mark and the event's
 * title. The large text falls back from score to kick-off hour to a dash. The minute is tested
 * against null, so minute 0 still shows as 0'.
 */
export function TvMatchHeader({ match: { event, detail }, facts }: MatchProps) {
  const { t } = useTranslation();
  const { competition, competitionLogo, score, minute, period, clock, venue } = facts;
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
        {formatLine([competition, detail?.round, venue])}
      </div>
      <div className={styles.teams}>
        {home && away
          ? side(<EventCrest event={event} side="home" size={112} />, shortTeamName(home))
          : side(<TvCompetitionMark event={event} size={112} />, shortTeamName(event.title, 'competition'))}
        <div className={styles.centre}>
          <strong>{score ?? clock?.hour ?? '–'}</strong>
          {status === 'live' ? (
            <p className={styles.live}>
              <TvLiveTag />
              {minute !== null ? <bdi>{minute}'</bdi> : period}
            </p>
          ) : (
            <p className={shared.soft}>
              {status === 'finished' ? t('discovery.agenda.finished') : <Countdown facts={facts} />}
            </p>
          )}
        </div>
        {home && away && side(<EventCrest event={event} side="away" size={112} />, shortTeamName(away))}
      </div>
    </header>
  );
}

function Countdown({ facts: { kickoff, clock } }: Pick<MatchProps, 'facts'>) {
  const { t, i18n } = useTranslation();
  if (kickoff === null || !clock) return null;
  // Both times as the match's clock shows them, which may not be the device's.
  const [hours = 0, minutes = 0] = clock.hour.split(':').map(Number);
  // If kick-off is 18:00 on the device and the clock says "20:00", this is 20:00 in device time.
  const shown = new Date(clock.day).setHours(hours, minutes);
  // Now is moved by the same gap, which keeps the time left true: 17:00 on the device becomes
  // 19:00, one hour before the shown 20:00.
  return countdownLabel({ t, language: i18n.language }, shown, Date.now() + shown - kickoff);
}

/** The column beside the channels. Its children go below the facts. */
export function TvMatchFacts({
  match: { event, detail, hasDetails, isLoaded },
  facts: { clock },
  children,
}: MatchProps & { children: ReactNode }) {
  const { t } = useTranslation();
  // Tells loading from nothing known: a placeholder until the match is loaded, then an empty list
  // if it has no form. The block is left out without hasDetails, because useMatch then sends no
  // request that could replace the placeholder.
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
        {hasDetails && event.home && event.away && (
          <>
            {lastFive('home', event.home)}
            {lastFive('away', event.away)}
            <hr />
          </>
        )}
        {formatLine([
          clock && capitalizeFirst(t('discovery.match.kickoffAt', { time: clock.hour })),
          detail?.referee && t('discovery.match.refereeNamed', { name: detail.referee }),
        ])}
      </div>
      {children}
    </section>
  );
}

/*
 * Shows two teams' lineups in columns that unfold in steps: first a few starters, then all of
 * them, then the substitutes. Two flags hold what is unfolded, and the rest is worked out from the
 * lineups on each render. Missing data is tolerated throughout, as a team, its coach or its
 * formation can be absent while the other side's is known.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { LineupPlayer, Lineups } from '../../../data/calendar/lineups.ts';
import { CountBadge, SectionTitle } from '../event_cards.tsx';
import styles from './lineups_card.module.css';

/**
 * Per team, before the list is unfolded.
 */
const FIRST_STARTERS = 5;
const GREEN = '#00ff88';
/**
 * Has no entry for 'unavailable', which is why the badge rules that status out before it looks
 * here. A status without a colour gets the grey badge.
 */
const STATUSES = {
  probable: { text: 'lineups.probable', colour: '#ffaa00' },
  official: { text: 'lineups.official', colour: GREEN },
  final: { text: 'lineups.final_', colour: undefined },
} as const;

/** Both teams side by side. `lineups` is null while they load. */
export function LineupsCard({
  lineups,
  homeName,
  awayName,
}: {
  lineups: Lineups | null;
  homeName: string | null;
  awayName: string | null;
}) {
  const { t } = useTranslation();
  const [showsAll, setShowsAll] = useState(false);
  const [showsSubstitutes, setShowsSubstitutes] = useState(false);
  // While loading, the empty object leaves both teams undefined and `available` falsy, so the note
  // is drawn with its spinner. Once loaded but not available, the same note shows a clock and
  // another text.
  const { home, away, available, status = 'unavailable' } = lineups ?? {};
  // The event's own name wins, then the one from the lineup, then a translated word for the side.
  // `||` also skips empty names.
  const sides = [
    { side: 'home', team: home, name: homeName || home?.teamName || t('matchHeader.home') },
    { side: 'away', team: away, name: awayName || away?.teamName || t('matchHeader.away') },
  ];
  // One long team is enough. With 11 starters, 5 are shown and 6 wait behind the toggle; with 5 or
  // fewer on both sides there is no toggle.
  const hasMoreStarters = sides.some(({ team }) => team && team.startingXI.length > FIRST_STARTERS);
  const hasSubstitutes = sides.some(({ team }) => team?.substitutes.length);
  // Substitutes are offered once no starter is hidden. Folding the starters therefore hides the
  // substitutes too, but `showsSubstitutes` keeps its value, so they return when the starters are
  // unfolded again.
  const offersSubstitutes = hasSubstitutes && (showsAll || !hasMoreStarters);
  return (
    <section className={styles.card}>
      <SectionTitle glyph="lineUps" text={t('lineups.compositions')} colour={GREEN}>
        {available && status !== 'unavailable' && (
          <CountBadge text={t(STATUSES[status].text)} colour={STATUSES[status].colour} />
        )}
        {(home?.formation || away?.formation) && (
          <CountBadge text={`${home?.formation ?? '?'} vs ${away?.formation ?? '?'}`} />
        )}
      </SectionTitle>
      {available ? (
        <div className={styles.columns}>
          {sides.map(({ side, team, name }) => (
            <div key={side}>
              <h4>{name}</h4>
              <i>{team?.coach}</i>
              <Players players={team?.startingXI.slice(0, showsAll ? undefined : FIRST_STARTERS)} />
            </div>
          ))}
        </div>
      ) : (
        <p className={styles.note}>
          {lineups ? <AppIcon glyph="time" size={18} /> : <Spinner size={16} stroke={2} />}
          {t(lineups ? 'lineups.notYetAnnounced' : 'lineups.loadingLineups')}
        </p>
      )}
      {hasMoreStarters && (
        <Toggle
          isOpen={showsAll}
          onChange={setShowsAll}
          text={t(showsAll ? 'lineups.seeLess' : 'lineups.seeAllStarters')}
        />
      )}
      {offersSubstitutes && (
        <Toggle
          isOpen={showsSubstitutes}
          onChange={setShowsSubstitutes}
          text={t(showsSubstitutes ? 'lineups.hideSubstitutes' : 'lineups.showSubstitutes')}
        />
      )}
      {offersSubstitutes && showsSubstitutes && (
        <div className={styles.columns}>
          {sides.map(({ side, team }) => (
            <Players key={side} players={team?.substitutes} />
          ))}
        </div>
      )}
    </section>
  );
}

/**
 * The default covers a team that is not known, which gives an empty list and keeps the other team
 * in its own column. `??` puts a dash for a missing shirt number but would keep a 0.
 */
const Players = ({ players = [] }: { players: readonly LineupPlayer[] | undefined }) => (
  <ul>
    {players.map(({ name, number, position }) => (
      <li key={`${number}/${name}`}>
        <b data-position={position}>{number ?? '-'}</b>
        <span>{name}</span>
      </li>
    ))}
  </ul>
);

/**
 * Keeps no state of its own: it reports the opposite of `isOpen`, and the card decides what that
 * shows.
 */
const Toggle = ({
  isOpen,
  onChange,
  text,
}: {
  isOpen: boolean;
  onChange: (isOpen: boolean) => void;
  text: string;
}) => (
  <button type="button" className={styles.toggle} aria-expanded={isOpen} onClick={() => onChange(!isOpen)}>
    {text}
    <AppIcon glyph={isOpen ? 'lessText' : 'moreText'} size={16} />
  </button>
);

import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { formatLine } from '#kit/theme/formats.ts';
import type { LineupPlayer, Lineups } from '../../data/calendar/lineups.ts';
import type { SportsEvent } from '../../data/records.ts';
import { shortTeamName } from '../../data/sports_names.ts';
import styles from './lineups_card.module.css';
import cards from './match_cards.module.css';

const FIRST_STARTERS = 5;
const STATUS_TEXTS = {
  probable: 'lineups.probable',
  official: 'lineups.official',
  final: 'lineups.final_',
} as const;

/** Both teams side by side, or the note that their line-ups are not known yet. */
export function LineupsCard({
  event,
  lineups,
}: {
  event: Pick<SportsEvent, 'home' | 'away'>;
  lineups: Lineups | null;
}) {
  const { t } = useTranslation();
  const [showsAll, setShowsAll] = useState(false);
  const [showsSubstitutes, setShowsSubstitutes] = useState(false);
  const sides = (['home', 'away'] as const).map((side) => {
    const team = lineups?.[side] ?? null;
    return { side, team, name: shortTeamName(event[side] || team?.teamName || t(`matchHeader.${side}`)) };
  });
  const { status = 'unavailable' } = lineups ?? {};
  const hasMoreStarters = sides.some(({ team }) => team && team.startingXI.length > FIRST_STARTERS);
  const hasSubstitutes = sides.some(({ team }) => team?.substitutes.length);
  const offersSubstitutes = hasSubstitutes && (showsAll || !hasMoreStarters);
  return (
    <section className={cards.card}>
      <h3 className={styles.title}>
        {t('lineups.compositions')}
        {status !== 'unavailable' && <span data-status={status}>{t(STATUS_TEXTS[status])}</span>}
      </h3>
      {lineups ? (
        <div className={styles.columns}>
          {sides.map(({ side, team, name }) => (
            <div key={side}>
              <h4>
                <bdi>{name}</bdi>
              </h4>
              <i>{formatLine([team?.formation, team?.coach])}</i>
              <Players players={team?.startingXI.slice(0, showsAll ? undefined : FIRST_STARTERS)} />
            </div>
          ))}
        </div>
      ) : (
        <p className={styles.note}>
          <AppIcon glyph="time" size="1.3em" />
          {t('lineups.notYetAnnounced')}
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

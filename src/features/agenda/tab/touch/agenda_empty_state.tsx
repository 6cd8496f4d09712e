import { type ReactNode, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useKit } from '#kit/kit_services.ts';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { PullToRefresh } from '#kit/lists/pull_to_refresh.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useOffer } from '#kit/use_offer.ts';
import { FollowCrest, SportFieldBackdrop, TeamCrestImage } from '../../cards/crests.tsx';
import { sportIcon } from '../../cards/sport_icon.ts';
import { BUILT_IN_PICKS } from '../../data/built_in_picks.ts';
import type { FollowTileData } from '../../follows/follow_tiles.ts';
import { useQuickPicks } from '../../follows/use_quick_picks.ts';
import type { AgendaLayoutProps } from '../agenda_model.ts';
import { useEmptyTexts, useInsteadOfMatches } from '../agenda_texts.ts';
import styles from './agenda_empty_state.module.css';
import { FollowedCrestsButton } from './agenda_parts.tsx';

const CREST_TEAMS = ['Paris SG', 'Real Madrid', 'Benfica'].flatMap((name) =>
  BUILT_IN_PICKS.filter((pick) => pick.name === name),
);

/** Invites the viewer to follow something while the agenda has nothing to show. */
export function AgendaEmptyState({ content, actions }: AgendaLayoutProps) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const { bottomBarClearance, width } = useLayoutMetrics();
  const picks = useQuickPicks(content.follows);
  const [selected, setSelected] = useState<readonly string[]>([]);
  const [isBusy, setIsBusy] = useState(false);
  const scroller = useRef<HTMLDivElement>(null);
  const toggle = ({ key }: FollowTileData) =>
    setSelected(selected.includes(key) ? selected.filter((each) => each !== key) : [...selected, key]);
  // The agenda can stay empty after the picks have been followed.
  const toFollow = picks.filter(({ key, follow }) => !follow && selected.includes(key));
  const create = async () => {
    if (isBusy) return;
    if (toFollow.length === 0) return actions.openFollowPicker();
    setIsBusy(true);
    await actions.followPicks(toFollow.flatMap(({ request }) => request ?? []));
    setIsBusy(false);
    // If the agenda is still empty, the reason stands at the top.
    if (!isTvDevice && scroller.current) scroller.current.scrollTop = 0;
  };
  const { title, body } = useEmptyTexts(content.follows);
  const instead = useInsteadOfMatches(content.follows);
  const label = instead?.label ?? (toFollow.length > 0 ? 'createCta' : 'emptyCta');
  const openInstead = (instead?.tab === 'series' && actions.openFavouriteSeries) || instead?.open;
  const hasSchedule = useOffer('matches');
  const hasFilmData = useOffer('filmData');
  return (
    <PullToRefresh onRefresh={actions.reload}>
      <div ref={scroller} className={styles.scroller}>
        <div
          className={styles.page}
          data-wide={isTvDevice || width >= 900 || undefined}
          style={{ paddingBottom: isTvDevice ? undefined : bottomBarClearance }}
        >
          <header>
            <p className={styles.eyebrow}>{t('discovery.agenda.title')}</p>
            {/* Teams without a coming match leave the agenda empty, but are followed all the same. */}
            {content.follows.length > 0 && (
              <FollowedCrestsButton follows={content.follows} onTap={actions.openFollowPicker} />
            )}
          </header>
          <h1>{title}</h1>
          <p className={styles.body}>{body}</p>
          {!instead && (
            <>
              <div className={styles.choices}>
                <ChoiceCard
                  name="Teams"
                  isPromised={hasSchedule}
                  colour="#06d6a0"
                  glyph="shield"
                  onTap={actions.openFollowPicker}
                  autofocus
                >
                  <SportFieldBackdrop sport="football">
                    <span className={styles.fan}>
                      {CREST_TEAMS.map((pick) => (
                        <FollowCrest key={pick.externalId} follow={pick} size={42} />
                      ))}
                    </span>
                  </SportFieldBackdrop>
                </ChoiceCard>
                <ChoiceCard
                  name="Competitions"
                  isPromised={hasSchedule}
                  colour="#00d9ff"
                  glyph="competition"
                  onTap={actions.openFollowPicker}
                >
                  {['basketball', 'motorsport', 'tennis'].map((sport) => (
                    <SportFieldBackdrop key={sport} sport={sport}>
                      <AppIcon glyph={sportIcon(sport)} size="1.7em" />
                    </SportFieldBackdrop>
                  ))}
                </ChoiceCard>
                {hasFilmData && (
                  <ChoiceCard
                    name="Series"
                    colour="#b794f6"
                    glyph="series"
                    onTap={actions.openFavouriteSeries ?? actions.openFollowPicker}
                  >
                    <span className={styles.series}>
                      <AppIcon glyph="episodes" size="3em" />
                    </span>
                  </ChoiceCard>
                )}
              </div>
              <p className={styles.quick}>
                <b>{t('discovery.agenda.quickTitle')}</b> {t('discovery.agenda.quickSub')}
              </p>
              <div className={styles.picks}>
                {picks.map((pick) => (
                  <QuickFollowChip
                    key={pick.key}
                    pick={pick}
                    selected={pick.follow !== null || selected.includes(pick.key)}
                    onTap={() => (pick.follow ? actions.openFollowSettings(pick.follow) : toggle(pick))}
                  />
                ))}
              </div>
            </>
          )}
          <div className={styles.create}>
            <PressableSurface onTap={openInstead ?? create} cornerRadius={14} shape="button">
              {() => (
                <span className={styles.button} aria-busy={isBusy || undefined}>
                  {isBusy ? (
                    <Spinner size={22} colour="#fff" />
                  ) : (
                    <>
                      {t(`discovery.agenda.${label}`)}
                      {toFollow.length > 0 && (
                        <small>{t('discovery.agenda.choices', { count: toFollow.length })}</small>
                      )}
                    </>
                  )}
                </span>
              )}
            </PressableSurface>
            {!instead && <p>{t('discovery.agenda.createNote')}</p>}
          </div>
        </div>
      </div>
    </PullToRefresh>
  );
}

interface ChoiceCardProps {
  name: 'Teams' | 'Competitions' | 'Series';
  colour: string;
  glyph: Glyph;
  /** False where following leads to no dates. */
  isPromised?: boolean;
  onTap: () => void;
  autofocus?: boolean;
  /** The card's picture. */
  children: ReactNode;
}

function ChoiceCard({ name, colour, glyph, isPromised = true, children, ...surface }: ChoiceCardProps) {
  const { t } = useTranslation();
  return (
    <PressableSurface {...surface} shape="landscape">
      {() => (
        <span className={styles.choice}>
          <span className={styles.picture}>{children}</span>
          <span className={styles.caption}>
            <span className={styles.glyph} style={{ color: colour }}>
              <AppIcon glyph={glyph} size="58%" />
            </span>
            <b>{t(`discovery.agenda.empty${name}`)}</b>
            {isPromised && <small>{t(`discovery.agenda.empty${name}Body`)}</small>}
          </span>
        </span>
      )}
    </PressableSurface>
  );
}

const QuickFollowChip = ({
  pick,
  selected,
  onTap,
}: {
  pick: FollowTileData;
  selected: boolean;
  onTap: () => void;
}) => (
  <PressableSurface onTap={onTap} pressed={selected} cornerRadius={999} shape="button" showRing={false}>
    {(focused) => (
      <span className={styles.pick} data-selected={selected || undefined} data-focused={focused || undefined}>
        <TeamCrestImage address={pick.badgeUrl} size={24} sport={pick.sport} team={pick.name} />
        {pick.name}
        <i>
          <AppIcon glyph="check" size="80%" />
        </i>
      </span>
    )}
  </PressableSurface>
);

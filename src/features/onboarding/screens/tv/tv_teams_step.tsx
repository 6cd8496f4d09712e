/*
 * Shows a page of trending teams and hands the chosen ones to the caller's save function.
 * openTvTeamsPage pushes the page and waits for its result; the grid's buttons close the route,
 * with the picked teams on confirm and with nothing on cancel.
 */
import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { SportsImage } from '#features/agenda';
import { type TeamResult, useLibrary } from '#features/library';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { PickMark } from '../pick_tile.tsx';
import { TvPickGrid } from './tv_pick_grid.tsx';
import styles from './tv_teams_step.module.css';

/**
 * Used for both the hint and the grid, so that the number the viewer reads is the limit that
 * applies.
 */
const MOST_TEAMS = 5;

/** Resolves to false if the viewer cancels, and otherwise to true once the picked teams have been sent. */
export async function openTvTeamsPage(
  { navigator }: ScreenContext,
  save: (team: TeamResult) => Promise<unknown>,
) {
  const teams = await navigator.push<readonly TeamResult[]>(<TvTeamsStep />, fadeInRoute);
  // Saves run one after another. If one rejects, the loop ends, the later teams are not sent and
  // the caller gets the rejection.
  for (const team of teams ?? []) await save(team);
  return !!teams;
}

/**
 * An idle list counts as loading, since the first render comes before the effect has asked for the
 * teams. After a failure without a value the grid gets an empty list, and the state selects the
 * error text.
 */
function TvTeamsStep() {
  const { t } = useTranslation();
  const { favouriteSuggestions } = useLibrary();
  const { close } = useRoute();
  const popular = favouriteSuggestions.trending.team;
  const state = useNotifier(popular, (teams) => teams.state);
  useEffect(() => void favouriteSuggestions.loadTrending('team'), [favouriteSuggestions]);
  return (
    <div className={styles.page}>
      <TvPickGrid
        title={t('postRegistration.tvWhichTeams')}
        hint={t('postRegistration.tvSelectionHintMax', { max: MOST_TEAMS })}
        items={state.kind === 'idle' || popular.isLoading ? undefined : (popular.value ?? [])}
        emptyText={t(state.kind === 'failed' ? 'common.loadFailedTitle' : 'postRegistration.noTeamFound')}
        onRetry={() => void popular.refresh()}
        idOf={(team) => team.id}
        tile={(team, isPicked) => <TvTeamPickTile team={team} isPicked={isPicked} />}
        columns={5}
        minimum={1}
        maximum={MOST_TEAMS}
        leave={{ label: t('common.cancel'), onPressed: () => close() }}
        confirm={{ label: t('postRegistration.finish'), onPressed: close }}
      />
    </div>
  );
}

/**
 * With a plain false React would write the data attribute as the text "false", which a selector
 * for the bare attribute still matches; undefined leaves it out.
 */
const TvTeamPickTile = ({ team, isPicked }: { team: TeamResult; isPicked: boolean }) => (
  <span className={styles.team} data-picked={isPicked || undefined}>
    <SportsImage
      address={team.teamLogo}
      width={68}
      fallback={<AppIcon glyph="shield" size={tvScaled(56)} />}
    />
    <b>{team.teamName}</b>
    <small>{team.league}</small>
    {isPicked && <PickMark />}
  </span>
);

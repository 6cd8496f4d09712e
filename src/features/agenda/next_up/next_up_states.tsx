import { useTranslation } from 'react-i18next';
import { describeFailure } from '#core/net/failure_messages.ts';
import { BackendRefusal } from '#core/net/response_envelope.ts';
import { pause } from '#core/wait_at_most.ts';
import { useLibrary } from '#features/library';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { useKit } from '#kit/kit_services.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { EmptyState } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { ShimmerBox, ShimmerCircle } from '#kit/skeletons/shimmer.tsx';
import { AgendaSkeleton } from '#kit/skeletons/skeletons.tsx';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import type { Failure } from '#platform/contract.ts';
import { useAgenda } from '../agenda_services.ts';
import styles from './next_up_states.module.css';
import type { NextUp } from './use_next_up.ts';

/** The backend needs a moment to fetch the matches of new teams. */
const NEW_TEAMS_MS = 3000;
const WEEK = [0, 1, 2, 3, 4, 5, 6];

/** Explains an empty list: the filter hides everything, or the calendar has nothing. */
export function NextUpEmptyState({ nextUp: { activeEvents, refreshNextUp } }: { nextUp: NextUp }) {
  const { t } = useTranslation();
  const { isTvDevice } = useKit().device;
  const { agendaLinks } = useAgenda();
  const screen = useScreen();
  const hasFavourites = useNotifier(useLibrary().favourites, (f) =>
    [f.favouriteTeams, f.favoriteActors, f.favouriteFilms, f.favouriteSeries].some((list) => list.length > 0),
  );

  async function addFavourites() {
    if (!isTvDevice) await agendaLinks.openAddFavourites(screen);
    else if (await agendaLinks.openTvTeamsSetup(screen)) await pause(NEW_TEAMS_MS);
    else return;
    if (screen.isMounted()) await refreshNextUp();
  }

  if (activeEvents.length > 0)
    return <EmptyState glyph="nothingFound" text={t('nextUpScreen.noEventsForFilter')} />;
  return hasFavourites ? (
    <Notice
      glyph="calendar"
      title={t('nextUpScreen.noEvents')}
      text={t('nextUpScreen.syncToGetMatches')}
      action={{ label: t('nextUpScreen.sync'), icon: 'retry', onPress: refreshNextUp }}
    />
  ) : (
    <Notice
      glyph="star"
      title={t('nextUpScreen.addFavorites')}
      text={t('nextUpScreen.useStarIcon')}
      action={{
        label: t(isTvDevice ? 'nextUpScreen.addTeams' : 'favorites.addFavorite'),
        icon: 'add',
        onPress: addFavourites,
      }}
    />
  );
}

export function NextUpErrorState({ error, onRetry }: { error: Failure; onRetry: () => void }) {
  const { t, i18n } = useTranslation();
  const retry = () => {
    lightHaptic();
    onRetry();
  };
  // A backend without a calendar only has to say that it could not be loaded.
  const isMissing = error instanceof BackendRefusal && error.status === 404;
  return (
    <Notice
      isError
      glyph="loadFailed"
      title={t('nextUpScreen.error')}
      text={isMissing ? null : describeFailure(i18n, error)}
      action={{ label: t('nextUpScreen.retry'), icon: 'retry', onPress: retry }}
    />
  );
}

interface NoticeProps {
  glyph: Glyph;
  title: string;
  text: string | null;
  action: { label: string; icon: Glyph; onPress: () => void };
  isError?: boolean;
}

const Notice = ({ glyph, title, text, action, isError = false }: NoticeProps) => (
  <div className={styles.notice} role={isError ? 'alert' : undefined}>
    <span className={styles.tile}>
      <AppIcon glyph={glyph} size="2.25em" />
    </span>
    <h2>{title}</h2>
    {text && <p>{text}</p>}
    <ActionButton variant="primary" autofocus {...action} />
  </div>
);

export function NextUpSkeleton() {
  if (useKit().device.isTvDevice) return <AgendaSkeleton tv />;
  return (
    <div className={styles.skeleton} aria-busy>
      <ShimmerBox width={120} height={12} />
      <div className={styles.week}>
        {WEEK.map((day) => (
          <div key={day}>
            <ShimmerBox width={22} height={8} />
            <ShimmerCircle diameter={36} />
            <ShimmerCircle diameter={5} />
          </div>
        ))}
      </div>
      <div className={styles.chips}>
        {[56, 64, 100].map((width) => (
          <ShimmerBox key={width} width={width} height={36} radius={18} />
        ))}
      </div>
      <AgendaSkeleton tv={false} />
    </div>
  );
}

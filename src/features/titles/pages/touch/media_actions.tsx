/*
 * Builds the actions of a TMDB title, led by one of three things: a watch button if it can play, a
 * placeholder while something still loads, or a card that says why it cannot play. The reminder is
 * read once at the top and serves both the row of actions and the card, so the two show the same
 * state. The watch button looks up the viewer's progress by itself.
 */
import { useTranslation } from 'react-i18next';
import { useReminder } from '#features/agenda';
import { findMovieProgress, resumable } from '#features/library';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { type SeriesDetail, sortedSeasonNumbers } from '#sources/catalogue/series_detail.ts';
import type { TmdbTitle } from '../../data/use_tmdb_title.ts';
import { movieWatchState } from '../../data/watch_labels.ts';
import { type TitleAction, useTitleActions } from '../../parts/use_title_actions.ts';
import { WatchButton } from '../../parts/watch_button.tsx';
import { useTitles } from '../../titles_services.ts';
import styles from './media_cards.module.css';
import { TitleActionButton, TitleActions } from './title_actions.tsx';

type Reminder = ReturnType<typeof useReminder>;

export function MediaActions({ page }: { page: TmdbTitle }) {
  const { state, canPlay } = page;
  const { isWideLayout } = useLayoutMetrics();
  const { trailer, watchLater, like } = useTitleActions(isWideLayout ? 'wide' : 'phone', page);
  // Called even without a `reminderTitle`, as hooks must run in the same order on each render.
  // Whether the reminder shows is decided below by testing `page.reminderTitle`.
  const reminder = useReminder(page.reminderTitle);
  const remind: TitleAction = {
    id: 'remind',
    label: reminder.label,
    icon: reminder.glyph,
    isActive: reminder.reminderOn,
    isBusy: reminder.reminderBusy,
    colour: 'var(--light-accent-colour)',
    onPress: () => void reminder.toggleReminder(),
  };
  // One of these loads still running is enough to hold back the card, which would otherwise say
  // that the title is not there and then be contradicted by a stream that arrives later.
  const isLoading = state.status === 'loading' || state.isLoadingSources || state.isLoadingStream;
  // `canPlay` is tested first, so a title that can already play keeps its button while further
  // sources load.
  const primary = () => {
    if (canPlay) return <MediaWatchButton page={page} />;
    if (!isLoading) return <NotInPlaylistCard page={page} reminder={page.reminderTitle && reminder} />;
    return (
      <div className={styles.placeholder}>
        <ShimmerBox height={54} radius={16} />
      </div>
    );
  };
  // Reminder and watch later share one place: a title with a `reminderTitle` gets the reminder,
  // another gets watch later if it has a bookmark. Falsy entries stay in the array and are skipped
  // in the `map`.
  return (
    <TitleActions primary={primary()}>
      {[trailer, page.reminderTitle ? remind : page.bookmark && watchLater, page.favourite && like].map(
        (action) => action && <TitleActionButton key={action.id} {...action} />,
      )}
    </TitleActions>
  );
}

function MediaWatchButton({ page: { request, play, isOpeningPlayback, state } }: { page: TmdbTitle }) {
  const { t } = useTranslation();
  const items = useNotifier(useTitles().watchProgress, (progress) => progress.items);
  // Progress is looked up for a film request only. Another kind, or no request, gives null.
  const entry = request?.kind === 'film' ? resumable(findMovieProgress(items, request.movie)) : null;
  // The label made here is used only together with a progress; without one the button shows the
  // plain watch text.
  const { label, progress } = movieWatchState(t, entry);
  const episode = state.episodes && lastEpisodeLabel(state.episodes);
  return (
    <div className={styles.watch}>
      <WatchButton
        label={progress === undefined ? t('common.watch') : label}
        progress={progress}
        isBusy={isOpeningPlayback}
        onPress={() => void play()}
      />
      {episode && (
        <p>
          <AppIcon glyph="episodes" size={15} />
          {t('seriesDetail.lastAvailable', { episode })}
        </p>
      )}
    </div>
  );
}

/**
 * Takes the last episode of each season, then the last of those, so it relies on ascending seasons
 * and on episodes in order within each. Empty seasons add nothing: with eight episodes in season 1
 * and none in season 2 the result is S01 E08. Without any episodes it is undefined, and the caller
 * leaves the line out.
 */
function lastEpisodeLabel(detail: SeriesDetail) {
  const last = sortedSeasonNumbers(detail)
    .flatMap((season) => detail.episodesBySeason.get(season)!.slice(-1))
    .at(-1);
  // Pads but does not cut: 7 becomes 07, 112 stays 112.
  const twoDigits = (value: number) => String(value).padStart(2, '0');
  return last && `S${twoDigits(last.season)} E${twoDigits(last.episodeNum)}`;
}

/**
 * Gets the reminder from `MediaActions` instead of calling the hook again, so a toggle here and
 * one in the row act on the same object. Null leaves the button out.
 */
function NotInPlaylistCard({
  page: { facts, availability },
  reminder,
}: {
  page: TmdbTitle;
  reminder: Reminder | null;
}) {
  const { t } = useTranslation();
  const { formatDateLocalized } = useFormats();
  const isChecking = availability === 'checking';
  // `as const` keeps the values as literal types, so the key put together below stays one of a
  // known set instead of a plain string.
  const text = {
    checking: 'checkingPlaylist',
    // The backend can know that a title is there without knowing a stream that plays it.
    available: 'streamUnavailable',
    // Nobody has read the whole playlist, as with most portals.
    pending: 'notFoundInPlaylist',
    expected: 'notAvailableInPlaylist',
    unavailable: 'notAvailableInPlaylist',
  } as const;
  return (
    <div className={styles.missing}>
      <p>
        {isChecking ? <Spinner size={18} /> : <AppIcon glyph="information" size={18} />}
        {t(`mediaDetail.${text[availability]}`)}
      </p>
      {facts.estimatedArrival !== undefined && (
        <p className={styles.arrival}>
          <AppIcon glyph="expected" size={16} />
          {t('mediaDetail.estimatedArrival')}
          <b>~{formatDateLocalized('yMMMMd', new Date(facts.estimatedArrival))}</b>
        </p>
      )}
      {reminder && (
        <button
          type="button"
          aria-busy={reminder.reminderBusy}
          data-active={reminder.reminderOn || undefined}
          onClick={() => void reminder.toggleReminder()}
        >
          <AppIcon glyph={reminder.glyph} size={18} />
          {t(reminder.reminderOn ? 'mediaDetail.remindOn' : 'mediaDetail.remindHint')}
        </button>
      )}
    </div>
  );
}

/*
 * Turns the availability of a linked title into a page: a playable title gets a watch button, a
 * loading one a shimmer box, and others a reminder button if there is something to be reminded of.
 * `useTmdbTitle` runs in the outer component, which stays mounted when `page.copy` arrives, so its
 * state outlives the swap to the playlist's page. The hooks that only the TMDB page needs sit in
 * the inner component and end with it.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useReminder } from '#features/agenda';
import type { TitleLink } from '#features/catalogue';
import { ShimmerBox } from '#kit/skeletons/shimmer.tsx';
import { useRelatedItems } from '../../data/related_titles.ts';
import { linkToItem } from '../../data/title_view.ts';
import { type TmdbTitlePage, useTmdbTitle } from '../../data/use_tmdb_title.ts';
import { filmWatchState } from '../../data/watch_labels.ts';
import { playlistPageOf } from '../../opener/open_title.tsx';
import { FilmDetailScreen, SeriesDetailScreen } from '../../opener/pages.ts';
import { PlayableNote } from '../../parts/playable_note.tsx';
import { useTitles } from '../../titles_services.ts';
import styles from './media_detail_screen.module.css';
import { MissingNote } from './missing_note.tsx';
import { TitlePage } from './title_page.tsx';
import { WatchButton } from './watch_button.tsx';

/**
 * The page of a title that is known by its TMDB id. It gives way to the playlist's own
 * page once that has the title.
 */
export function MediaDetailScreen({ link }: { link: TitleLink }) {
  const page = useTmdbTitle(link);
  // Keeps the answer of the first render, as there is no setter. True means that the TMDB page was
  // on screen before the copy came, which `data-late` passes on to the styles; a copy that is
  // there at once leaves the attribute out.
  const [wasShown] = useState(!page.copy);
  if (!page.copy) return <MediaPage page={page} />;
  return (
    <div className={styles.copy} data-late={wasShown || undefined}>
      {playlistPageOf({ Film: FilmDetailScreen, Series: SeriesDetailScreen }, page.copy)}
    </div>
  );
}

function MediaPage({ page }: { page: TmdbTitlePage }) {
  const { t } = useTranslation();
  const { titleLinks } = useTitles();
  const { availability, facts, state, reminderTitle } = page;
  const reminder = useReminder(reminderTitle);
  const related = useRelatedItems(
    page.similarItems,
    [facts.tmdbId],
    (similar) => void titleLinks.open('title', linkToItem(similar)),
  );
  const canPlay = availability === 'playable';
  // Both lead to the failure view with a retry, but under different titles: one says that loading
  // failed, the other that the title was not found.
  const hasFailed = availability === 'failed' || availability === 'notFound';

  // Called as a function and not rendered as a component. Being declared anew on each render, it
  // would count as a new component type each time, and React would remount the button.
  function mainButton() {
    if (canPlay)
      return (
        <WatchButton
          {...filmWatchState(t, page.resumeEntry)}
          isBusy={page.isOpeningPlayback}
          onPress={() => void page.play()}
        />
      );
    if (availability === 'loading') return <ShimmerBox height={54} radius={16} />;
    if (!reminderTitle) return null;
    return (
      <WatchButton
        icon={reminder.glyph}
        label={reminder.label}
        isOn={reminder.reminderOn}
        isBusy={reminder.reminderBusy}
        onPress={() => void reminder.toggleReminder()}
      />
    );
  }
  // A loading state outranks a failed availability. The text for a title without a synopsis waits
  // for `state.item`, so it does not show before there is an item.
  return (
    <TitlePage
      title={page}
      status={state.status === 'loading' ? 'loading' : hasFailed ? 'failed' : 'ready'}
      failure={{
        title: t(availability === 'failed' ? 'common.loadFailedTitle' : 'mediaDetailExtra.mediaNotFound'),
        onRetry: () => void page.retryLoad(),
      }}
      mainButton={mainButton()}
      note={
        canPlay ? (
          <PlayableNote page={page} />
        ) : (
          <MissingNote page={page} isReminderOn={reminder.reminderOn} />
        )
      }
      overview={facts.overview ?? (state.item && t('mediaDetail.noSynopsisAvailable'))}
      director={facts.director}
      cast={facts.cast}
      related={related}
    />
  );
}

/*
 * Builds the television page of a playlist's film out of a header, an action bar, version chips
 * and two rails, joined by one focus chain. The outer component keeps the film on show and
 * remounts the inner page through its key whenever another one is chosen. The inner page loads the
 * detail once and hands the same `title` object to the actions and the chips, so a change of
 * version or progress shows in all of them. Numbered sections tell the chain where each part
 * stands, so their numbers must stay distinct.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { progressFraction } from '#features/library';
import type { MediaItem } from '#features/metadata';
import { TvProgressBar } from '#kit/focus/tv_controls.tsx';
import { useTvFocusSectionChain } from '#kit/focus/tv_focus_list.tsx';
import { TvDetailLoadFailure, TvDetailPageFrame } from '#kit/tv_detail/tv_detail_frame.tsx';
import type { VodMovie } from '#sources/catalogue/records.ts';
import { buildVersionMenu } from '#text/version_menu.ts';
import { tvRuntimeLabel } from '../../data/title_facts.ts';
import { linkToItem } from '../../data/title_view.ts';
import { useMovieDetail } from '../../data/use_playlist_title.ts';
import { useSimilarItems } from '../../data/use_similar_items.ts';
import { useTitleActions } from '../../parts/use_title_actions.ts';
import { useTitles } from '../../titles_services.ts';
import { TvChipRow } from './tv_chip_row.tsx';
import { TvHeroGradient } from './tv_hero_gradient.tsx';
import styles from './tv_movie_detail_view.module.css';
import { ACTIONS_SECTION, TvDetailActionBar } from './tv_title_actions.tsx';
import { SYNOPSIS_SECTION, SYNOPSIS_WIDTH, TvDetailSynopsis, TvTitleHeader } from './tv_title_header.tsx';
import { ON_FIRST_SCREEN, TvCastRail, TvSimilarRail, useSimilarByAvailability } from './tv_title_rails.tsx';

type MovieTitle = ReturnType<typeof useMovieDetail>;

/** The television's page of a playlist's film. A film of its saga, or a similar one, takes its place. */
export function TvMovieDetailView({ movie }: { movie: VodMovie }) {
  // Only the first `movie` is taken from the prop. After that, `switchMovie` alone decides what is
  // shown, and the stream id in the key tells one film from the next.
  const [shown, switchMovie] = useState(movie);
  // The key ends the former film's requests, and starts the new page at the top with the focus on Watch.
  return <MoviePage key={shown.streamId} opened={shown} switchMovie={switchMovie} />;
}

function MoviePage({ opened, switchMovie }: { opened: VodMovie; switchMovie: (movie: VodMovie) => void }) {
  const { t } = useTranslation();
  const { catalogMatcher, titleLinks } = useTitles();
  const chain = useTvFocusSectionChain();
  const title = useMovieDetail(opened);
  const { page, movie, detail, name, facts, resumeEntry } = title;
  const { sagaMovies } = page;
  // The ids handed over are those of the film itself and of its saga, whose films have their place
  // in the cast rail.
  const similar = useSimilarByAvailability(
    useSimilarItems('movie', movie.tmdbId, opened.streamId),
    [movie, ...sagaMovies].map(({ tmdbId }) => tmdbId),
  );
  // `||` rather than `??` lets an empty logo fall through to the poster of the loaded title. The
  // same address feeds the header and the backdrop's colour.
  const posterUrl = opened.logo || title.posterUrl;

  function openSimilarItem(item: MediaItem) {
    // Only a film can be matched to the playlist here. A match replaces this page in place; a
    // series, or a film without a match, is opened through the title links instead.
    const other = item.kind === 'movie' && catalogMatcher.matchMovie(item);
    if (other) switchMovie(other);
    else void titleLinks.open('title', linkToItem(item));
  }
  // The focus moves to the actions before the reload starts. The failure panel that holds the
  // retry button is removed once `hasFailed` turns false, and a focus left inside it would go with
  // it.
  function retry() {
    chain.restoreSectionFocus(ACTIONS_SECTION);
    page.reload();
  }

  return (
    <TvDetailPageFrame
      chain={chain}
      backdrop={<TvHeroGradient imageUrl={posterUrl} />}
      hints={[
        { keyLabel: 'OK', actionText: t(resumeEntry ? 'tvV2.detail.hintResume' : 'common.watch') },
        { keyLabel: '▼', actionText: t('tvV2.detail.hintCastAndSimilar') },
        { keyLabel: t('tvV2.key.back'), actionText: t('tvV2.detail.hintBack') },
      ]}
    >
      <TvTitleHeader
        posterUrl={posterUrl}
        kicker={t('tvV2.detail.kickerMovieInPlaylist')}
        title={name}
        place="tv"
        facts={title.sources.length < 2 ? facts : { ...facts, quality: null }}
      >
        {title.hasFailed ? (
          <TvDetailLoadFailure section={SYNOPSIS_SECTION} textWidth={SYNOPSIS_WIDTH} onRetry={retry} />
        ) : (
          <TvDetailSynopsis text={detail?.plot} title={name} />
        )}
        <MovieActions title={title} />
        {title.sources.length > 1 && <VersionChips title={title} />}
      </TvTitleHeader>
      <TvCastRail
        section={2}
        cast={detail?.tmdbCast}
        most={12}
        saga={{ movies: sagaMovies, onOpen: switchMovie }}
        subtitle={t('tvV2.detail.castSubMovie')}
        isLoading={!title.isSettled}
        revealAt={ON_FIRST_SCREEN}
      />
      <TvSimilarRail
        {...similar}
        section={3}
        title={t('tvV2.detail.sameSpirit')}
        subtitle={t('tvV2.detail.playlistFirst')}
        onOpen={openSimilarItem}
      />
    </TvDetailPageFrame>
  );
}

function MovieActions({ title }: { title: MovieTitle }) {
  const { t } = useTranslation();
  const { resumeEntry, play } = title;
  const { watchLater, like, trailer } = useTitleActions('tv', title);
  // Minutes are rounded down but never below one: 45,000 ms gives 0 and becomes 1, while 754,000
  // ms gives 12. Without a saved position `time` is null, and the label falls back to plain Watch.
  const time = resumeEntry && tvRuntimeLabel(t, Math.max(1, Math.floor(resumeEntry.positionMs / 60_000)));
  const label = time ? t('actorFilmography.resumeAt', { time }) : t('common.watch');
  return (
    <>
      <TvDetailActionBar
        actions={[
          { id: 'watch', label, icon: 'play', isActive: true, onPress: () => play() },
          resumeEntry && {
            id: 'fromStart',
            label: t('tvV2.detail.fromStart'),
            icon: 'restart',
            // Passes 0 so that the film starts at the beginning, although a saved position exists.
            // The button appears only when there is such a position.
            onPress: () => play(0),
          },
          watchLater,
          { ...like, isIconOnly: true },
          trailer && { ...trailer, isIconOnly: resumeEntry !== null },
        ]}
      />
      {resumeEntry && (
        <div className={styles.progress}>
          <TvProgressBar
            value={progressFraction(resumeEntry)}
            height={5}
            fill="var(--accent-colour)"
            track="#ffffff29"
          />
        </div>
      )}
    </>
  );
}

function VersionChips({ title: { page, sources } }: { title: MovieTitle }) {
  const { t, i18n } = useTranslation();
  // Undefined while no playlist is active. Each chip then names its playlist, because the note is
  // left out only for sources of the active one.
  const playlistId = useTitles().playlists.activePlaylist?.id;
  // Row `at` must describe source `at`, since the chips below read the labels by index. The menu
  // is built from all the sources together, not one by one.
  const { rows } = buildVersionMenu(sources.map(page.optionOf), t, i18n.language);
  return (
    <div className={styles.versions}>
      <span>{t('mediaDetail.actionVersion')}</span>
      <TvChipRow
        section={1}
        chips={sources.map((source, at) => ({
          id: `${source.playlistId} ${source.id}`,
          label: rows[at]!.menuLabel,
          note: source.playlistId === playlistId ? null : source.playlistName,
          isSelected: source === page.chosenSource,
          // Choosing a version stays on this page: it goes through `page` and leaves the key, and
          // so the mounted page, alone.
          onPress: () => page.selectVersion(source),
        }))}
      />
    </div>
  );
}

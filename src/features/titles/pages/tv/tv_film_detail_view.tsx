/*
 * Shows a playlist's film on the television by filling the shared title page with its buttons,
 * facts, progress bar and versions. The outer component holds which film is on show, and the inner
 * one loads that film's detail through one hook whose result feeds nearly everything below it.
 * Opening a related film calls the outer setter, which changes the key and mounts a fresh inner
 * page. The saved position decides several things at once: the Watch label, the extra button, the
 * bar and how compact the last buttons are.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useDetailFailureText } from '#features/catalogue';
import { progressFraction } from '#features/library';
import { TvProgressBar } from '#kit/focus/tv_controls.tsx';
import type { Film } from '#provider/catalogue/records.ts';
import { buildVersionMenu } from '#text/version_menu.ts';
import { useMoreLikeFilm } from '../../data/use_more_like_this.ts';
import { useFilmDetail } from '../../data/use_playlist_title.ts';
import { tvFilmWatchLabel } from '../../data/watch_labels.ts';
import { useTitleActions } from '../../parts/use_title_actions.ts';
import { useTitles } from '../../titles_services.ts';
import { TvChipRow } from './tv_chip_row.tsx';
import styles from './tv_film_detail_view.module.css';
import { TvTitlePage } from './tv_title_page.tsx';

type FilmTitle = ReturnType<typeof useFilmDetail>;

/** The television's page of a playlist's film. A film of its saga, or a similar one, takes its place. */
export function TvFilmDetailView({ film }: { film: Film }) {
  // The prop is only the starting value. A different `film` passed to the mounted view does not
  // replace the one on show; that happens through `switchFilm`.
  const [shown, switchFilm] = useState(film);
  // The key ends the former film's requests, and starts the new page at the top with the focus on Watch.
  return <FilmPage key={shown.id} opened={shown} switchFilm={switchFilm} />;
}

function FilmPage({ opened, switchFilm }: { opened: Film; switchFilm: (film: Film) => void }) {
  const { t } = useTranslation();
  const title = useFilmDetail(opened);
  const failureText = useDetailFailureText();
  const { page, facts, resumeEntry, play, versions } = title;
  const { watchLater, like, trailer } = useTitleActions('tv', title);
  const related = useMoreLikeFilm(title, switchFilm);
  return (
    <TvTitlePage
      // The versions have a row of their own.
      title={versions.length < 2 ? title : { ...title, facts: { ...facts, quality: null } }}
      kicker={t('tvV2.detail.kickerMovieInPlaylist')}
      synopsis={title.detail?.plot}
      failure={title.hasFailed ? { text: failureText, onRetry: page.reload } : null}
      actions={[
        {
          id: 'watch',
          label: tvFilmWatchLabel(t, resumeEntry),
          icon: 'play',
          isActive: true,
          // The wrapper calls `play` with no argument, so nothing the button may pass to its
          // handler can be taken for a start position.
          onPress: () => play(),
        },
        resumeEntry && {
          id: 'fromStart',
          label: t('tvV2.detail.fromStart'),
          icon: 'restart',
          // An explicit 0 overrides the saved position, whereas the Watch button leaves the choice
          // to `play`.
          onPress: () => play(0),
        },
        watchLater,
        // With a fifth button, the names of the last two would not fit.
        like && { ...like, isIconOnly: resumeEntry !== null },
        trailer && { ...trailer, isIconOnly: resumeEntry !== null },
      ]}
      cast={title.detail?.tmdbCast}
      isLoading={!title.isSettled}
      related={related}
    >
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
      {versions.length > 1 && <VersionChips title={title} />}
    </TvTitlePage>
  );
}

function VersionChips({ title: { page, versions } }: { title: FilmTitle }) {
  const { t, i18n } = useTranslation();
  const playlistId = useTitles().playlists.activePlaylist?.id;
  // The rows are read back by index below, so the menu must hold one row for each version, in the
  // order of `versions`.
  const { rows } = buildVersionMenu(versions.map(page.optionOf), t, i18n.language);
  return (
    <div className={styles.versions}>
      <span>{t('mediaDetail.actionVersion')}</span>
      <TvChipRow
        chips={versions.map((version, at) => ({
          id: `${version.playlistId} ${version.id}`,
          label: rows[at]!.menuLabel,
          note: version.playlistId === playlistId ? null : version.playlistName,
          isSelected: version === page.chosenVersion,
          // Selection is compared by object identity, so `chosenVersion` has to be an element of
          // `versions` and not a copy. The chip's id joins the playlist and version ids because
          // two playlists may use the same id.
          onPress: () => page.selectVersion(version),
        }))}
      />
    </div>
  );
}

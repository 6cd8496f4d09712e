/*
 * Draws the episodes of one season, with a picker for the other seasons above them. The season,
 * its episodes and the function that changes the season all come from `title.page`, so no state is
 * held here: a choice in the picker goes back to that object, and the next render brings the new
 * list. Each row works out its own watched state from the progress items of the title, and plays
 * through the title as well. The window width sets the layout and also which details a row shows.
 */
import { useTranslation } from 'react-i18next';
import { numericId } from '#core/titles.ts';
import { DownloadButton, wantedEpisode } from '#features/downloads';
import { findEpisodeProgress } from '#features/library';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { GrowingList } from '#kit/lists/growing_list.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import { episodeLengthLabel, episodeMark, episodeProgressState } from '../../data/episode_rules.ts';
import type { useSeriesDetail } from '../../data/use_playlist_title.ts';
import { SeasonPicker, seasonName, showSeasonPicker } from '../../parts/season_picker.tsx';
import { DetailSectionHeader, Inset, ProgressBar } from '../../parts/sections.tsx';
import { useTitles } from '../../titles_services.ts';
import styles from './episode_list.module.css';

type SeriesTitle = ReturnType<typeof useSeriesDetail>;

/**
 * The season picker and the episodes of the selected season. In wide windows, a panel that scrolls by itself.
 */
export function EpisodeList({ title }: { title: SeriesTitle }) {
  const { t } = useTranslation();
  const { isWideLayout: isWide } = useLayoutMetrics();
  const {
    seasonPickerEntries: seasons,
    selectedSeason: season,
    episodes,
    selectSeason,
    mainEpisode,
  } = title.page;
  // Falls back to an entry without a name when the selected season is not among the picker
  // entries, for example when there are none, so that `seasonName` below still has an entry to
  // work with.
  const shown = seasons.find((entry) => entry.season === season) ?? { season, name: null };
  // The list is keyed by season, so a change of season mounts it anew. The scroll offset of that
  // element and any state inside `GrowingList` then start over instead of carrying over from the
  // season before.
  return (
    <section
      className={`${styles.episodes} ${isWide ? styles.panel : ''}`}
      aria-label={t('playerControls.episodes')}
    >
      <Inset>
        <DetailSectionHeader title={t('playerControls.episodes')} />
        {isWide && (
          <p className={styles.count}>
            {seasonName(t, shown)} · {t('contentMessages.totalEpisodes', { count: episodes.length })}
          </p>
        )}
      </Inset>
      {showSeasonPicker(seasons) && (
        <SeasonPicker
          variant={isWide ? 'short' : 'chip'}
          entries={seasons}
          current={season}
          onSelect={selectSeason}
        />
      )}
      <div key={season} className={styles.list}>
        {episodes.length === 0 && <p className={styles.empty}>{t('series.noEpisodes')}</p>}
        <GrowingList items={episodes}>
          {(episode) => (
            <EpisodeRow
              key={episode.id}
              episode={episode}
              mark={episodeMark(episode, mainEpisode)}
              title={title}
              isWide={isWide}
            />
          )}
        </GrowingList>
      </div>
    </section>
  );
}

/**
 * One episode as a play button, with the download button beside it and not inside, since HTML does
 * not allow a button within a button.
 */
function EpisodeRow({
  episode,
  mark,
  title,
  isWide,
}: {
  episode: EpisodeItem;
  /**
   * A translation key, as it goes through `t` below. A falsy one leaves the mark out.
   */
  mark: ReturnType<typeof episodeMark>;
  title: SeriesTitle;
  isWide: boolean;
}) {
  const { t } = useTranslation();
  const { launcher } = useTitles();
  const { series, page, progressItems, version } = title;
  // Without a plot, a wide row shows the number and season in its place, such as E5 · S2, while a
  // narrow row leaves the line out.
  const { episodeNum, plot } = episode;
  const duration = episodeLengthLabel(t, episode);
  // `fraction` is a share of 1, so 0.42 is labelled as 42 percent. In the bar it is raised to at
  // least 0.03: an episode in progress at 0.01 still gets a visible bar, while its label says 1. A
  // watched episode fills the bar whatever its fraction.
  const { fraction, watched, inProgress } = episodeProgressState(
    findEpisodeProgress(progressItems, series, episode),
  );
  // An empty title counts as none, as `||` is used and not `??`. The E prefix of narrow rows asks
  // for a real title, because the name made here already holds the number: "E5 · Pilot" gets the
  // prefix, a name made from 5 does not.
  const name = episode.title || t('contentMessages.episodeNumber', { num: episodeNum });
  // Downloads are filed under the ids of the active playlist.
  const canDownload = page.catalogueId(version.item) !== null && numericId(episode) !== null;
  // `|| undefined` takes the attribute away when the flag is false. React would otherwise write
  // `data-watched="false"`, which a style rule that tests only for the attribute would still
  // match.
  return (
    <div
      className={styles.row}
      data-watched={watched || undefined}
      data-in-progress={inProgress || undefined}
    >
      <button type="button" className={styles.play} onClick={() => title.play(episode)}>
        <span className={styles.still}>
          <NetworkImage
            address={episode.movieImage}
            width={isWide ? 130 : 112}
            height={isWide ? 75 : 68}
            fallback={<TitlePicture title={title.look} frame="ground" />}
            loading={null}
          />
          <i className={styles.disc}>
            <AppIcon glyph="play" size={20} />
          </i>
          {watched ? (
            <span className={styles.badge} role="img" aria-label={t('series.episodeWatched')}>
              <AppIcon glyph="check" size={14} />
            </span>
          ) : (
            isWide && <span className={styles.badge}>{episodeNum}</span>
          )}
          {isWide && duration && <span className={styles.duration}>{duration}</span>}
          {(watched || inProgress) && (
            <ProgressBar fraction={watched ? 1 : Math.max(fraction, 0.03)} className={styles.progress} />
          )}
        </span>
        <span className={styles.text}>
          {mark && <mark>{t(mark)}</mark>}
          <b>
            {!isWide && episode.title && `E${episodeNum} · `}
            <bdi>{name}</bdi>
          </b>
          {!isWide && duration && <small>{duration}</small>}
          {(plot || isWide) && <span dir="auto">{plot || `E${episodeNum} · S${episode.season}`}</span>}
          {inProgress && <em>{t('common.resumeProgress', { percent: Math.round(fraction * 100) })}</em>}
        </span>
      </button>
      {canDownload && (
        <DownloadButton
          wanted={wantedEpisode(series, episode)}
          variant="iconCircle"
          buildRequest={() => launcher.buildDownloadRequest({ ...page.request, episode })}
          onPlay={() => title.playOffline(episode)}
        />
      )}
    </div>
  );
}

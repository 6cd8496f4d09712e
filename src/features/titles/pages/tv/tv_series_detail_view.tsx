/*
 * Lays out a playlist's series on the television: the buttons on the left, the season chips and
 * episodes on the right, and the rails below. The page records which region holds the focus, and
 * that record steers the arrow keys, the hints and whose plot is shown. Focus events inside a
 * region update it, so keys and state follow the real focus. Entering the episodes also pins the
 * season, which until then may move with the progress. Choosing a related series changes the key
 * of the inner page, which starts all of this state afresh.
 */
import type { TFunction } from 'i18next';
import { type ReactNode, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useDetailFailureText } from '#features/catalogue';
import type { SeasonPickerEntry } from '#features/launcher';
import { findEpisodeProgress, spanMinutes } from '#features/library';
import type { KeyHandler } from '#kit/focus/focus_area.tsx';
import { FocusNode } from '#kit/focus/focus_node.ts';
import { stepAlong } from '#kit/focus/remote_keys.ts';
import { TvFocusScope, useListFocus } from '#kit/focus/tv_focus_list.tsx';
import { TvKeyHintArea } from '#kit/focus/tv_key_hints.tsx';
import { TvTitlePicture } from '#kit/images/tv_title_picture.tsx';
import { Spinner } from '#kit/motion/spinner.tsx';
import { tvFadeRoute } from '#kit/navigation/routes.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { firstNumberOf } from '#kit/theme/formats.ts';
import { TvDetailLoadFailure, TvDetailPageFrame, TvPageHeader } from '#kit/tv_detail/tv_detail_frame.tsx';
import { TvClampedText } from '#kit/tv_detail/tv_detail_texts.tsx';
import { TvTextReader } from '#kit/tv_detail/tv_text_reader.tsx';
import type { Series } from '#provider/catalogue/records.ts';
import { countSeasons } from '#provider/catalogue/series_detail.ts';
import { buildVersionMenu } from '#text/version_menu.ts';
import { tvRuntimeLabel } from '../../data/title_facts.ts';
import { useMoreLikeSeries } from '../../data/use_more_like_this.ts';
import { useSeriesDetail } from '../../data/use_playlist_title.ts';
import { seasonLabel } from '../../parts/season_picker.tsx';
import { useTitleActions } from '../../parts/use_title_actions.ts';
import { useTitles } from '../../titles_services.ts';
import { type TvChip, TvChipRow } from './tv_chip_row.tsx';
import { TvEpisodeList } from './tv_episode_list.tsx';
import { TvHeroPicture } from './tv_hero_picture.tsx';
import styles from './tv_series_detail_view.module.css';
import { type TvAction, TvDetailActionBar } from './tv_title_actions.tsx';
import { TvTitleHeading } from './tv_title_header.tsx';
import { peopleOf, TvCastRail, TvRelatedRail } from './tv_title_rails.tsx';
import { episodeKeyHints, isPartlyWatched } from './tv_title_rules.ts';

type SeriesTitle = ReturnType<typeof useSeriesDetail>;

/** The television's page of a playlist's series. A similar series of the playlist takes its place. */
export function TvSeriesDetailView({ series }: { series: Series }) {
  // The prop gives the first series only. `replaceSeries` puts another in its place, and the new
  // id in the key discards the former page's focus, region and kept seasons.
  const [shown, replaceSeries] = useState(series);
  return <SeriesPage key={shown.id} opened={shown} replaceSeries={replaceSeries} />;
}

function SeriesPage({ opened, replaceSeries }: { opened: Series; replaceSeries: (series: Series) => void }) {
  const { t, i18n } = useTranslation();
  const { launcher } = useTitles();
  const screen = useScreen();
  const title = useSeriesDetail(opened);
  const failureText = useDetailFailureText();
  const { page, series, detail, detailOf, name, facts, progressItems } = title;
  const { episodes, selectedSeason } = page;
  const { buttons, places, region, setRegion, handlePageKey } = useSeriesFocus();
  const { watchLater, like, trailer } = useTitleActions('tv', title);
  const related = useMoreLikeSeries(title, replaceSeries);
  const seasons = useSteadySeasons(title);
  // Labels for the hints only. In a right-to-left language the episodes stand to the left of the
  // buttons, so the forward arrow is drawn as ◀.
  const [forward, backward] = i18n.dir() === 'rtl' ? ['◀', '▶'] : ['▶', '◀'];

  // With neither people nor related titles there is nothing to reach below, and the buttons then
  // show the hint for Back in place of the one for Down.
  const hasRails = peopleOf(detail?.tmdbCast).length + related.length > 0;
  const close = { keyLabel: t('tvV2.key.back'), actionText: t('tvV2.detail.hintBack') };

  // -1 stands for no episode focused yet: `episodes[-1]` is undefined, so the text falls back to
  // that of the series.
  const [focusedIndex, setFocusedIndex] = useState(-1);
  const focused = region === 'episodes' ? episodes[focusedIndex] : undefined;
  /** The episode's text, and then the series' own. */
  const plots = [focused?.plot, detail?.plot?.trim() || series.plot].flatMap((plot) => plot?.trim() || []);
  // Entry `i` belongs to episode `i`; the list and the hints both rely on that. The memo keeps the
  // same array until the episodes, the progress or the series change.
  const entries = useMemo(
    () => episodes.map((episode) => findEpisodeProgress(progressItems, series, episode)),
    [episodes, progressItems, series],
  );

  // Moves the focus to the buttons first, because the failure panel with its retry button gives
  // way to other content after the reload.
  function retry() {
    buttons.requestFocus();
    page.reload();
  }
  /** Right opens the whole text of an episode. It also leads there from the buttons, so a held key does not. */
  const handleKey: KeyHandler = (event) => {
    // Outside the episodes, or for any key but a forward step, the page's own key handling
    // decides.
    if (region !== 'episodes' || stepAlong('horizontal', event) <= 0) return handlePageKey(event);
    // `plots` holds at most two texts, with blank ones dropped. The `Set` below shows a text once
    // when the episode and the series share the same one; two different texts are joined by an
    // empty line.
    if (!event.repeat && plots.length > 0)
      void screen.navigator.push(
        <TvTextReader
          heading={t('mediaDetail.synopsis')}
          title={focused?.title || name}
          text={[...new Set(plots)].join('\n\n')}
        />,
        tvFadeRoute,
      );
    // The key counts as handled even when it is held or there is no text to open, so it does not
    // move the focus somewhere else.
    return true;
  };
  function enterEpisodes() {
    // The season follows the progress until one is picked, and must not change under the focus.
    if (detail && region !== 'episodes') page.selectSeason({ season: selectedSeason, version: null });
    setRegion('episodes');
  }
  // Shows one of four things, tested in this order: the failure, a note that there are no
  // episodes, a spinner while the title is unsettled, or the list. The failure comes first because
  // a failed load may leave the episodes empty too.
  function episodePanel() {
    if (title.hasFailed) return <TvDetailLoadFailure text={failureText} textWidth={560} onRetry={retry} />;
    if (episodes.length === 0)
      return (
        <div className={styles.note}>{title.isSettled ? t('series.noEpisodes') : <Spinner size={36} />}</div>
      );
    // The list's key joins playlist, series and season. A change in any of them mounts a new list,
    // which may again place the focus on the next episode.
    return (
      <TvKeyHintArea
        hints={episodeKeyHints(t, focused?.episodeNum, entries[focusedIndex], {
          forward: plots.length > 0 ? forward : null,
          backward,
        })}
      >
        <TvEpisodeList
          key={`${detailOf.playlistId} ${detailOf.id} ${selectedSeason}`}
          episodes={episodes}
          look={title.look}
          entries={entries}
          next={page.mainEpisode}
          onFocus={setFocusedIndex}
          onSelect={(episode) => title.play(episode)}
          onLongPress={(episode) => void launcher.toggleEpisodeSeen(screen, series, detailOf, episode)}
        />
      </TvKeyHintArea>
    );
  }

  return (
    <TvDetailPageFrame
      backdrop={<TvHeroPicture {...title} opacity={0.3} />}
      hints={[{ keyLabel: 'OK', actionText: t('tvV2.hint.open') }, close]}
      onKey={handleKey}
    >
      <TvPageHeader className={styles.firstScreen}>
        <Region className={styles.left} onEnter={() => setRegion('left')}>
          <TvTitlePicture title={title.look} frame="upright" width={160} height={240} cornerRadius={14} />
          <TvTitleHeading
            kicker={kickerOf(t, countSeasons(seasons.map(({ season }) => season)))}
            title={name}
            place="tvColumn"
            facts={facts}
          />
          <TvFocusScope>
            <TvDetailActionBar
              focus={buttons}
              axis="vertical"
              actions={[mainAction(t, title), watchLater, like]}
              hints={[
                ...(episodes.length > 0
                  ? [{ keyLabel: forward, actionText: t('tvV2.detail.hintEpisodes') }]
                  : []),
                hasRails ? { keyLabel: '▼', actionText: t('tvV2.detail.hintMore') } : close,
              ]}
            />
          </TvFocusScope>
        </Region>
        <div className={styles.right}>
          <Region node={places.chips} onEnter={() => setRegion('chips')}>
            <TvChipRow chips={chipsOf(t, title, seasons, selectedSeason, trailer, i18n.language)} />
          </Region>
          <Region node={places.episodes} className={styles.episodes} onEnter={enterEpisodes}>
            {episodePanel()}
          </Region>
          <TvClampedText text={plots[0]} maxLines={3} lineHeight={1.4} />
        </div>
      </TvPageHeader>
      <Region node={places.below} onEnter={() => setRegion('below')} hasRows>
        <TvCastRail cast={detail?.tmdbCast} isLoading={!title.isSettled} />
        <TvRelatedRail items={related} />
      </Region>
    </TvDetailPageFrame>
  );
}

const Region = ({
  node,
  onEnter,
  hasRows = false,
  className,
  children,
}: {
  /**
   * Absent for the left side, which is reached through the buttons' own focus object instead.
   */
  node?: FocusNode;
  /**
   * React's `onFocus` bubbles, so this fires when any element inside gets the focus, and again on
   * each move within the region.
   */
  onEnter: () => void;
  /** Of the page, which stops at each of them. */
  hasRows?: boolean;
  className?: string | undefined;
  children: ReactNode;
}) => (
  // biome-ignore lint/a11y/noStaticElementInteractions: it watches the elements inside
  <div ref={node?.attach} className={className} data-rows={hasRows || undefined} onFocus={onEnter}>
    {children}
  </div>
);

/** The buttons stand beside the chips and the episodes. Left and Right lead from one side to the other. */
function useSeriesFocus() {
  const buttons = useListFocus();
  // The initialiser runs once per mount, so the nodes keep their identity across renders and stay
  // attached to their regions.
  const [places] = useState(() => ({
    chips: new FocusNode(),
    episodes: new FocusNode(),
    below: new FocusNode(),
  }));
  const [region, setRegion] = useState<'left' | 'chips' | 'episodes' | 'below'>('left');
  // Returns whether the key was used. A request for focus that succeeds gives true, and anything
  // else leaves the key unhandled.
  const handlePageKey: KeyHandler = (event) => {
    const step = stepAlong('horizontal', event);
    // Below, only Up is taken here, and it leads back to the buttons. Left and Right are not used,
    // as the rails run sideways themselves.
    if (region === 'below') return event.key === 'ArrowUp' && buttons.requestFocus();
    // From the chips or the episodes, a backward step returns to the buttons. A forward step gives
    // false at this point.
    if (region !== 'left') return step < 0 && buttons.requestFocus();
    // Tries the episodes first and takes the chips only if the episodes cannot accept the focus,
    // for instance while the panel shows just a spinner.
    if (step > 0) return places.episodes.requestFocus() || places.chips.requestFocus();
    return event.key === 'ArrowDown' && places.below.requestFocus();
  };
  return { buttons, places, region, setRegion, handlePageKey };
}

/** The seasons stay while another version loads, so that the remote does not lose its place. */
function useSteadySeasons({ page, detail }: SeriesTitle) {
  const current = page.seasonPickerEntries;
  const [kept, setKept] = useState(current);
  // Compares by content, not identity: a new array with equal entries on each render would
  // otherwise set the state again without end. Until the detail is there, the seasons kept before
  // remain on show.
  if (detail && JSON.stringify(current) !== JSON.stringify(kept)) setKept(current);
  return kept;
}

/**
 * Zero seasons gives the plain wording, so the page does not announce a count of 0 while none are
 * known.
 */
function kickerOf(t: TFunction, count: number) {
  return count > 0 ? t('tvV2.detail.kickerSeriesSeasons', { count }) : t('tvV2.detail.kickerSeries');
}

/**
 * The label has three forms: plain Watch without a main episode, Resume with the time left for a
 * partly watched one, and Play with season and episode for the others.
 */
function mainAction(t: TFunction, { page, series, progressItems, play }: SeriesTitle): TvAction {
  const label = () => {
    const target = page.mainEpisode;
    if (!target) return t('common.watch');
    // Shared by both wordings. For season 2, episode 5 the translation receives `season: 2` and
    // `episode: 5`.
    const numbers = { season: target.season, episode: target.episodeNum };
    // Read again at each render, so the label follows the progress.
    const entry = findEpisodeProgress(progressItems, series, target);
    return entry && isPartlyWatched(entry)
      ? t('tvV2.detail.resumeEpisode', {
          ...numbers,
          time: tvRuntimeLabel(t, spanMinutes(entry)),
          count: firstNumberOf(spanMinutes(entry)),
        })
      : t('tvV2.detail.playEpisode', numbers);
  };
  return { id: 'watch', label: label(), icon: 'play', isActive: true, onPress: () => play() };
}

/** The seasons, then the version and the trailer. */
function chipsOf(
  t: TFunction,
  { page, versions, chooseVersion }: SeriesTitle,
  seasons: readonly SeasonPickerEntry[],
  selectedSeason: number,
  trailer: TvAction | null,
  language: string,
) {
  const chips = seasons.map(
    (entry): TvChip => ({
      id: `season ${entry.season}`,
      label: seasonLabel(t, entry),
      note: entry.version?.name,
      isSelected: entry.season === selectedSeason,
      // Passes the whole entry, not just its number, because an entry may carry the version that
      // its season comes from.
      onPress: () => page.selectSeason(entry),
    }),
  );
  // `chooseVersion` doubles as the test for whether there is a choice to offer; without it no chip
  // is added.
  if (chooseVersion) {
    const { rows } = buildVersionMenu(versions.map(page.optionOf), t, language);
    const { chosenVersion } = page;
    // With no version chosen, the first row gives the label. Otherwise the rows must be in the
    // order of `versions`, and the chosen version must be one of its own objects, as `indexOf`
    // compares by identity.
    const chosen = rows[chosenVersion ? versions.indexOf(chosenVersion) : 0]!;
    chips.push({ id: 'version', label: chosen.menuLabel, isOutlined: true, onPress: chooseVersion });
  }
  // Added last, after the version, and outlined to set it apart from the seasons.
  if (trailer) chips.push({ ...trailer, isOutlined: true });
  return chips;
}

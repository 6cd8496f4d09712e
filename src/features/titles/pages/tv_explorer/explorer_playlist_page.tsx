/*
 * Lays out the explorer page that films and series of a playlist share. The caller loads the title
 * and passes it in with the watch button's state, the similar titles and, for a series, the
 * episodes as children. The page adds the header, actions, overview, cast and similar titles, and
 * it draws what it has while the detail is still loading. A tap on a similar title first goes back
 * to the caller, which may show it in place.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { linkToItem, type SimilarTitle } from '../../data/title_view.ts';
import type { useMovieDetail, useSeriesDetail } from '../../data/use_playlist_title.ts';
import type { WatchButtonState } from '../../data/watch_labels.ts';
import { CastStrip } from '../../parts/cast.tsx';
import { FactRow } from '../../parts/fact_row.tsx';
import { useDetailHeader } from '../../parts/header/use_detail_header.ts';
import { SimilarTitlesRow } from '../../parts/related_titles.tsx';
import { Inset } from '../../parts/sections.tsx';
import { DetailOverviewBlock } from '../../parts/synopsis.tsx';
import { TitleLoadFailed, TitleLoading, XrayHighlights } from '../../parts/title_states.tsx';
import { useTitleActions } from '../../parts/use_title_actions.ts';
import { WatchButton } from '../../parts/watch_button.tsx';
import { useTitles } from '../../titles_services.ts';
import { DetailHeroHeader, DetailPageScaffold } from './detail_page_scaffold.tsx';
import { DetailActionButton, DetailActionRow, DetailTagRow } from './detail_rows.tsx';

/** What the explorer's pages of a playlist's film and series have in common. */
export function ExplorerPlaylistPage({
  title,
  watchState,
  similar,
  showInPlace,
  children,
}: {
  /**
   * The result of either hook. Only the one for series has a `series` field, and the page tells
   * the two apart by that.
   */
  title: ReturnType<typeof useMovieDetail | typeof useSeriesDetail>;
  watchState: WatchButtonState;
  similar: readonly SimilarTitle[];
  /** Shows a similar title on this very page. Returns false if it needs a page of its own. */
  showInPlace: (tmdbId: number) => boolean;
  /** The seasons and episodes. */
  children?: ReactNode;
}) {
  const { t } = useTranslation();
  const { titleLinks } = useTitles();
  const header = useDetailHeader(title.headerData);
  const { name, facts, detail, page } = title;
  const { watchLater, like, trailer } = useTitleActions('tvExplorer', title);
  // Null for a film. For a series, its plot and director fill the overview until the detail brings
  // its own.
  const series = 'series' in title ? title.series : null;

  function openSimilarItem(item: SimilarTitle) {
    // The order of these tests matters, because `showInPlace` already changes the page when it
    // returns true. It is asked only for an item of the page's own kind: on a film's page a
    // similar series skips it and opens a page of its own. An item without a TMDB id is ignored.
    if (!item.tmdbId || (item.kind === title.bookmark.mediaType && showInPlace(item.tmdbId))) return;
    void titleLinks.open('title', { ...linkToItem(item), page: 'explorer' });
  }

  // The loading and error blocks sit below the header, so the watch button stays in reach during a
  // load or after a failure. The version button appears only if there is something to choose, and
  // is labelled with the quality when that is known. Actions that the title does not have, such as
  // a missing trailer, are skipped. Children come between the highlights and the cast.
  return (
    <DetailPageScaffold>
      <DetailHeroHeader
        header={header}
        title={name}
        isSeries={series !== null}
        meta={<FactRow place="tvExplorer" known={facts} />}
        tags={facts.genres.length > 0 && <DetailTagRow tags={facts.genres} />}
        actions={
          <DetailActionRow
            primary={<WatchButton {...watchState} isBusy={title.isLaunching} onPress={() => title.play()} />}
          >
            {title.chooseVersion && (
              <DetailActionButton
                icon="quality"
                label={facts.quality ?? t('mediaDetail.actionVersion')}
                onPress={title.chooseVersion}
              />
            )}
            {[watchLater, like, trailer].map(
              (action) => action && <DetailActionButton key={action.id} {...action} />,
            )}
          </DetailActionRow>
        }
      />
      <Inset>
        <DetailOverviewBlock
          overview={detail?.plot ?? series?.plot}
          director={detail?.director ?? series?.director}
        />
      </Inset>
      {title.isLoading && <TitleLoading hasActions={false} />}
      {title.hasFailed && <TitleLoadFailed title={t('mediaDetail.loadError')} onRetry={page.reload} />}
      <XrayHighlights xray={detail?.xray} />
      {children}
      <CastStrip cast={detail?.tmdbCast ?? []} />
      <SimilarTitlesRow items={similar} onTap={openSimilarItem} />
    </DetailPageScaffold>
  );
}

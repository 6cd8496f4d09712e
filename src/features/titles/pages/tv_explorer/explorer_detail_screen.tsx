/*
 * Decides which page a TMDB title gets. `useTmdbTitle` looks the title up, and as soon as it
 * reports a copy, the film or series page of the playlist takes over. Until then, or if there is
 * no copy, `UnlistedTitle` draws the page from TMDB's facts, with the availability in place of a
 * version to choose. Tapping a similar title opens another explorer page by the same kind of link.
 */
import { useTranslation } from 'react-i18next';
import { type TitleLink, useCatalogMatcher } from '#features/catalogue';
import { linkToItem } from '../../data/title_view.ts';
import { type TmdbTitle, useTmdbTitle } from '../../data/use_tmdb_title.ts';
import { playlistPageOf } from '../../opener/open_title.tsx';
import { ExplorerMovieDetail, ExplorerSeriesDetail } from '../../opener/pages.ts';
import { AvailabilityChip } from '../../parts/availability_chip.tsx';
import { CastStrip } from '../../parts/cast.tsx';
import { FactRow } from '../../parts/fact_row.tsx';
import { useDetailHeader } from '../../parts/header/use_detail_header.ts';
import { SimilarTitlesRow } from '../../parts/related_titles.tsx';
import { Inset } from '../../parts/sections.tsx';
import { DetailOverviewBlock } from '../../parts/synopsis.tsx';
import { useTitleActions } from '../../parts/use_title_actions.ts';
import { WatchButton } from '../../parts/watch_button.tsx';
import { useTitles } from '../../titles_services.ts';
import { DetailHeroHeader, DetailPageScaffold } from './detail_page_scaffold.tsx';
import { DetailActionButton, DetailActionRow, DetailTagRow } from './detail_rows.tsx';

/** The page of a title that is known by its TMDB id, behind collections and filmographies. */
export function ExplorerDetailScreen({ link }: { link: TitleLink }) {
  const page = useTmdbTitle(link, { searchesWidely: true });
  // The copy may turn up after the first render, and the page then changes from the unlisted one
  // to the playlist's.
  if (page.copy)
    return playlistPageOf({ Movie: ExplorerMovieDetail, Series: ExplorerSeriesDetail }, page.copy);
  return <UnlistedTitle page={page} />;
}

/**
 * A component of its own, so that its hooks run only while there is no copy. Called in the parent
 * after its early return, they would break React's rule of a constant hook order.
 */
function UnlistedTitle({ page }: { page: TmdbTitle }) {
  const { t } = useTranslation();
  const { titleLinks } = useTitles();
  const matcher = useCatalogMatcher();
  const header = useDetailHeader(page.headerData);
  const { watchLater, like } = useTitleActions('tvExplorer', page);
  const { state, facts } = page;
  const { kind, tmdbId, title, year, genres } = facts;
  const isSeries = kind === 'series';
  const isLoading = state.status === 'loading';
  // A load that has ended without an item counts as failed, whatever its status says. While
  // loading, this is false, so the error cannot show too early.
  const hasFailed = !isLoading && !state.item;
  // A match in the active playlist overrules the availability that the page worked out, so the
  // chip can say "available" although `page.copy` is empty.
  const availability = matcher.isInActivePlaylist({ kind, tmdbId, title, year })
    ? 'available'
    : page.availability;
  // False for a series, and for a film that cannot be played. The action row then starts with the
  // watch-later button.
  const play = !isSeries && page.canPlay && (
    <WatchButton label={t('common.watch')} isBusy={page.isOpeningPlayback} onPress={() => void page.play()} />
  );
  // The content needs only a title, not a finished load. If the facts already have one while
  // loading, the header is drawn and its chip shows "checking" until the load ends. After a
  // failure the content is left out, and the scaffold gets the error with a retry. A similar title
  // without a TMDB id does nothing when tapped, because the link is built for titles with an id.
  return (
    <DetailPageScaffold
      isLoading={isLoading}
      isSeries={isSeries}
      error={hasFailed ? t('mediaDetail.loadError') : null}
      onRetry={() => void page.retryLoad()}
    >
      {!hasFailed && title && (
        <>
          <DetailHeroHeader
            header={header}
            title={title}
            isSeries={isSeries}
            eyebrow={
              <AvailabilityChip
                variant="eyebrow"
                availability={isLoading ? 'checking' : availability}
                estimatedArrival={facts.estimatedArrival}
              />
            }
            meta={<FactRow place="tvExplorer" known={facts} />}
            tags={genres.length > 0 && <DetailTagRow tags={genres} />}
            actions={
              <DetailActionRow primary={play}>
                <DetailActionButton {...watchLater} />
                <DetailActionButton {...like} />
              </DetailActionRow>
            }
          />
          <Inset>
            <DetailOverviewBlock overview={facts.overview} director={facts.director} />
          </Inset>
          <CastStrip cast={facts.cast} />
          <SimilarTitlesRow
            items={state.similarItems ?? []}
            onTap={(item) =>
              item.tmdbId && void titleLinks.open('title', { ...linkToItem(item), page: 'explorer' })
            }
          />
        </>
      )}
    </DetailPageScaffold>
  );
}

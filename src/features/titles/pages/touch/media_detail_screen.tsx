import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { TitleLink } from '#features/catalogue';
import { linkToItem } from '../../data/title_view.ts';
import { type TmdbTitle, useTmdbTitle } from '../../data/use_tmdb_title.ts';
import { openTitleInPlaylist, playlistPageOf } from '../../opener/open_title.tsx';
import { MovieDetailScreen, SeriesDetailScreen } from '../../opener/pages.ts';
import { AvailabilityChip } from '../../parts/availability_chip.tsx';
import { CastSection } from '../../parts/cast.tsx';
import { useDetailHeader } from '../../parts/header/use_detail_header.ts';
import { SynopsisCard } from '../../parts/synopsis.tsx';
import { TitleLoadFailed, TitleLoading } from '../../parts/title_states.tsx';
import { useTitles } from '../../titles_services.ts';
import { MediaActions } from './media_actions.tsx';
import { AvailabilityCard, FormatsCard } from './media_cards.tsx';
import styles from './media_detail_screen.module.css';
import { ShareButton } from './share_button.tsx';
import { SimilarCards } from './similar_cards.tsx';
import { TitlePageFrame } from './title_page_frame.tsx';

/** The page of a title that is known by its TMDB id. It gives way to the playlist's own page once that has the title. */
export function MediaDetailScreen({ link }: { link: TitleLink }) {
  const page = useTmdbTitle(link);
  const [wasShown] = useState(!page.copy);
  if (!page.copy) return <MediaPage page={page} />;
  return (
    <div className={styles.copy} data-late={wasShown || undefined}>
      {playlistPageOf({ Movie: MovieDetailScreen, Series: SeriesDetailScreen }, page.copy)}
    </div>
  );
}

function MediaPage({ page }: { page: TmdbTitle }) {
  const header = useDetailHeader(page.headerData);
  const { state, facts, availability } = page;
  const { kind, tmdbId, title } = facts;
  return (
    <TitlePageFrame
      header={header}
      title={title}
      facts={facts}
      isLoading={state.status === 'loading'}
      actions={
        <>
          {tmdbId && <ShareButton kind={kind} tmdbId={tmdbId} title={title} />}
          {state.item && (
            <AvailabilityChip availability={availability} estimatedArrival={facts.estimatedArrival} />
          )}
        </>
      }
    >
      <MediaBody page={page} />
    </TitlePageFrame>
  );
}

function MediaBody({ page }: { page: TmdbTitle }) {
  const { t } = useTranslation();
  const services = useTitles();
  const { facts, state } = page;
  const { item, status } = state;
  const isLoading = status === 'loading';
  if (isLoading && !facts.title) return <TitleLoading />;
  // A title that comes with nothing but its name has nothing to load.
  const hasFailed = !isLoading && !item && (status === 'failed' || !!facts.tmdbId || !facts.title);
  return (
    <>
      {hasFailed ? (
        <TitleLoadFailed
          title={t(status === 'failed' ? 'playerControls.loadingError' : 'mediaDetailExtra.mediaNotFound')}
          onRetry={() => void page.retryLoad()}
        />
      ) : (
        <MediaActions page={page} />
      )}
      {isLoading && !facts.overview ? (
        <TitleLoading hasActions={false} />
      ) : (
        <div className={styles.columns}>
          <SynopsisCard
            overview={facts.overview ?? (item && t('mediaDetail.noSynopsisAvailable'))}
            director={facts.director}
          />
          {item?.isAvailableInPlaylist && (
            <div className={styles.side}>
              <AvailabilityCard playlists={item.availablePlaylists} />
              <FormatsCard page={page} />
            </div>
          )}
        </div>
      )}
      <CastSection cast={facts.cast} />
      {item && (
        <SimilarCards
          items={state.similarItems}
          onOpen={(similar) => void openTitleInPlaylist(services, linkToItem(similar), 'replace')}
        />
      )}
    </>
  );
}

/*
 * Assembles a whole title page from data and ready-made elements that the caller supplies.
 * `TitlePage` creates the header once and shares it with the frame and the sections, and `status`
 * decides whether the body is a placeholder, a failure view or the real sections. The action
 * buttons are built whatever the status, and the frame decides where and when they appear.
 * `Sections` then chooses between a single column and one with the episodes beside it.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import type { CastMember } from '#features/metadata';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import type { PanelAction } from '#kit/panels/panels.tsx';
import type { MediaCredits } from '#provider/catalogue/media_credits.ts';
import type { RelatedTitle } from '../../data/related_titles.ts';
import type { useFilmDetail, useSeriesDetail } from '../../data/use_playlist_title.ts';
import type { TmdbTitlePage } from '../../data/use_tmdb_title.ts';
import { HeaderSlot } from '../../parts/header/header_parts.tsx';
import { useDetailHeader } from '../../parts/header/use_detail_header.ts';
import { Inset } from '../../parts/sections.tsx';
import { useTitleActions } from '../../parts/use_title_actions.ts';
import { CastSection } from './cast.tsx';
import { RelatedTitles } from './related_titles.tsx';
import { SynopsisCard } from './synopsis.tsx';
import { TitleActionButton, TitleActions } from './title_actions.tsx';
import styles from './title_page.module.css';
import { TitlePageFrame } from './title_page_frame.tsx';
import { TitleLoadFailed, TitleLoading, XrayHighlights } from './title_states.tsx';

interface TitlePageProps {
  /**
   * Films and series of the playlist and TMDB pages all arrive here, so code below may rely only
   * on what these types have in common.
   */
  title: ReturnType<typeof useFilmDetail | typeof useSeriesDetail> | TmdbTitlePage;
  /** What the page shows below its header. */
  status: 'loading' | 'failed' | 'ready';
  /**
   * Required in every status, but read only when `status` is 'failed'.
   */
  failure: { title: string; text?: string; onRetry: () => void; actions?: readonly PanelAction[] };
  /** Plays the title, or stands in for the button that does. */
  mainButton: ReactNode;
  /** A line about the main button. */
  note?: ReactNode;
  /**
   * Stands after the trailer, watch later and like buttons, and before the choice of version.
   */
  download?: ReactNode;
  overview: string | null | undefined;
  director: string | null | undefined;
  xray?: MediaCredits | null | undefined;
  cast: readonly CastMember[] | null | undefined;
  /** The provider's list of names, for a title without a `cast`. */
  castNames?: string | null | undefined;
  /** The seasons and episodes: a panel beside the other sections in wide windows. */
  episodes?: ReactNode;
  /**
   * An empty list leaves the section out, and also counts as nothing when the page decides whether
   * the episodes stand alone.
   */
  related: readonly RelatedTitle[];
}

/** The page of every title for touch and mouse, whether the playlist has it or not. */
export function TitlePage({ title, status, failure, ...content }: TitlePageProps) {
  // `content` is spread into both `Actions` and `Sections`, and each picks out the props it needs.
  // A new prop in `TitlePageProps` therefore reaches both without a change here.
  const header = useDetailHeader(title.headerData);
  return (
    <TitlePageFrame
      header={header}
      title={title}
      status={status}
      actions={<Actions title={title} {...content} />}
    >
      {status === 'loading' && <TitleLoading />}
      {status === 'failed' && <TitleLoadFailed {...failure} />}
      {status === 'ready' && <Sections header={header} {...content} />}
    </TitlePageFrame>
  );
}

function Actions({
  title,
  mainButton,
  note,
  download,
}: Pick<TitlePageProps, 'title' | 'mainButton' | 'note' | 'download'>) {
  const { t } = useTranslation();
  // An action that is falsy is skipped. Watch later also needs `title.bookmark`, so a title
  // without one shows no such button.
  const { trailer, watchLater, like } = useTitleActions('touch', title);
  return (
    <TitleActions primary={mainButton} note={note}>
      {[trailer, title.bookmark && watchLater, like].map(
        (action) => action && <TitleActionButton key={action.id} {...action} />,
      )}
      {download}
      {title.chooseVersion && (
        <TitleActionButton
          icon="playlistFeatures"
          label={t('mediaDetail.actionVersion')}
          onPress={title.chooseVersion}
        />
      )}
    </TitleActions>
  );
}

function Sections({
  header,
  overview,
  director,
  xray,
  cast,
  castNames,
  episodes,
  related,
}: Omit<TitlePageProps, 'title' | 'status' | 'failure'> & { header: ReturnType<typeof useDetailHeader> }) {
  const { isWideLayout } = useLayoutMetrics();
  // Without anything beside them, the episodes take the whole width.
  const isAlone = ![overview, director, cast?.length, castNames, related.length].some(Boolean);
  // A film has no `episodes`, so it gets no panel, and in a wide window its synopsis takes the
  // narrow class instead. A series gets the panel only in a wide window and with something to
  // stand beside it, such as a cast or related titles. `xray` is not part of that test.
  const hasPanel = isWideLayout && !!episodes && !isAlone;
  // Shared by both layouts. The episodes are included here only without a panel, so they are never
  // drawn twice. The cap on related titles follows the room that is left: of 20, a wide window
  // shows 8 beside a panel and 16 without one.
  const sections = (
    <>
      <div className={`${styles.about} ${isWideLayout && !hasPanel ? styles.narrow : ''}`}>
        {(overview || director) && (
          <Inset>
            <HeaderSlot header={header} part="body" staggerIndex={2}>
              <SynopsisCard overview={overview} director={director} />
            </HeaderSlot>
          </Inset>
        )}
        <XrayHighlights xray={xray} />
      </div>
      <CastSection cast={cast} names={castNames} />
      {!hasPanel && episodes && <div className={styles.alone}>{episodes}</div>}
      <RelatedTitles items={related} mostInGrid={hasPanel ? 8 : 16} />
    </>
  );
  // Without a panel the sections go back without a wrapper, as direct children of the frame's
  // body.
  if (!hasPanel) return sections;
  return (
    <div className={styles.columns}>
      <div className={styles.column}>{sections}</div>
      {episodes}
    </div>
  );
}

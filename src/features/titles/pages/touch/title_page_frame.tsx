import { type ReactNode, type UIEvent, useRef, useState } from 'react';
import type { TitleLook } from '#core/titles.ts';
import type { KnownFacts } from '#features/catalogue';
import { useArtworkAccent } from '#features/posters';
import { useImageServices } from '#kit/images/image_services.ts';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { PageBar } from '#kit/pages/page_bar.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import type { DetailHeaderData } from '../../parts/header/detail_header_controller.ts';
import { POSTER_CARD } from '../../parts/header/header_image_boxes.ts';
import { DetailBackdrop } from '../../parts/header/header_parts.tsx';
import type { DetailHeader } from '../../parts/header/use_detail_header.ts';
import { ShareButton } from './share_button.tsx';
import { TitleBlock } from './title_block.tsx';
import styles from './title_page_frame.module.css';
import { ActionsLoading } from './title_states.tsx';

/** A title page for touch and mouse: a hero that collapses into a bar, and the body below it. */
export function TitlePageFrame({
  header,
  title: { name, facts, headerData },
  status,
  actions,
  children,
}: {
  header: DetailHeader;
  title: { readonly name: string; readonly facts: KnownFacts; readonly headerData: DetailHeaderData };
  status: 'loading' | 'failed' | 'ready';
  /** The buttons. In a wide window they stand in the head. */
  actions: ReactNode;
  children: ReactNode;
}) {
  const largeName = useRef<HTMLDivElement>(null);
  const { isWideLayout } = useLayoutMetrics();
  const { look, picture } = header;
  const accent = useArtworkAccent(look);
  const { tmdbId, kind } = headerData;
  const isLoading = status === 'loading';
  const hasFilmData = useOffer('filmData');
  // Without film data, hardly any title without a poster gets a wide picture later, so its head is low from the start.
  const isLow = !isWideLayout && !picture.address && (picture.kind === 'none' || !hasFilmData);
  return (
    <div
      className={`${styles.page} ${isWideLayout ? styles.wide : ''}`}
      data-status={status}
      style={{ '--artwork-colour': accent ?? undefined }}
      onScroll={followScroll}
    >
      <PageBar name={name} largeName={largeName}>
        {tmdbId && <ShareButton kind={kind} tmdbId={tmdbId} title={name} />}
      </PageBar>
      <header className={`${styles.hero} ${isLow ? styles.low : ''}`} data-shows={picture.kind}>
        <div className={styles.parallax}>
          <div className={styles.drift}>
            <DetailBackdrop header={header} />
          </div>
        </div>
        <i className={styles.scrim} />
        {isWideLayout && <i className={styles.glow} />}
        {isWideLayout && accent && <i className={styles.halo} />}
        <div className={styles.block}>
          <div ref={largeName}>
            <TitleBlock header={header} title={name} facts={facts} isLoading={isLoading} />
          </div>
          {isWideLayout && status !== 'failed' && (
            // While the details load, the buttons only take their room.
            <div className={isLoading ? styles.awaited : undefined} inert={isLoading}>
              {actions}
            </div>
          )}
        </div>
        {isWideLayout ? (
          <WidePoster header={header} />
        ) : (
          // A phone has no room for both.
          picture.kind === 'whole' && <Poster look={look} />
        )}
      </header>
      <div className={styles.body}>
        {!isWideLayout && (isLoading ? <ActionsLoading /> : status === 'ready' && actions)}
        {children}
      </div>
    </div>
  );
}

const Poster = ({ look }: { look: TitleLook }) => (
  <TitlePicture
    title={{ ...look, backdropUrl: null }}
    frame="fan"
    {...POSTER_CARD}
    className={styles.poster}
  />
);

/**
 * The poster of a wide window. While one may still come, its place is kept. Once the title has turned out to have none,
 * nothing moves aside for a later one.
 */
function WidePoster({ header: { look, picture, ready } }: { header: DetailHeader }) {
  const { images } = useImageServices();
  const hasFilmData = useOffer('filmData');
  const { posterUrl } = look;
  const isMissing = useNotifier(images, (known) => !posterUrl || known.missingSince(posterUrl) !== null);
  // One that is wide enough for the whole head is not shown twice.
  const fillsHead = picture.kind === 'filling' && picture.address === posterUrl;
  const isPossible = !fillsHead && (!isMissing || (hasFilmData && !ready));
  const [hasPlace, setHasPlace] = useState(isPossible);
  if (hasPlace && !isPossible) setHasPlace(false);
  if (!hasPlace) return null;
  return (
    <span className={styles.place}>
      <Poster look={look} />
    </span>
  );
}

/** Writes to the one element that moves, so that scrolling renders nothing and restyles little. */
function followScroll({ currentTarget: page }: UIEvent<HTMLElement>) {
  const hero = page.children[1] as HTMLElement;
  const scrolled = Math.min(Math.max(page.scrollTop, 0), hero.offsetHeight);
  (hero.firstElementChild as HTMLElement).style.translate = `0 ${scrolled * 0.4}px`;
}

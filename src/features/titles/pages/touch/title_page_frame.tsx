import { type ReactNode, type UIEvent, useRef } from 'react';
import type { KnownFacts } from '#features/catalogue';
import { useArtworkAccent } from '#features/posters';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { PageBar } from '#kit/pages/page_bar.tsx';
import type { DetailHeaderData } from '../../parts/header/detail_header_controller.ts';
import { POSTER_CARD } from '../../parts/header/header_image_boxes.ts';
import { DetailBackdrop } from '../../parts/header/header_parts.tsx';
import type { DetailHeader } from '../../parts/header/use_detail_header.ts';
import { ShareButton } from './share_button.tsx';
import { TitleBlock } from './title_block.tsx';
import styles from './title_page_frame.module.css';

/** A title page for touch and mouse: a hero that collapses into a bar, and the body below it. */
export function TitlePageFrame({
  header,
  title: { name, facts, headerData },
  status,
  children,
}: {
  header: DetailHeader;
  title: { readonly name: string; readonly facts: KnownFacts; readonly headerData: DetailHeaderData };
  status: 'loading' | 'failed' | 'ready';
  children: ReactNode;
}) {
  const largeName = useRef<HTMLDivElement>(null);
  const { isWideLayout } = useLayoutMetrics();
  const { look, picture } = header;
  const accent = useArtworkAccent(look);
  // A phone has no room for both. A poster that is wide enough for the whole head is not shown twice.
  const fillsHead = picture.kind === 'filling';
  const hasPoster = isWideLayout
    ? !fillsHead || picture.address !== look.posterUrl
    : picture.kind === 'whole';
  const { tmdbId, kind } = headerData;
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
      <header className={styles.hero} data-shows={picture.kind}>
        <div className={styles.parallax}>
          <div className={styles.drift}>
            <DetailBackdrop header={header} />
          </div>
        </div>
        <i className={styles.scrim} />
        {isWideLayout && <i className={styles.glow} />}
        {isWideLayout && accent && <i className={styles.halo} />}
        <div ref={largeName} className={styles.block}>
          <TitleBlock header={header} title={name} facts={facts} isLoading={status === 'loading'} />
        </div>
        {hasPoster && look.posterUrl && (
          <TitlePicture
            title={{ ...look, backdropUrl: null }}
            frame="fan"
            {...POSTER_CARD}
            className={styles.poster}
          />
        )}
      </header>
      <div className={styles.body}>{children}</div>
    </div>
  );
}

/** Writes to the one element that moves, so that scrolling renders nothing and restyles little. */
function followScroll({ currentTarget: page }: UIEvent<HTMLElement>) {
  const hero = page.children[1] as HTMLElement;
  const scrolled = Math.min(Math.max(page.scrollTop, 0), hero.offsetHeight);
  (hero.firstElementChild as HTMLElement).style.translate = `0 ${scrolled * 0.4}px`;
}
